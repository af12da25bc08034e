#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Analytics/AnalyticsEventTypes.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

namespace kivAnalytics {

/// Turns what happens in the game and among the ads into named events, for the Java side's analytics service and the
/// SDK's own event log. An event goes only when "sdk_event.json" switches it on, unless its comment says "always".
/// Main thread only.
class KivGoogleAnalytics : public gorvan::Singleton<KivGoogleAnalytics> {
public:
    using Properties = engine::Json::Object;
    using TextProperties = std::map<std::string, std::string>;
    /// Counts by item id.
    using Items = std::map<int, int>;

    enum ANA_LEVEL_END_TYPE { kLevelWin = 1, kLevelFail = 2, kLevelReplay = 3, kLevelQuit = 4 };
    enum ANA_AD_TYPE { kAdBanner = 1, kAdInterstitial = 2, kAdVideo = 3 };

    /// The one way out. It leaves the properties as they were sent: filtered, and with the base properties.
    void addOtherEventInfoAndSend(const std::string& name, ANA_LOG_EVENT_TYPE type, Properties& properties,
                                  bool useSwitch);
    void addOtherEventInfoAndSend(ANA_LOG_EVENT_TYPE type, Properties& properties);
    static std::string _getEventNameWithEventType(ANA_LOG_EVENT_TYPE type);

    /// Stops all events for the rest of the run when the id is listed.
    void isInAnalyticsBlacklist(const std::string& id);

    /// Of the last impression.
    void setPrice(float price) { _price = price; }
    float getPrice() const { return _price; }

    // The app and its levels.
    void onAppStart();
    void onAppResume();
    void onAppPause();
    void onLevelStart(int level);
    void onLevelEnd(int level, ANA_LEVEL_END_TYPE endType, int levelSeconds, int moves, const Properties& extra = {});

    // Events under the caller's name, whose keys get the prefix "kivctm_".
    void _onKivANACustomEvent(const std::string& name, const Properties& properties);
    void _onKivANACustomEvent(const std::string& name, const TextProperties& properties);

    // The worth of the user's ads; always.
    void onKivAnalyticsEventNoParam(const std::string& name);
    void onKivAnalyticsEventPurchase(const std::string& name, float dollars);
    void _sendTestLoginDayWeightWorthEvent();

    // Ads.
    void onAdRequestEnd(const TextProperties& properties);
    void onGoogbigRequest(Properties& properties);
    void onGoogbigResponse(Properties& properties);
    void onAdShouldShow(ANA_AD_TYPE kind, const std::string& placement, int level);
    void onInternetOKShouldShowAd(const std::string& placement);
    /// Takes the format's flow log along, which starts afresh.
    void onAdShow(const std::string& adKey, float price, ad::AdType adType, const std::string& platform,
                  const std::string& timing, const std::string& networkInfo);
    void onAdShowFailed(ad::AdShowType format, const std::string& reason);
    void onAdClicked(const std::string& adKey);
    void onFacebookBannerBid(int oldTime, int lastLevelTime);

    // House ads.
    void onGetInternalAdConfig(const std::string& placement, const std::string& adId);
    void onDownloadInternalAd(const std::string& placement, const std::string& adId);
    void onInternalAdInterstitialShow(const std::string& placement, const std::string& adId, int result);

    // The install and the device. Country, address and advertising id are reported only when they have changed.
    void onAdSourceGot(const std::string& api, const std::string& channel, const std::string& subChannelFrom,
                       const std::string& subChannelCreative, const std::string& country, float price,
                       const std::string& campaignId, const std::string& fbDeeplink);
    void onAdWorthCountryGot(const std::string& country);
    void onGotIPAndServerTime(const std::string& ip, int serverTime);
    void onGotUserIDFA(const std::string& advertisingId);

    // For callers outside this repository.
    /// A device whose id is listed before the first event sends none.
    static void addAnalyticsBlacklist(const std::string& id);

    // Always.
    void onKivANACustomEvent(const std::string& name, const Properties& properties);
    void onKivANACustomEvent(const std::string& name, const TextProperties& properties);
    void sendKFcEvent(const std::string& name, Properties properties);

    void onBannerShowOrRefresh(const std::string& adId, float ecpm, int showingTime, int oldTime, int nowTime);
    void onMapInternalAdShow(const std::string& adId);
    void onLevelOverInternalAdTableShow(const std::string& adId);

    // The game's economy. Mind the order of level and timing.
    void getReward(int timing, int levelId, const Items& items);
    void initPurchase(int sku, int timing, int levelId);
    void inAppPurchased(int sku, int levelId, int timing, const Items& items);
    void consume(int sku, int count, int levelId, const Items& items);
    void PaymentAction(int shopId, int timing, int action, int error);

private:
    // Whether "sdk_event.json" has a say.
    static constexpr bool kSwitched = true;
    static constexpr bool kAlways = false;

    void _init() override;
    void _registUser();
    void send(ANA_LOG_EVENT_TYPE type, Properties properties) { addOtherEventInfoAndSend(type, properties); }
    void sendCustom(const std::string& name, const Properties& properties, bool useSwitch);

    int _logIndex = 0;
    int _adLogIndex = 0;
    float _price = 0;
    std::int64_t _foregroundSince = 0; ///< A millisecond of this run.
    bool _isBlocked = false;
};

} // namespace kivAnalytics
