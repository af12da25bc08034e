#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <memory>
#include <set>
#include <string>

/// The SDK's packaged settings, the INI file "app.txt", read once. Names match in either case; a value that is missing
/// or unusable reads as its default.
class GorvanAppConfig : public gorvan::Singleton<GorvanAppConfig> {
public:
    GorvanAppConfig();
    ~GorvanAppConfig();

    /// Lets the host put a value in place of the file's. Call it before the SDK starts.
    static void overrideSetting(const std::string& section, const std::string& key, const std::string& value);

    std::string getConfigStringValue(const std::string& section, const std::string& key,
                                     const std::string& fallback = {}) const;
    bool getConfigBoolValue(const std::string& section, const std::string& key, bool fallback = false) const;
    long getConfigLongValue(const std::string& section, const std::string& key, long fallback = 0) const;
    double getConfigDoubleValue(const std::string& section, const std::string& key, double fallback = 0) const;

    std::string getAppType() const { return getConfigStringValue("app", "type", "iaa"); }
    std::string getHotUpdateHost() const { return getConfigStringValue("hot_update", "host"); }

    // Tests and switches.
    std::set<int> getAdTestGroup() const;
    bool isTestOpen(const std::string& name, bool fallback) const {
        return getConfigBoolValue("is_test_open", name, fallback);
    }
    bool isInitSDK(const std::string& name) const { return getConfigBoolValue("init_sdk", name); }
    std::string getTiktokAppId() const { return getConfigStringValue("init_sdk", "tiktok_app_id"); }
    std::string getTiktokTTAppId() const { return getConfigStringValue("init_sdk", "tiktok_tt_app_id"); }

    // Attribution.
    /// The first app version whose installs are attributed; settled once for the life of the installation.
    int getAdSourceStartAppVersion() const;
    int getAdSourceStartUseEventAppVersion() const { return getAdSourceStartAppVersion(); }
    bool isRequestGoogleS2S() const { return getConfigBoolValue("gs2s", "isRequestGoogleS2S"); }
    /// Asking for one of these two when it is not configured stops the app.
    std::string getGoogleS2SDeviceToken() const;
    std::string getGoogleS2SLinkId() const;

    // Ads.
    bool isUseAdSdk() const { return getConfigBoolValue("ad", "isUseAdSdk", true); }
    float getBannerRefreshTime(const std::string& name) const {
        return getFloat("banner_refresh_time", name, kRefreshSeconds);
    }
    bool isRefreshFacebookAd() const { return getConfigBoolValue("FacebookBid", "isRefreshFacebook"); }

    // Server bidding.
    std::string getFirebaseProjectId() const { return getConfigStringValue("s2s_bidding", "firebase_project_id"); }
    long getBindSpecialWaterfallRatio() const {
        return getConfigLongValue("s2s_bidding", "bind_special_waterfall_ratio", 100);
    }
    std::string getAdmobBidHost() const { return getConfigStringValue("s2s_bidding", "kiv_server_host"); }
    std::string getAdmobBidPath() const { return getConfigStringValue("s2s_bidding", "s2s_bidding_path"); }

    // Consent. The built-in id is a placeholder: each deployment names its own.
    std::string getUsercentricsRulesetID() const {
        return getConfigStringValue("GDPR", "ruleset_id", "00000000000000");
    }
    long getGDPRMinLevel() const { return getConfigLongValue("GDPR", "min_banner_show_level", 1); }

    // The event log.
    bool isLoggingOpen(bool fallback) const { return getConfigBoolValue("KivGoolgLog", "isOpen", fallback); }
    bool isLoggingFilterOrNot(bool fallback) const {
        return getConfigBoolValue("KivGoolgLog", "FilterOrNot", fallback);
    }
    std::string getLoggingProjectId() const { return getConfigStringValue("KivGoolgLog", "project_id"); }
    std::string getLoggingType() const { return getConfigStringValue("KivGoolgLog", "type"); }
    std::string getLoggingTokenUrl() const { return getConfigStringValue("KivGoolgLog", "token_url"); }

    // For callers outside this repository.
    bool isSectionOpenBool(const std::string& section, const std::string& key) const {
        return getConfigBoolValue(section, key);
    }
    bool isEventOpen(const std::string& name, bool fallback) const {
        return getConfigBoolValue("event_config", name, fallback);
    }
    long getTestInt(const std::string& name) const { return getConfigLongValue("is_test_open", name); }
    std::string getTestString(const std::string& name) const { return getConfigStringValue("is_test_open", name); }
    std::string getADIDx8x16() const { return getConfigStringValue("adidx8x16", "adIDStr"); }
    float getFacebookRefreshTime() const { return getFloat("FacebookBid", "refreshTime", kRefreshSeconds); }
    float getBannerMinPrice() const { return getFloat("min_price", "banner"); }
    float getInterstitialMinPrice() const { return getFloat("min_price", "interstitial"); }
    float getVideoMinPrice() const { return getFloat("min_price", "video"); }
    float getFacebookInterstitialMinPrice() const { return getFloat("min_price", "facebook_interstitial"); }
    float useMinPriceThreshold() const { return getFloat("min_price", "use_min_price_threshold"); }
    bool forceUseMinPrice() const { return getConfigBoolValue("min_price", "force_use_min_price"); }

private:
    static constexpr float kRefreshSeconds = 50;

    struct Ini;

    float getFloat(const std::string& section, const std::string& key, float fallback = 0) const {
        return static_cast<float>(getConfigDoubleValue(section, key, fallback));
    }
    /// The first thing that is wrong with the file; null when nothing is.
    const char* load();
    std::string requiredGoogleS2SValue(const std::string& key, const std::string& complaint) const;

    std::unique_ptr<Ini> _ini;
};
