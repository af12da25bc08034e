// The front's start, its one way out, and the events of the app's life.

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivSdkEventConfig.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <set>
#include <utility>

using namespace engine;
using gorvan::Setting;

namespace kivAnalytics {
namespace {

const Setting<int> kLogIndex{"ana20201231_logindex"};
const Setting<int> kAdLogIndex{"ana20201231_adlogindex"};
const Setting<bool> kIsRegistered{"ana20201231_k1reg"};
const Setting<int> kAppStarts{"kAppStartTimesKey"};

// Filled by `addAnalyticsBlacklist`. Ids have to be added before `_init` looks up the device id,
// as adding one later blocks nothing by itself.
std::set<std::string> _analyticsBlackList;

} // namespace

void KivGoogleAnalytics::_init() {
    // The counters must be loaded before `_registUser`, which may already send events: each
    // sending stores the counters and would overwrite the saved ones.
    _logIndex = kLogIndex.get();
    _adLogIndex = kAdLogIndex.get();
    _registUser();
    _foregroundSince = gorvan::millisecondOfRun();
    GorvanPlatform::SetGoogleAnalyticsUserID(GorvanFile::getInstance()->getRandomUUID());
    // Looked up before `onAppStart`, so that a listed device sends no start event.
    isInAnalyticsBlacklist(DeviceIdUtils::getDeviceId());
    onAppStart();
}

void KivGoogleAnalytics::_registUser() {
    // Runs its body once per installation. A user whose first version is an older one is reported
    // as updated, not as registered, and gets no test event.
    if (kIsRegistered.get())
        return;
    const auto* user = GorvanUserData::getInstance();
    const bool isNewUser = user->getIsFirstInstallVersion();
    send(isNewUser ? ANA_kRegistUser : ANA_kUpdateUser,
         {{"first_ver", user->getFirstAppVersion()}, {"device_memory", GorvanPlatform::getTotalMemory()}});
    kIsRegistered.set(true);
    if (isNewUser)
        _sendTestLoginDayWeightWorthEvent();
}

void KivGoogleAnalytics::addOtherEventInfoAndSend(const std::string& name, ANA_LOG_EVENT_TYPE type,
                                                  Properties& properties, bool useSwitch) {
    // Dropped events leave before the counter moves, so they use up no log index.
    if (_isBlocked || (useSwitch && !KivSdkEventConfig::isSendEvent(name)))
        return;
    kLogIndex.set(gorvan::increase(_logIndex));
    kAdLogIndex.set(_adLogIndex);
    // Adds to the caller's own `properties`, which therefore hold the base values after the call.
    KivSdkEventConfig::checkBaseEventProperties(name, properties);
    KivSdkEventConfig::addBaseEventProperties(properties, _logIndex);
    // A custom event skips the platform's log while kivlog is logging; `kivlog::sendFirebaseEvent`
    // is called in either case.
    if (type != ANA_kCustomEvent || !kivlog::isLoggingOpen())
        GorvanPlatform::SendGoogleAnalyticsEventLog(name, Json(properties).dump());
    kivlog::sendFirebaseEvent(name, type, properties);
}

void KivGoogleAnalytics::addOtherEventInfoAndSend(ANA_LOG_EVENT_TYPE type, Properties& properties) {
    addOtherEventInfoAndSend(_getEventNameWithEventType(type), type, properties, kSwitched);
}

std::string KivGoogleAnalytics::_getEventNameWithEventType(ANA_LOG_EVENT_TYPE type) {
// Makes one case per entry of the event list and returns the enumerator's own spelling, so
// renaming an entry also renames the event that is reported.
#define ANA_NAME(name, number)                                                                                         \
    case name: return #name;
    switch (type) { ANA_LOG_EVENTS(ANA_NAME) }
#undef ANA_NAME
    // Reached by a value outside the list. `ANA_kUnknown` has to stay in the list, or this call
    // would repeat without end.
    return _getEventNameWithEventType(ANA_kUnknown);
}

void KivGoogleAnalytics::addAnalyticsBlacklist(const std::string& id) {
    _analyticsBlackList.insert(id);
}

void KivGoogleAnalytics::isInAnalyticsBlacklist(const std::string& id) {
    if (!id.empty() && _analyticsBlackList.contains(id))
        _isBlocked = true;
}

void KivGoogleAnalytics::onAppStart() {
    send(ANA_kAppStart, {{"app_start_time", kAppStarts.add(1)}});
}

void KivGoogleAnalytics::onAppResume() {
    _foregroundSince = gorvan::millisecondOfRun();
    send(ANA_kAppOnResume, {});
}

void KivGoogleAnalytics::onAppPause() {
    const std::int64_t now = gorvan::millisecondOfRun();
    // Moves the start to now, so a second pause without a resume does not count the same time
    // twice. A start at 5000 and a pause at 12900 give 7900 milliseconds, reported as 7 seconds.
    const std::int64_t milliseconds = now - std::exchange(_foregroundSince, now);
    send(ANA_kAppOnPause, {{"session_time", static_cast<int>(milliseconds / 1000)}});
}

} // namespace kivAnalytics
