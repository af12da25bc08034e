#pragma once

#include "gorvan_sdk/GorVanClass/AdSource/AdSourceData.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceNetStates.h"

class AdMobResponseEvent;

namespace adsource {

/// Finds out where the install came from: asks the sources on the device and on servers, keeps every answer, and lets
/// the first one of the highest priority count. Main thread only.
class AdSourceUtils : public gorvan::Singleton<AdSourceUtils> {
public:
    /// Takes the stored answer that counts.
    void init();
    /// Asks every source that may still have something to say.
    void requestAllSource();

    // The answer that counts; empty while there is none.
    std::string getCurrentChannel() const { return _currentSource->_channel; }
    std::string getCurrentSubChannelFrom() const { return _currentSource->_subChannelFrom; }
    std::string getCurrentSubChannelCreative() const { return _currentSource->_subChannelCreative; }
    std::string getCurrentCountry() const { return _currentSource->_country; }
    std::string getCountryCode() const { return getCurrentCountry(); }
    float getCurrentPrice() const { return _currentSource->_price; }
    ChannelPlatform getChannelPlatform() const { return _currentSource->getChannelPlatform(); }

    /// Where every answer arrives; `api` names its way for the reports.
    void receiveAdSource(const std::string& api, AdSource* source);

    // The Java side's answers.
    void platformCallback_onGoogleReferrerApiGot(const std::string& referrer);
    void platformCallback_onGoogleReferrerBroadcastGot(const std::string& referrer);
    void platformCallback_onFacebookApiGot(const std::string& deeplink);
    void platformCallback_onFacebookContentProvider(const std::string& campaignId, const std::string& subChannel);
    /// Any thread.
    static void platformCallback_adJustCallBack(const std::string& network, const std::string& campaign,
                                                const std::string& creative, float value);

    // The servers.
    /// Reports the first open as a conversion, whose reply may name a campaign.
    void callGoogleS2SAPI();
    void googleS2SAPICallback(const AdMobResponseEvent* event);
    /// Asks our own server whether it has seen this advertising id click an ad.
    void callS2SApi();
    /// Tells it that its match has been outranked.
    void ignoreS2SUser();
    /// Uploads all answers when they have changed.
    void sendLogs();

    // For callers outside this repository.
    /// Lets this record count, whatever its priority.
    void debugSetAdSource(AdSource* source) { makeCurrent(source); }

private:
    void _init() override { init(); }
    /// Whether the source has not had its last word, and is not being asked.
    static bool isDue(AdSourceFromType source, ADSOURCE_NET_TYPE request);
    static void finish(AdSourceFromType source, ADSOURCE_NET_TYPE request);
    static bool _isNeedUpdateSource(const AdSource* candidate, const AdSource* current);
    void makeCurrent(AdSource* source);
    void takeMatch(const std::string& reply);
    engine::Json::Array snapshot(std::int64_t serverLoginDate, const std::string& advertisingId) const;

    engine::RefPtr<AdSource> _currentSource;
    bool _logResendPending = false;
    int _googleS2SAttempts = 0;
};

} // namespace adsource
