/*
 * Keeps the launches and logins of the current day in stored settings. onInit loads them, treats
 * the start as a first resume, and then checks once a minute whether the day has turned while the
 * app is open. onPause stamps the time against which the next onResume measures the absence. Each
 * of these paths saves the four values together after a change.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEDB_TodayLogin.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;
using gorvan::Setting;

namespace ad::event {
namespace {

constexpr int kNever = -1;
constexpr int kSecondsAwayForALogin = 1200;
constexpr float kDayCheckSeconds = 60;

const Setting<int> kDay{"awedb_tl_2313_lastDayIndex", kNever};
const Setting<int> kLogins{"awedb_tl_2313_todayLoginCount", kNever};
const Setting<int> kLaunches{"awedb_tl_2313_todayLaunchCount", kNever};
const Setting<int> kPauseTime{"awedb_tl_2313_lastPauseTime", kNever};

} // namespace

void AWEDB_TodayLogin::onInit() {
    _lastDayIndex = kDay.get();
    todayLoginCount = kLogins.get();
    todayLaunchCount = kLaunches.get();
    _lastPauseTime = kPauseTime.get();
    _firstResume = true;
    onResume();

    const auto check = [this](float) {
        if (_updateLastDayIndex())
            _saveData();
    };
    Scheduler::getInstance()->schedule(this, "_scheduleCheck", check, Timing::every(kDayCheckSeconds));
}

void AWEDB_TodayLogin::onResume() {
    if (!_updateLastDayIndex()) {
        // The stored count may still be -1, so it is raised to 0 before 1 is added.
        if (_firstResume)
            todayLaunchCount = gorvan::sumOf(std::max(todayLaunchCount, 0), 1);
        if (_lastPauseTime == kNever)
            todayLoginCount = 1;
        else if (gorvan::secondsSince(_lastPauseTime) >= kSecondsAwayForALogin)
            gorvan::increase(todayLoginCount);
    }
    _firstResume = false;
    _saveData();
}

void AWEDB_TodayLogin::onPause() {
    _lastPauseTime = getTime();
    _saveData();
}

bool AWEDB_TodayLogin::_updateLastDayIndex() {
    const int today = GorvanTool::getIntervalDayForFirstLaunch() - 1;
    if (today == _lastDayIndex)
        return false;
    _lastDayIndex = today;
    // The running session counts as the new day's first launch and login, which is why onResume
    // adds nothing after a change of day.
    todayLoginCount = todayLaunchCount = 1;
    return true;
}

void AWEDB_TodayLogin::_saveData() const {
    Settings::getInstance()->setTogether({kLogins.to(todayLoginCount), kLaunches.to(todayLaunchCount),
                                          kDay.to(_lastDayIndex), kPauseTime.to(_lastPauseTime)});
}

} // namespace ad::event
