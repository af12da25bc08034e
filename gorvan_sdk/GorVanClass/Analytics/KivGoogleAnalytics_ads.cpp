// The events of ads, of their worth, and of what is found out about the install.

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Utf8.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using engine::Json;
using gorvan::Setting;

namespace kivAnalytics {
namespace {

// The value last reported, against which onAdWorthCountryGot, onGotIPAndServerTime and
// onGotUserIDFA compare a new one. Another key would find no earlier value, and the same country
// or address would be reported again.
const Setting<std::string> kReportedCountry{"ana20201231_k2cou"};
const Setting<std::string> kReportedIp{"onGotIPAndServerTime_KivANAEventLog"};
const Setting<std::string> kReportedAdvertisingId{"kivAnalytics_saveUserIdfa"};

constexpr auto kKFcEventType = static_cast<ANA_LOG_EVENT_TYPE>(140);
// A limit in bytes, not characters. Only sub_channel_from is held to it; sub_channel_creative goes
// out whole.
constexpr std::size_t kLongestSubChannel = 98;
constexpr bool kClearFlowLog = true;
constexpr bool kKeepFlowLog = false;

// Prices travel as whole numbers of thousandths: 1.5 goes out as 1500, and 0.25 as 250.
int thousandths(float price) {
    return gorvan::truncated(price * 1000.0f);
}

// The flow log is kept per format and writes its own keys into the properties. With clear set,
// what has been read is not reported a second time.
void _makeAdFlowInfo(ad::AdShowType format, Json::Object& properties, bool clear) {
    constexpr int kMostPieces = 6;
    ad::AdFlowLogHandle::share(format)->getAdFlowInfo(properties, kMostPieces, clear);
}

// Without a preloader for the format, the index is only the session number behind two underscores,
// so session 7 gives "__7".
void _makeRequestIdxInfo(ad::AdShowType format, Json::Object& properties) {
    const auto* preloader = ad::AdPreloader::shared(format);
    properties["other_idx"] = preloader ? preloader->getOtherIdx()
                                        : "__" + std::to_string(ad::StrategyConfigUtils::getInstance()->_sessionNum);
}

} // namespace

// The caller's map holds only texts and is const, while sending adds to the properties and filters
// them, so the event works on a copy.
void KivGoogleAnalytics::onAdRequestEnd(const TextProperties& properties) {
    Properties all(properties.begin(), properties.end());
    // Set after the copy, so the country known here replaces one that the caller may have passed.
    all["country"] = ad::AdWorthUtils::getInstance()->getUserCountry();
    addOtherEventInfoAndSend(ANA_kKivAdRequestEnd, all);
}

// There is no copy here, unlike in the events that go through send(): after the call the caller's
// object holds what was sent, base properties included. Base properties never replace a key that
// is there already, so an object used again for another event would carry the old "idx" and "time"
// along.
void KivGoogleAnalytics::onGoogbigRequest(Properties& properties) {
    addOtherEventInfoAndSend(ANA_kGBidKivServerRequest, properties);
}

void KivGoogleAnalytics::onGoogbigResponse(Properties& properties) {
    addOtherEventInfoAndSend(ANA_kGBidKivServerResponse, properties);
}

void KivGoogleAnalytics::onAdShouldShow(ANA_AD_TYPE kind, const std::string& placement, int level) {
    send(ANA_kAdShouldShow, {{"ad_type", static_cast<int>(kind)}, {"timing", placement}, {"level", level}});
}

void KivGoogleAnalytics::onInternetOKShouldShowAd(const std::string& placement) {
    send(ANA_kAdShouldShowNetOk, {{"ad_id", placement}});
}

void KivGoogleAnalytics::onAdShow(const std::string& adKey, float price, ad::AdType adType, const std::string& platform,
                                  const std::string& timing, const std::string& networkInfo) {
    Properties properties{
        {"ad_id", adKey},
        {"ecpm", thousandths(price)},
        {"ad_type", static_cast<int>(adType)},
        {"ad_platform", platform},
        {"timing", timing},
        {"network_info", networkInfo},
        {"ad_show_days", std::to_string(GorvanAdStatistics::getInstance()->queryAdShowDays())},
    };
    gorvan::increase(_adLogIndex);
    // The log is kept by format, not by ad type, hence the conversion. It is cleared with the
    // impression that it led to, so the next impression of this format tells only its own story.
    _makeAdFlowInfo(ad::getAdShowTypeByAdType(adType), properties, kClearFlowLog);
    addOtherEventInfoAndSend(ANA_kAdShow, properties);
}

// Goes out as a custom event, so its keys arrive with the prefix, "fail_type" as
// "kivctm_fail_type", and "AdShowFail" has to be switched on under that name.
void KivGoogleAnalytics::onAdShowFailed(ad::AdShowType format, const std::string& reason) {
    Properties properties{
        {"ad_show_type", ad::getAdshowTypeString(format)},
        {"fail_type", reason},
        {"session_changed", ad::StrategyConfigUtils::getInstance()->_isNewSession},
    };
    _makeRequestIdxInfo(format, properties);
    // A failure does not end the flow. The log is kept so that the next successful impression of
    // the format still reports the steps before the failure; only onAdShow clears it.
    _makeAdFlowInfo(format, properties, kKeepFlowLog);
    _onKivANACustomEvent("AdShowFail", properties);
}

void KivGoogleAnalytics::onAdClicked(const std::string& adKey) {
    send(ANA_kAdClick, {{"ad_id", adKey}});
}

// The ecpm goes out just as the caller gave it, not in thousandths as in onAdShow.
void KivGoogleAnalytics::onBannerShowOrRefresh(const std::string& adId, float ecpm, int showingTime, int oldTime,
                                               int nowTime) {
    send(ANA_kOnBannerShowOrRefresh, {{"ad_id", adId},
                                      {"ecpm", ecpm},
                                      {"showing_time", showingTime},
                                      {"showing_oldtime", oldTime},
                                      {"showing_nowtime", nowTime}});
}

void KivGoogleAnalytics::onFacebookBannerBid(int oldTime, int lastLevelTime) {
    send(ANA_kOnFacebookBannerBid, {{"old_time", oldTime}, {"last_lvl_time", lastLevelTime}});
}

// The placement is a text that holds a number, and it is reported as that number under "type", as
// in the other house ad events that take a placement.
void KivGoogleAnalytics::onGetInternalAdConfig(const std::string& placement, const std::string& adId) {
    send(ANA_kInternalAdConfig, {{"type", string2Int(placement)}, {"ad_id", adId}});
}

void KivGoogleAnalytics::onDownloadInternalAd(const std::string& placement, const std::string& adId) {
    send(ANA_kInternalAdDownload, {{"type", string2Int(placement)}, {"ad_id", adId}});
}

void KivGoogleAnalytics::onMapInternalAdShow(const std::string& adId) {
    send(ANA_kMapIconShow, {{"ad_id", adId}});
}

void KivGoogleAnalytics::onLevelOverInternalAdTableShow(const std::string& adId) {
    send(ANA_kLevelOverIconTableShow, {{"ad_id", adId}});
}

void KivGoogleAnalytics::onInternalAdInterstitialShow(const std::string& placement, const std::string& adId,
                                                      int result) {
    send(ANA_kInternalAdInterstitialShow, {{"type", string2Int(placement)}, {"ad_id", adId}, {"result", result}});
}

// The events of the ads' worth differ in name but share one type, which is also sent as
// "event_type_int" so that they can be found together.
void KivGoogleAnalytics::onKivAnalyticsEventNoParam(const std::string& name) {
    Properties properties{{"event_type_int", static_cast<int>(ANA_kAdWorthEvent)}};
    // Callers pass a name and not a type, so the one event that carries details is recognised by
    // its name. It takes along the recent ad shows, whose keys would replace "event_type_int" if
    // they were equal to it.
    if (name == _getEventNameWithEventType(ANA_kKivGeneralEvent_5Mins_Ad_Shows))
        for (const auto& [key, text] : ad::event::AdWorthEventDataUtils::getInstance()->getAdShowInfoInMins())
            properties[key] = text;
    addOtherEventInfoAndSend(name, ANA_kAdWorthEvent, properties, kAlways);
}

void KivGoogleAnalytics::onKivAnalyticsEventPurchase(const std::string& name, float dollars) {
    // Google Analytics for Firebase takes the worth of an event from "value" together with
    // "currency", so the two belong together. "kiv_ad_purchase" repeats the amount under the SDK's
    // own key. The amount stays in dollars and is not turned into thousandths.
    Properties properties{{"kiv_ad_purchase", dollars}, {"currency", "USD"}, {"value", dollars}};
    addOtherEventInfoAndSend(name, ANA_kAdWorthEvent, properties, kAlways);
}

// Takes the properties by value because sending changes them; the caller's object stays as it was.
void KivGoogleAnalytics::sendKFcEvent(const std::string& name, Properties properties) {
    addOtherEventInfoAndSend(name, kKFcEventType, properties, kAlways);
}

// Reports a purchase of one cent: "kiv_ad_purchase" and "value" are both 0.01. Each call sends
// one, so how often a user counts is up to the caller.
void KivGoogleAnalytics::_sendTestLoginDayWeightWorthEvent() {
    constexpr float kWorthOfALogin = 0.01f;
    onKivAnalyticsEventPurchase(_getEventNameWithEventType(ANA_AdWorth001_kLoginDays_230601), kWorthOfALogin);
}

void KivGoogleAnalytics::onAdSourceGot(const std::string& api, const std::string& channel,
                                       const std::string& subChannelFrom, const std::string& subChannelCreative,
                                       const std::string& country, float price, const std::string& campaignId,
                                       const std::string& fbDeeplink) {
    send(ANA_kAdSourceGot, {{"api", api},
                            {"channel", channel},
                            {"sub_channel_from", gorvan::firstBytes(subChannelFrom, kLongestSubChannel)},
                            {"sub_channel_creative", subChannelCreative},
                            {"country", country},
                            {"price", thousandths(price)},
                            {"campaign_Id", campaignId},
                            {"fb_deeplink", fbDeeplink}});
}

// An empty country is never taken for a repeated one. It is sent each time and also overwrites the
// remembered value, so DE, DE, empty, DE on a new install makes three events: only the second DE
// is held back.
void KivGoogleAnalytics::onAdWorthCountryGot(const std::string& country) {
    if (!country.empty() && country == kReportedCountry.get())
        return;
    send(ANA_kUpdateCountry, {{"country", country}});
    kReportedCountry.set(country);
}

void KivGoogleAnalytics::onGotIPAndServerTime(const std::string& ip, int /*serverTime*/) {
    if (ip == kReportedIp.get())
        return;
    send(ANA_kGotIP, {{"ip", ip}});
    // send() does not tell whether the event was switched on, so the address counts as reported
    // either way and is not tried again until it changes.
    kReportedIp.set(ip);
}

void KivGoogleAnalytics::onGotUserIDFA(const std::string& advertisingId) {
    if (advertisingId == kReportedAdvertisingId.get())
        return;
    kReportedAdvertisingId.set(advertisingId);
    send(ANA_kGotUserIDFA, {{"user_idfa", advertisingId}});
}

} // namespace kivAnalytics
