#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"

#include "engine/base/Scheduler.h"
#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <algorithm>
#include <optional>

using namespace engine;
using gorvan::Query;
using gorvan::Setting;

namespace {

const Setting<std::string> kCampaignId{"UnityEventsSaveKey_CampaignId"};
const Setting<std::string> kGameRid{"UnityEventsSaveKey_GameRid"};
const Setting<std::string> kGameId{"UnityEventsSaveKey_GameId"};
const Setting<int> kInstallTime{"UnityEventsSaveKey_InstallTime"};
const Setting<std::string> kSessionLog{"UnityEventsSaveKey_SessionTsLog"};
const Setting<std::string> kRevenueLog{"UnityEventsSaveKey_AdRevenueTsLog"};
const Setting<float> kEcpmSum{"UnityEventsSaveKey_AdRevenueEcmpCount"};
const Setting<int> kLastRevenueTime{"UnityEventsSaveKey_AdRevenueOldTime"};

constexpr float kTickSeconds = 3;
constexpr std::int64_t kSecondsBetweenRevenues = 300;
constexpr int kValueDigits = 6;
constexpr std::size_t kMostSessions = 400;
/// In characters; a longer one is given up at the next start.
constexpr std::size_t kLongestRevenueLog = 2999;

const std::string& host() {
    return gorvan::Deployment::getInstance()->unityAdsHost;
}

bool isRecording() {
    return !host().empty() && adsource::AdSourceUtils::getInstance()->getCurrentChannel() == "unityads";
}

bool canSend() {
    return !host().empty() && !kCampaignId.get().empty() && !kGameRid.get().empty() && !kGameId.get().empty();
}

void eraseFirst(auto& times, const auto& time) {
    if (const auto found = std::ranges::find(times, time); found != times.end())
        times.erase(found);
}

/// Nothing without an advertising id.
std::optional<SessionEvent_st> eventAt(std::int64_t second) {
    const std::string advertisingId = IDFATool::getInstance()->getIDFAForUnity();
    if (advertisingId.empty())
        return std::nullopt;
    return SessionEvent_st{.gamerId = advertisingId,
                           .platform = "android",
                           .storeId = GorvanPlatform::getPackageName(),
                           .eventTime = second,
                           .installTime = kInstallTime.get()};
}

/// `kind` holds the parameters that tell one kind of event from the other.
std::string urlOf(const SessionEvent_st& event, const Query& kind) {
    Query who;
    if (!event.gamerId.empty())
        who.add(event.platform == "android" ? "aid" : "ifa", event.gamerId);
    who.add("tracking_enabled", event.trackingEnabled).add("campaign_id", kCampaignId.get());
    who.add("game_id", kGameId.get()).add("platform", event.platform).add("store_id", event.storeId);
    Query when;
    when.add("ts", event.eventTime).add("install_ts", event.installTime);
    when.add("was_conversion_attributed", event.attributed).add("gamer_id", kGameRid.get());
    return host() + "/v1/events?" + who.text() + '&' + kind.text() + '&' + when.text();
}

} // namespace

std::string UnityEventManager::to_string_with_precision(float value, int digits) {
    return format("%.*g", digits, value);
}

void UnityEventManager::_init() {
    readUnityEventRecordSession();
    readUnityEventRecordAdRevenue();
}

void UnityEventManager::SaveActData(const std::string& campaignId, const std::string& gameRid,
                                    const std::string& gameId) {
    kCampaignId.set(campaignId);
    kGameRid.set(gameRid);
    kGameId.set(gameId);
}

void UnityEventManager::saveInstallTime(int second) {
    kInstallTime.set(second);
}

void UnityEventManager::SendSessionEventByAuto() {
    if (const auto event = eventAt(getTime())) {
        setNewEventRecordSession(std::to_string(event->eventTime));
        SendSessionEvent(&*event);
    }
}

void UnityEventManager::scanUnityEventLogSend() {
    for (const std::string& time : _sessions)
        if (std::ranges::count(_sessionsInFlight, time) == 0)
            if (const auto event = eventAt(string2Int(time)))
                SendSessionEvent(&*event);
}

void UnityEventManager::setNewEventRecordSession(const std::string& eventTime) {
    if (eventTime.empty() || !isRecording())
        return;
    _sessions.push_back(eventTime);
    if (_sessions.size() > kMostSessions)
        _sessions.erase(_sessions.begin(), _sessions.end() - kMostSessions);
    saveUnityEventRecordSession();
}

void UnityEventManager::SendSessionEvent(const SessionEvent_st* event, void*) {
    if (!event || !canSend())
        return;
    const std::string time = std::to_string(event->eventTime);
    _sessionsInFlight.push_back(time);
    const auto onReply = [this, time](const HttpResponse& response) {
        if (response.isOk())
            deleteRecordAboutSession(time);
        deleteSessionSendingRecord(time);
    };
    HttpClient::getInstance()->send({.url = FormatSessionUrl(*event), .callback = onReply});
}

std::string UnityEventManager::FormatSessionUrl(const SessionEvent_st& event) const {
    return urlOf(event, Query().add("event", "session"));
}

// What is not a time could never be confirmed, and would be sent for ever.
void UnityEventManager::readUnityEventRecordSession() {
    _sessions = split1(kSessionLog.get(), "*");
    std::erase_if(_sessions, [](const std::string& time) { return time != std::to_string(string2Int(time)); });
}

void UnityEventManager::saveUnityEventRecordSession() const {
    std::string text;
    for (const std::string& time : _sessions)
        text += time + '*';
    kSessionLog.set(text);
}

void UnityEventManager::deleteRecordAboutSession(const std::string& eventTime) {
    eraseFirst(_sessions, eventTime);
    saveUnityEventRecordSession();
}

void UnityEventManager::deleteSessionSendingRecord(const std::string& eventTime) {
    eraseFirst(_sessionsInFlight, eventTime);
}

void UnityEventManager::UnityPurchaseEventCountEcpm(float ecpm) {
    if (!host().empty())
        kEcpmSum.add(ecpm);
}

void UnityEventManager::scanUnityEventRevenue() {
    if (!host().empty())
        Scheduler::getInstance()->schedule(
            this, "UnityEventManager_ScheduleCountTimeForAdRevenueEvent", [this](float) { onRevenueTick(); },
            Timing::every(kTickSeconds));
}

void UnityEventManager::onRevenueTick() {
    if (const float ecpms = kEcpmSum.get();
        ecpms > 0 && gorvan::isDueAgain(kLastRevenueTime.get(), kSecondsBetweenRevenues)) {
        const int now = getTime();
        if (isRecording())
            _revenues[now] = ecpms / 1000;
        Settings::getInstance()->setTogether({kLastRevenueTime.to(now), kEcpmSum.to(0), kRevenueLog.to(revenueLog())});
    }
    if (!_revenuesInFlight.empty() || _revenues.empty())
        return;
    const auto [time, dollars] = *_revenues.begin();
    if (const auto event = eventAt(time)) {
        const PurchaseEvent_st revenue{*event, dollars, "USD"};
        SendAdRevenueEvent(&revenue);
    }
}

void UnityEventManager::setNewEventRecordAdRevenue(std::int64_t eventTime, float dollars) {
    if (eventTime < 1 || !isRecording())
        return;
    _revenues[eventTime] = dollars;
    saveUnityEventRecordAdRevenue();
}

void UnityEventManager::SendAdRevenueEvent(const PurchaseEvent_st* event, void*) {
    if (!event || !canSend())
        return;
    _revenuesInFlight.push_back(event->eventTime);
    const auto onReply = [this, time = event->eventTime](const HttpResponse& response) {
        if (response.isOk())
            deleteRecordAboutAdRevenue(time);
        deleteAdRevenueSendingRecord(time);
    };
    HttpClient::getInstance()->send({.url = FormatAdRevenueUrl(*event), .callback = onReply});
}

std::string UnityEventManager::FormatAdRevenueUrl(const PurchaseEvent_st& event) const {
    return urlOf(event, Query()
                            .add("event", "ad_revenue")
                            .add("value", to_string_with_precision(event.value, kValueDigits))
                            .add("currency", event.currency));
}

void UnityEventManager::readUnityEventRecordAdRevenue() {
    const std::string text = kRevenueLog.get();
    const Json records = text.size() > kLongestRevenueLog ? Json() : Json::parse(text);
    for (const Json& record : records.asArray())
        if (record[0].asInt() > 0)
            _revenues[record[0].asInt()] = record[1].asFloat();
}

std::string UnityEventManager::revenueLog() const {
    Json::Array records;
    for (const auto& [time, dollars] : _revenues)
        records.push_back(Json::Array{time, dollars});
    return Json(records).dump();
}

void UnityEventManager::saveUnityEventRecordAdRevenue() const {
    kRevenueLog.set(revenueLog());
}

void UnityEventManager::deleteRecordAboutAdRevenue(std::int64_t eventTime) {
    _revenues.erase(eventTime);
    saveUnityEventRecordAdRevenue();
}

void UnityEventManager::deleteAdRevenueSendingRecord(std::int64_t eventTime) {
    eraseFirst(_revenuesInFlight, eventTime);
}
