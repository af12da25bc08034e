#pragma once

#include <string>

namespace engine {
class Json;
}

namespace ad {

/// The algorithms of dynamic pricing, numbered as they are stored and reported.
enum AdStrategyType : int { kAdStrategyDC = 1, kAdStrategyRC = 2 };

/// Chooses the ad configuration and the way of pricing, from the remote configuration or else from "app.txt", and
/// settles the player's consent.
class AdConfig {
public:
    AdConfig() = delete;

    static void initAdConfig();
    /// Chooses again, from what has been fetched meanwhile.
    static void reloadAdConfig();
    static std::string getAdConfigFileName() { return _adFileName; }
    static bool isAdmobMediation() { return _mediation == "amm"; }
    /// Stops the app when the file was made for another one.
    static void checkAdConfigPackageName(const std::string& package, const std::string& fileName);
    static void configDownloadCompletedCallback(int version, bool ok);

    static bool isEUCountry(const std::string& code);
    static bool needsGDPRConsent(const std::string& code) { return isEUCountry(code) || code == "BR"; }
    /// Whether the player's country is one that needs consent.
    static bool shouldShowGDPR();
    static void initGDPR();
    /// Asks for consent once the level allows it, or settles it unasked where none is needed.
    static void autoCheckPrivacyBanner(int level);
    static void manualShowGDPRBanner();
    /// Consent is settled: the ads may start.
    static void updateGDPRConsentCallBack();

    // What has been chosen, for all to read.
    static inline std::string _mediation = "inhouse";
    static inline bool _isDynamic = false;
    static inline bool _useSpecialBind = false;
    static inline int _dyPricingAlgorithm = kAdStrategyRC;
    static inline int _dyPricingAlgoRunType = 2;
    /// "static", or such as "dynamic_rc_3".
    static inline std::string _nowAdStrategyStr;
    static inline std::string _facebookAppId;

    // For callers outside this repository.
    /// Draws the one installation in twenty that keeps the packaged file and static prices whatever is fetched.
    static void _checkIsStaticForever();
    static void setDebugMode(bool on);

private:
    static void _loadAdStrategy();
    static void _fetchFinished();
    static void reportRemoteChoice();
    static void takeRemotePricing();
    static AdStrategyType checkModel(const engine::Json& pricing);
    static void _sendUpdateEndEvent();
    static void finishRemoteUpdate();
    static void requestPrivacyBanner(bool needed);

    static inline std::string _adFileName = "ad.json";
    static inline bool _isStaticForever = false;
    static inline bool _isDownloading = false;
    static inline int _minBannerLevel = -1;
    static inline bool _privacyBannerRequested = false;
    static inline bool _privacyBannerChecked = false;
};

} // namespace ad
