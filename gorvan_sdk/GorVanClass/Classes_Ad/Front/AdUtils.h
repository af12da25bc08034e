#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsBanner.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsInterstitial.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsVideo.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"

namespace ad {

/// The game's one entry to ads. It reads the ad configuration once the player's consent is settled, and owns the front
/// ends of the three formats.
class AdUtils {
public:
    /// While ads are switched off, a substitute that calls back at once, so that callers never test a flag.
    static AdUtils* shared();
    /// Puts another ad system in the place of this one, until null takes it away again. Not owned.
    static void install(AdUtils* adSystem);
    /// Whether a dotted version is at least the minimum.
    static bool compareWithMinVersion(const std::string& version, const std::string& minimum);

    AdUtils();
    virtual ~AdUtils() = default;

    virtual AdUtilsVideo* getVideoUtils() { return _videoUtils; }
    virtual AdUtilsInterstitial* getInterstitialUtils() { return _interstitialUtils; }
    virtual AdUtilsBanner* getBannerAdUtils() { return _bannerAdUtils; }

    // The start.
    virtual void passGDPRCheck();
    /// With `skip`, starts before the player's consent is settled.
    virtual void initWithGDPRSkip(bool skip);
    virtual void remoteConfigUpdateCompleted();
    /// Whether the ad configuration has been read. No ad is shown before.
    bool isInitialized() const { return _initialized; }
    /// With `persist`, for later runs too. Switching off tears nothing down.
    virtual void enableAdSystem(bool persist);
    virtual void disableAdSystem(bool persist);

    virtual void onPause();
    virtual void onResume();
    virtual void preloadAllAdWithPageCheckFalse();
    virtual void setMuteAd(bool mute);

    // -1 where there is no answer.
    virtual float getAvgPriceOfAdShow(AdShowType format, int count);
    virtual float getCurrentMaxReadyPrice(AdShowType format, const std::string& page);

    // The "global" section of the ad configuration; gaps are seconds.
    int getShowGap() const { return _showGap; }
    int getAdAnyBlockGap() const { return _adAnyBlockGap; }
    AdPreloaderType getAdPreloaderType() const { return _preloaderType; }
    const std::set<std::string>& getSecondRoundPlatforms() const { return _secondRoundPlatforms; }

    /// The page whose interstitial greets the player on their return to the game.
    void setOnResumePage(const std::string& page) { _onResumePage = page; }
    // Whether such an ad is on screen, or may come up any moment. The marks are for ads that the SDK knows nothing of.
    void setAdShowing(bool showing) { _adShowing = showing; }
    bool getAdShowing() const;
    void setAdShowingVideo(bool showing) { _adShowingVideo = showing; }
    bool getAdShowingVideo() const;
    void setAppOpenAdsShowing(bool showing) { _appOpenAdsShowing = showing; }
    /// Whether house ads may show.
    bool isGorvanAdActivate() const { return _gorvanAdActivate; }
    /// Whether the interstitial pages take the house pool in, when the configuration is read.
    bool isInterstitialAdActivate() const { return _interstitialAdActivate; }

    // For callers outside this repository.
    void setAppOpenAdsShowed(bool showed) { _appOpenAdsShowed = showed; }
    bool isAppOpenAdsShowed() const { return _appOpenAdsShowed; }
    bool isAppOpenAdsShowing() const { return _appOpenAdsShowing; }
    void setGorvanAdActivate(bool active) { _gorvanAdActivate = active; }
    void setInterstitialAdActivate(bool active) { _interstitialAdActivate = active; }

private:
    void init() { AdUtils::initWithGDPRSkip(false); }
    void _delayInit(float seconds);
    void initAdUitls();
    void readAdConfig(const engine::Json& ad);
    void _initPlatformAppId(const engine::Json& platforms);
    void _readGlobalConfig(const engine::Json& global);
    void onEnterForeground();
    bool isFullScreenAdOpen() const { return getAdShowing() || getAdShowingVideo(); }
    /// In the order of `AdShowType`.
    std::array<AdFrontEnd*, 3> frontEnds() const { return {_bannerAdUtils, _interstitialUtils, _videoUtils}; }

    // Shared with the substitute, so that nothing is lost when the switch is turned.
    static inline std::string _onResumePage = "Before";
    static inline bool _adShowing = false;
    static inline bool _adShowingVideo = false;
    static inline bool _appOpenAdsShowed = false;
    static inline bool _appOpenAdsShowing = false;
    static inline bool _gorvanAdActivate = true;
    static inline bool _interstitialAdActivate = true;

    const engine::RefPtr<AdUtilsVideo> _videoUtils;
    const engine::RefPtr<AdUtilsInterstitial> _interstitialUtils;
    const engine::RefPtr<AdUtilsBanner> _bannerAdUtils;
    int _showGap = 5;
    int _bannerRefreshTime = AdUtilsBanner::kDefaultRefreshSeconds;
    int _adAnyBlockGap = 0;
    AdPreloaderType _preloaderType = AdPreloaderType::Parallel;
    std::set<std::string> _secondRoundPlatforms{"ironsource"};
    bool _isAdSystemOn;
    bool _gdprPassed = false;
    bool _initStarted = false;
    bool _initialized = false;
};

} // namespace ad
