#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourcePlatformUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/ReferrerParser.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;

namespace adsource {
namespace {

const gorvan::Setting<bool> kIsFacebookUser{"Gorvan_awec_is_facebook_user"};
/// The last second of 2024 at UTC+8.
constexpr std::time_t kEndOfFacebookUserTest = 1'735'660'799;

/// Installs from before attribution began would be credited to whatever brought the update.
bool isInstallAttributed() {
    return GorvanFile::getInstance()->getFirstVersionCode() >=
           GorvanAppConfig::getInstance()->getAdSourceStartAppVersion();
}

AdSource* sourceFromLink(AdSourceFromType type, const std::string& channel, const std::string& link) {
    auto* source = create<AdSource>(AdSourceValues{._fromType = type, ._channel = channel});
    if (channel == "facebook")
        parseFacebookApiReferrer(link, source->_subChannelFrom, source->_subChannelCreative, source->_country,
                                 source->_price, source->_campaignId, source->_fbDeeplink);
    return source;
}

} // namespace

void AdSourceUtils::init() {
    _currentSource = AdSourceData::getInstance()->getMaxPrioritySource();
}

bool AdSourceUtils::isDue(AdSourceFromType source, ADSOURCE_NET_TYPE request) {
    return !AdSourceData::getInstance()->isSourceRequestFinished(source) &&
           AdSourceNetStates::getInstance()->isNetNeedSend(request);
}

void AdSourceUtils::finish(AdSourceFromType source, ADSOURCE_NET_TYPE request) {
    AdSourceNetStates::getInstance()->onNetStateChanged(request, NET_STATE_DONE);
    AdSourceData::getInstance()->setSourceReuestFinished(source);
}

void AdSourceUtils::requestAllSource() {
    if (!isInstallAttributed())
        return;
    auto* requests = AdSourceNetStates::getInstance();
    const int priority = AdSourceData::getInstance()->getMaxPrioritySource()->getPriority();
    if (isDue(FacebookApi, NET_FACEBOOK_API)) {
        requests->onNetStateChanged(NET_FACEBOOK_API, NET_STATE_SENDING);
        AdSourcePlatformUtils::callFacebookApi();
    }
    callGoogleS2SAPI();
    callS2SApi();
    if (isDue(GoogleReferrerApi, NET_GOOGLE_REFERRER_API)) {
        requests->onNetStateChanged(NET_GOOGLE_REFERRER_API, NET_STATE_SENDING);
        AdSourcePlatformUtils::callGoogleReferrerApi();
    }
    if (priority < AdSource::getPriorityByFromType(ReferrerBroadcast))
        AdSourcePlatformUtils::requestGoogleReferrerBroadcast();
    if (priority < AdSource::getPriorityByFromType(FacebookContentProvider))
        AdSourcePlatformUtils::callFacebookContentProvider();
}

void AdSourceUtils::receiveAdSource(const std::string& api, AdSource* source) {
    if (!isInstallAttributed())
        return;
    AdSourceData::getInstance()->saveAdSource(source);
    ad::AdWorthLogSender::getInstance()->onAdSourceGot(api, source->_channel, source->_subChannelFrom,
                                                       source->_subChannelCreative, source->_country, source->_price,
                                                       "");
    kivAnalytics::KivGoogleAnalytics::getInstance()->onAdSourceGot(
        api, source->_channel, source->_subChannelFrom, source->_subChannelCreative, source->_country, source->_price,
        source->_campaignId, source->getProcessedFbDeeplink());
    if (_isNeedUpdateSource(source, _currentSource))
        makeCurrent(source);
    ignoreS2SUser();
    AdSourceData::getInstance()->setLogSynched(false);
    GorvanRetained::getInstance()->resetSendDay();
    GorvanRetained::getInstance()->handSendRequest();
}

bool AdSourceUtils::_isNeedUpdateSource(const AdSource* candidate, const AdSource* current) {
    return current->_fromType == Unset || candidate->getPriority() > current->getPriority();
}

void AdSourceUtils::makeCurrent(AdSource* source) {
    _currentSource = source;
    AdSourceData::getInstance()->saveMaxPrioritySource(source);
    if (!source->_country.empty())
        ad::AdWorthUtils::getInstance()->refreshOnCountryChanged(source->_country);
    AdSourcePlatformUtils::sendUserRetain();
}

void AdSourceUtils::platformCallback_onGoogleReferrerApiGot(const std::string& referrer) {
    finish(GoogleReferrerApi, NET_GOOGLE_REFERRER_API);
    receiveAdSource("google_ref_api", sourceFromLink(GoogleReferrerApi, parseGoogleReferrerApi(referrer), referrer));
}

void AdSourceUtils::platformCallback_onGoogleReferrerBroadcastGot(const std::string& referrer) {
    receiveAdSource("broadcast", sourceFromLink(GoogleReferrerApi, parseGoogleReferrerBoradcast(referrer), referrer));
}

void AdSourceUtils::platformCallback_onFacebookApiGot(const std::string& deeplink) {
    finish(FacebookApi, NET_FACEBOOK_API);
    if (deeplink.empty() || deeplink == "null")
        return;
    receiveAdSource("facebook_api", sourceFromLink(FacebookApi, "facebook", deeplink));
    if (GorvanAppConfig::getInstance()->isTestOpen("log_facebook_event_to_firebase", false) &&
        Clock::now() <= kEndOfFacebookUserTest)
        kIsFacebookUser.set(true);
}

void AdSourceUtils::platformCallback_onFacebookContentProvider(const std::string& campaignId,
                                                               const std::string& subChannel) {
    receiveAdSource("facebook_content_provider", create<AdSource>(AdSourceValues{._fromType = FacebookContentProvider,
                                                                                 ._channel = "facebook",
                                                                                 ._subChannelFrom = subChannel,
                                                                                 ._campaignId = campaignId}));
}

void AdSourceUtils::platformCallback_adJustCallBack(const std::string& network, const std::string& campaign,
                                                    const std::string& creative, float value) {
    postToMainThread([=] {
        getInstance()->receiveAdSource("adjust_api", create<AdSource>(AdSourceValues{._fromType = Adjust,
                                                                                     ._channel = network,
                                                                                     ._subChannelFrom = campaign,
                                                                                     ._subChannelCreative = creative,
                                                                                     ._price = value}));
    });
}

} // namespace adsource
