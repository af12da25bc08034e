/*
 * Keeps launches and ad revenue as events keyed by their second, in memory and as text in the
 * settings, until a reply with an OK status confirms them. `_init` reads the stored logs back, so
 * events outlive a restart. Launches go out at once and again with each scan, while revenue is
 * summed per impression and turned into events by a timer, which sends them one at a time. The
 * `underWay` marks keep an event from being sent again while its reply is awaited.
 */
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"

#include "engine/base/Clock.h"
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

#include <charconv>
#include <optional>

using namespace engine;
using gorvan::Query;
using gorvan::Setting;

namespace {

// These keys name values in the storage of installed apps. With a changed spelling, the campaign
// data and the unconfirmed events saved before would no longer be found.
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

// Decides whether new events are kept. It does not ask for the campaign data, so events can pile
// up before `SaveActData` has been called; `canSend` holds them back until then.
bool isRecording() {
    return !host().empty() && adsource::AdSourceUtils::getInstance()->getCurrentChannel() == "unityads";
}

bool canSend() {
    return !host().empty() && !kCampaignId.get().empty() && !kGameRid.get().empty() && !kGameId.get().empty();
}

/// 0 for what is no time.
std::int64_t secondIn(const std::string& text) {
    std::int64_t second = 0;
    // The whole text must be a number: "17x" and an empty text both give 0. A negative number
    // passes through, which is why callers test for values above 0 and not just for 0.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), second);
    return error == std::errc() && end == text.data() + text.size() ? second : 0;
}

/// Nothing without an advertising id.
std::optional<SessionEvent_st> eventAt(std::int64_t second) {
    // The id is read anew for each sending, so an event restored from the log, which holds no id,
    // goes out with the current one.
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
    // The parameters are put together in three runs, who, kind and when, so that both kinds of
    // event share the first and the last. An "android" event carries its id as "aid".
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

void UnityEventManager::UnconfirmedEvents::confirm(std::int64_t second) {
    // Erases by iterator, which removes a single entry. Erasing by key would drop both of two
    // launches made in the same second after only one was confirmed.
    if (const auto event = waiting.find(second); event != waiting.end())
        waiting.erase(event);
}

void UnityEventManager::UnconfirmedEvents::end(std::int64_t second) {
    if (const auto sent = underWay.find(second); sent != underWay.end())
        underWay.erase(sent);
}

std::string UnityEventManager::to_string_with_precision(float value, int digits) {
    // Counts significant digits, not decimals: with 6 digits, 0.0123456789 becomes "0.0123457".
    // Very small values come out with an exponent, such as "1e-05" for 0.00001.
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
    if (const auto event = eventAt(Clock::now())) {
        // Recorded before it is sent, so that the reply finds an entry to confirm and a launch
        // whose reply never comes is still there for a later scan.
        setNewEventRecordSession(std::to_string(event->eventTime));
        SendSessionEvent(&*event);
    }
}

void UnityEventManager::scanUnityEventLogSend() {
    for (const auto& [second, none] : _sessions.waiting)
        if (!_sessions.underWay.contains(second))
            if (const auto event = eventAt(second))
                SendSessionEvent(&*event);
}

void UnityEventManager::setNewEventRecordSession(const std::string& eventTime) {
    if (secondIn(eventTime) < 1 || !isRecording())
        return;
    _sessions.waiting.emplace(secondIn(eventTime), 0);
    // The map is sorted by time, so its first entry is the oldest. The 401st launch pushes that
    // one out, which bounds the stored text.
    if (_sessions.waiting.size() > kMostSessions)
        _sessions.waiting.erase(_sessions.waiting.begin());
    saveUnityEventRecordSession();
}

void UnityEventManager::SendSessionEvent(const SessionEvent_st* event, void*) {
    if (!event || !canSend())
        return;
    // Copied out of the event because the reply comes after the caller's object may have gone; the
    // callback uses only this text.
    const std::string time = std::to_string(event->eventTime);
    _sessions.underWay.insert(event->eventTime);
    const auto onReply = [this, time](const HttpResponse& response) {
        // An OK reply deletes the record, while any reply clears the mark. After a failure the
        // launch is thus still waiting and free to be sent by the next scan.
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
    _sessions.waiting.clear();
    for (const std::string& time : split1(kSessionLog.get(), "*"))
        if (secondIn(time) > 0)
            _sessions.waiting.emplace(secondIn(time), 0);
}

void UnityEventManager::saveUnityEventRecordSession() const {
    std::string text;
    // Each second is followed by a star, as in "1700000000*1700000005*". An empty piece after the
    // last star reads as 0 and is left out on loading.
    for (const auto& [second, none] : _sessions.waiting)
        text += std::to_string(second) + '*';
    kSessionLog.set(text);
}

void UnityEventManager::deleteRecordAboutSession(const std::string& eventTime) {
    _sessions.confirm(secondIn(eventTime));
    saveUnityEventRecordSession();
}

void UnityEventManager::deleteSessionSendingRecord(const std::string& eventTime) {
    _sessions.end(secondIn(eventTime));
}

void UnityEventManager::UnityPurchaseEventCountEcpm(float ecpm) {
    // Sums the raw eCPM values; the division by 1000 happens once, when `onRevenueTick` makes the
    // event.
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
    // An eCPM is the price of a thousand impressions, so the sum divided by 1000 is what they
    // earned: impressions at 12 and 8 give 20, hence 0.02 dollars. While the interval has not
    // passed, the sum just keeps growing.
    if (const float ecpms = kEcpmSum.get();
        ecpms > 0 && gorvan::isDueAgain(kLastRevenueTime.get(), kSecondsBetweenRevenues)) {
        // The sum is cleared even when nothing is recorded, so that earnings under another channel
        // do not end up in a later event. Time, sum and log are written in one call to keep them
        // in step.
        std::vector<Settings::Change> changes{kLastRevenueTime.to(getTime()), kEcpmSum.to(0)};
        if (isRecording()) {
            noteRevenue(Clock::now(), ecpms / 1000);
            changes.push_back(kRevenueLog.to(revenueLog()));
        }
        Settings::getInstance()->setTogether(changes);
    }
    // One event at a time, oldest first. A failed one stays at the front and is tried again on a
    // later tick, with the newer ones waiting behind it.
    if (!_revenues.underWay.empty() || _revenues.waiting.empty())
        return;
    const auto [time, dollars] = *_revenues.waiting.begin();
    if (const auto event = eventAt(time)) {
        const PurchaseEvent_st revenue{*event, dollars, "USD"};
        SendAdRevenueEvent(&revenue);
    }
}

void UnityEventManager::setNewEventRecordAdRevenue(std::int64_t eventTime, float dollars) {
    if (eventTime < 1 || !isRecording())
        return;
    noteRevenue(eventTime, dollars);
    saveUnityEventRecordAdRevenue();
}

/// Of two in one second the later counts.
void UnityEventManager::noteRevenue(std::int64_t second, float dollars) {
    // Removes an earlier entry of the same second first, since a multimap would otherwise keep
    // both. Revenue thus has at most one entry per second, unlike launches.
    _revenues.confirm(second);
    _revenues.waiting.emplace(second, dollars);
}

void UnityEventManager::SendAdRevenueEvent(const PurchaseEvent_st* event, void*) {
    if (!event || !canSend())
        return;
    _revenues.underWay.insert(event->eventTime);
    // The time is captured by value, as the event is a local of `onRevenueTick` and gone by the
    // time a later reply arrives.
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
    // An overlong log is not parsed at all. The stored text is not touched here; the next save
    // replaces it.
    const Json records = text.size() > kLongestRevenueLog ? Json() : Json::parse(text);
    for (const Json& record : records.asArray())
        if (record[0].asInt64() > 0)
            noteRevenue(record[0].asInt64(), record[1].asFloat());
}

std::string UnityEventManager::revenueLog() const {
    // Written as an array of pairs, [[second, dollars], ...], the order in which the reader takes
    // `record[0]` and `record[1]`.
    Json::Array records;
    for (const auto& [time, dollars] : _revenues.waiting)
        records.push_back(Json::Array{time, dollars});
    return Json(records).dump();
}

void UnityEventManager::saveUnityEventRecordAdRevenue() const {
    kRevenueLog.set(revenueLog());
}

void UnityEventManager::deleteRecordAboutAdRevenue(std::int64_t eventTime) {
    _revenues.confirm(eventTime);
    saveUnityEventRecordAdRevenue();
}

void UnityEventManager::deleteAdRevenueSendingRecord(std::int64_t eventTime) {
    _revenues.end(eventTime);
}
