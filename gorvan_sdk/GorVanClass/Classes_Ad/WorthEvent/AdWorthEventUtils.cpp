/*
 * Drives the worth events from their configuration to their sending. _init reads the event file,
 * then starts a repeating tick and listens for a downloaded replacement of the file. The tick and
 * the time-point calls both lead to _sendEvent, which asks each event due at that point to check
 * its condition and then to send itself; none of these paths sends without a network. A reread, on
 * a new UTC day or after a download, goes through _releaseAll first, because reading appends to
 * shared lists and does not replace weight types.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEvent.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;

namespace ad::event {
namespace {

constexpr const char* kEventFile = "ad_worth_event.json";
constexpr float kTickSeconds = 3;

/// The last UTC day whose first login was told of. Any other day's is still due, however the app has come to it.
const gorvan::Setting<int> kToldLoginDay{"AWE_told_first_login_day"};
constexpr int kNoDay = -1;

/// That one told of a day when its first run began. Without a network it noted the day, counted from the first launch,
/// to tell of it later.
int toldByEarlierVersion() {
    const int today = getUserDays(TimeType::UTC);
    const bool hasRunToday = GameTimeDataMonitor::getInstance()->getLastLoginDay(true) == today;
    const bool isUntold = gorvan::Setting<int>{"AWE_untold_first_login_day", kNoDay}.get() == today;
    return hasRunToday && !isUntold ? gorvan::UtcDay::today().number : kNoDay;
}

void _checkVersion(const Json& file) {
    if (!file.contains("version"))
        return QZASSERT(false, "【AWE】当前ad_worth_event.json版本没有verison字段");
    // Reports an old file but does not reject it: _read carries on with the extras and the events.
    QZASSERT(AdUtils::compareWithMinVersion(file["version"].asString(), "9.2.2"),
             "【AWE】当前ad_worth_event.json版本低于最小版本，请更新配置文件后运行！");
}

void _initConditionConfig(const Json& config) {
    auto* counters = AdWorthEventDataUtils::getInstance();
    for (const auto& [name, weights] : config["weightWorth"].asObject())
        counters->createWorthRightType(name, weights);
    // Appends, so without the clearing in _releaseAll each reread would repeat the levels.
    for (const Json& level : config["worthLevels"].asArray())
        counters->worthLevelList.push_back(level.asFloat());
    for (const auto& [name, minutes] : config["specificDayMinPlayMinutes"].asObject())
        counters->addSpecificDayMinPlayMinutesConfigs(name, _jsonObject2IntMap(minutes));
    for (const auto& [name, ratios] : config["playTimeRatioOfDay1"].asObject())
        counters->addPlayTimeRatioOfDay1Configs(name, _jsonObject2IntFloatMap(ratios));
}

void _initExtras(const Json& file) {
    if (!file.contains("extras"))
        return QZASSERT(false, "【AWE】没有Extras字段!将配置文件升级至9.2.2版本以上");
    QZASSERT(file["extras"].contains("condition_config"),
             "【AWE】extras没有condition_config字段!将配置文件升级至9.2.2版本以上");
    _initConditionConfig(file["extras"]["condition_config"]);
}

} // namespace

AdWorthEventUtils::AdWorthEventUtils() = default;
AdWorthEventUtils::~AdWorthEventUtils() = default;

void AdWorthEventUtils::_init() {
    // Settled once per installation, and before the scheduler starts, since a tick may ask whether
    // today is still due.
    if (!kToldLoginDay.exists())
        kToldLoginDay.set(toldByEarlierVersion());
    _read();
    _facebook.read();
    _scheduler();
    _addConfigUpdateListener();
}

void AdWorthEventUtils::_addConfigUpdateListener() {
    QZHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.append(
        [this](const QZHotUpdate::DownloadSummary& summary) {
            if (summary.hasChanged(kEventFile))
                postToMainThread([this] { _reinitializeEvent(); });
        });
}

// The ticks and the listener carry on as they are; only what was read from files is renewed.
void AdWorthEventUtils::_reinitializeEvent() {
    _releaseAll();
    _read();
    _facebook.read();
}

// Undoes what _read has gathered. The stored worth and stamps remain, and initAllTimeKey and
// initAllWorthKey load them again for the keys of the new file.
void AdWorthEventUtils::_releaseAll() {
    auto* counters = AdWorthEventDataUtils::getInstance();
    _events.clear();
    counters->clearAllKeysWhenRestart();
    counters->worthLevelList.clear();
    _dropInitIndexSet();
    weightedWorthTimeType.clear();
}

void AdWorthEventUtils::_read() {
    const auto file = gorvan::readConfigFile(kEventFile);
    // On a reread _releaseAll has already run, so a file that cannot be read leaves no events
    // until the next successful read.
    if (!file)
        return QZASSERT(false, "【AWE】配置文件解析出错，请检查配置文件");
    _checkVersion(*file);
    // The weight types have to exist before the events are made, because addWeightKey reports a
    // name it does not know.
    _initExtras(*file);
    _initEvents((*file)["events"]);
    _initAdJust();
}

void AdWorthEventUtils::_initEvents(const Json& entries) {
    // An entry whose key has no leading number is skipped, as is one from which no event can be
    // made. If two keys share a number, the later event replaces the earlier.
    for (const auto& [key, entry] : entries.asObject())
        if (const auto number = leadingNumber(key))
            if (auto event = AdWorthEvent::create(entry, *number))
                _events[*number] = std::move(event);

    // A key counts whether a condition or a sending names it, so both sets are joined before the
    // stored values are loaded. A key in both is loaded once.
    kConditionTimeKey.merge(kSendPlatformTimeKey);
    kConditionWorthKey.merge(kSendPlatformWorthKey);
    AdWorthEventDataUtils::getInstance()->initAllTimeKey(kConditionTimeKey);
    AdWorthEventDataUtils::getInstance()->initAllWorthKey(kConditionWorthKey);
    _dropInitIndexSet();
}

void AdWorthEventUtils::_initAdJust() {
    const auto needsTokens = [](const auto& entry) { return entry.second->getSendPlatformNames().contains("adJust"); };
    // The token file is read only if at least one event sends to adJust.
    if (std::ranges::any_of(_events, needsTokens))
        _readAdJustConfigFromFile();
}

void AdWorthEventUtils::_readAdJustConfigFromFile() {
    const Json tokens = gorvan::readConfigFile("adjust_name_token_map.json").value_or(Json());
    // Adds or replaces names; a token from an earlier read stays even if the file no longer has
    // it.
    for (const auto& [name, token] : tokens.asObject())
        _adjustTokens[name] = token.asString();
}

// An installation that is older than the attribution has nothing to convert.
void AdWorthEventUtils::_scheduler() {
    // Without the tick there are no update events and no reread on a new day, but the time points
    // called by the game still send.
    if (GorvanFile::getInstance()->getFirstVersionCode() <
        GorvanAppConfig::getInstance()->getAdSourceStartUseEventAppVersion())
        return;
    Scheduler::getInstance()->schedule(
        this, "AdWorthDataUtils_ScheduleCountTimeInGameForEvent", [this](float) { tick(); },
        Timing::every(kTickSeconds));
}

void AdWorthEventUtils::tick() {
    // Returning this early leaves _dayOfRead as it was, so a day that began offline is noticed on
    // the first tick with a network.
    if (!GorvanPlatform::isNetworkAvailable())
        return;
    // Comes before the sending, so that conditions see the counts of this tick.
    AdWorthEventDataUtils::getInstance()->updateCommonValue();
    // The exchange stores today in any case, so the file is read once per change of day and not on
    // every tick after it.
    if (std::exchange(_dayOfRead, gorvan::UtcDay::today()) != gorvan::UtcDay::today())
        _reinitializeEvent();
    if (_hasStarted)
        tellOfFirstLogin();
    _sendEvent(AWESendingTime::update);
    _facebook.sendFirst();
}

void AdWorthEventUtils::sendEventsInTimePoint(AWESendingTime point) {
    if (GorvanPlatform::isNetworkAvailable())
        _sendEvent(point);
}

void AdWorthEventUtils::sendTotalWorthForEventByGame() {
    sendEventsInTimePoint(AWESendingTime::gameStart);
    // Set even without a network, so that a later tick can tell of the login once there is one.
    // Until then the tick holds it back, which keeps gameStart events ahead of dayFirstLogin.
    _hasStarted = true;
    if (GorvanPlatform::isNetworkAvailable())
        tellOfFirstLogin();
}

// Callers check the network first, because calling this uses up the day.
void AdWorthEventUtils::tellOfFirstLogin() {
    const int today = gorvan::UtcDay::today().number;
    if (kToldLoginDay.get() == today)
        return;
    // Noted before the sending, so the day is told of at most once, even if the app ends in
    // between.
    kToldLoginDay.set(today);
    _sendEvent(AWESendingTime::dayFirstLogin);
}

void AdWorthEventUtils::_sendEvent(AWESendingTime point) {
    for (const auto& [number, event] : _events)
        if (event->isSendAtThisTime(point) && event->checkEventSend(false))
            event->sendMsgToPlatform();
}

// A number without an event gives false, the same as a condition that is not met.
bool AdWorthEventUtils::getEventResult(int number) const {
    return _events.contains(number) && _events.at(number)->checkEventSend(true);
}

bool AdWorthEventUtils::getEventHasBeSent(int number) const {
    return _events.contains(number) && _events.at(number)->isEventHasBeenSent();
}

// An unknown name gives an empty string, as it does when the token file was not read.
std::string AdWorthEventUtils::getAdjustEventTokenWithName(const std::string& name) const {
    return _adjustTokens.contains(name) ? _adjustTokens.at(name) : "";
}

void AdWorthEventUtils::sendAdJustEvent(const std::string& token, float value) {
    GorvanPlatform::sendAdjustPriceEvent(token, value);
}

void AdWorthEventUtils::sendTiktokEvent(const std::string& name, float value) {
    GorvanPlatform::sendTiktokEvent(name, value);
}

} // namespace ad::event
