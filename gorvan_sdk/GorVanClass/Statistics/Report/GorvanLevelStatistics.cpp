/*
 * Turns level events of the game into updates of the user, file, ad and SDK state, and passes them
 * to the history. The public calls for a start or an end fill an Event, which handle sends through
 * _levelInfoEvent and then to LevelActionStatistics. _levelInfoEvent counts first, then starts or
 * ends the level's clock, and reports last, so the report is built after this event's updates. The
 * clock lives in _enterSecond and _enterSecondOfRun; an end marks it as stopped through
 * _enterSecond.
 */
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"

#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthRequestController.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <span>

using gtuser2::GTUser;

namespace {

void reachLevel(int level) {
    // The comparison comes before the store: once setMaxLevel has run, the old maximum may be gone
    // and setMaxLv would miss the rise.
    if (GorvanFile::getInstance()->getMaxLevel() < level)
        GTUser::getInstance()->setMaxLv(level);
    GorvanFile::getInstance()->setMaxLevel(level);
}

void countStart(int level) {
    ad::AdUtils* ads = ad::AdUtils::shared();
    GorvanFile::getInstance()->aLSN();
    ads->setAdShowing(false);
    ads->setAdShowingVideo(false);
    GTUser::getInstance()->addStartLevel(level);
    ad::AdWorthRequestController::getInstance()->onLevelStart(level);
    if (!ads->getBannerAdUtils()->isRefreshFacebook())
        ads->getBannerAdUtils()->onLevelStartCheckIsShowOnlyInLevelReady();
}

void setSpare(std::span<int> spares, int index, int value) {
    // For the ten level spares, 0 to 9 are taken, while -1 or 10 changes nothing.
    if (index >= 0 && index < std::ssize(spares))
        spares[index] = value;
}

} // namespace

void GorvanLevelStatistics::levelStart_statistics(int levelType, int level) {
    handle({levelType, level, LEVEL_STATE::Start});
}

void GorvanLevelStatistics::levelFinish_statistics(int levelType, int level, int shots, int score, int stars, int skill,
                                                   int totalSkill, const std::string& record,
                                                   const ExtraValues& extra) {
    handle({levelType, level, LEVEL_STATE::Won, shots, score, stars, skill, totalSkill, record, extra});
}

void GorvanLevelStatistics::levelFail_statistics(int levelType, int level, int skill, int totalSkill,
                                                 const std::string& record, const ExtraValues& extra) {
    // The zeros hold the places of shots, score and stars, which only a win supplies; Event is
    // filled by position.
    handle({levelType, level, LEVEL_STATE::Failed, 0, 0, 0, skill, totalSkill, record, extra});
}

void GorvanLevelStatistics::levelQuit_statistics(int levelType, int level, int skill, int totalSkill,
                                                 const std::string& record, const ExtraValues& extra) {
    handle({levelType, level, LEVEL_STATE::Quit, 0, 0, 0, skill, totalSkill, record, extra});
}

void GorvanLevelStatistics::levelReplay_statistics(int levelType, int level, int skill, int totalSkill,
                                                   const std::string& record, const ExtraValues& extra) {
    handle({levelType, level, LEVEL_STATE::Replay, 0, 0, 0, skill, totalSkill, record, extra});
}

void GorvanLevelStatistics::statistics_event_with_level(int levelType, int level) {
    // The clock restarts here as well, so a later end is timed from this call.
    _levelInfoEvent({levelType, level, LEVEL_STATE::Start});
}

void GorvanLevelStatistics::_levelAction_statistics(int levelType, int level, LEVEL_STATE state) {
    LevelActionStatistics::getInstance()->levelActionHandle(levelType, level, state);
}

void GorvanLevelStatistics::handle(const Event& event) {
    _levelInfoEvent(event);
    _levelAction_statistics(event.levelType, event.level, event.state);
}

void GorvanLevelStatistics::_levelInfoEvent(const Event& event) {
    count(event);
    GorvanFile::getInstance()->setCurLevel(event.level);
    int seconds = 0;
    if (event.state == LEVEL_STATE::Start)
        startLevel(event.level);
    else
        seconds = endLevel(event.level, event.state);
    // Sampling decides about the report and the log scan alone; the counters and hooks above have
    // run for users outside the sample too.
    if (!isSampled())
        return;
    report(event, seconds);
    UnityEventManager::GetUnityEventManager()->scanUnityEventLogSend();
}

void GorvanLevelStatistics::count(const Event& event) {
    auto* user = GTUser::getInstance();
    switch (event.state) {
    case LEVEL_STATE::Won:
        GorvanFile::getInstance()->aLFN();
        user->addWinLevel(event.level, event.shots, event.extra);
        // A win opens the next level: winning 7 reaches 8. The return below skips the shared
        // reachLevel, which would pass the lower 7.
        reachLevel(event.level + 1);
        return ad::AdUtils::shared()->preloadAllAdWithPageCheckFalse();
    case LEVEL_STATE::Failed: user->addFailLevel(event.level, event.extra); break;
    case LEVEL_STATE::Quit: user->addQuitLevel(event.level, event.extra); break;
    case LEVEL_STATE::Replay: user->addReplayLevel(event.level, event.extra); break;
    // Start lands here, as does a state without a case of its own.
    default: countStart(event.level);
    }
    reachLevel(event.level);
}

void GorvanLevelStatistics::setCurEnterLevelTimeSec(int second) {
    _enterSecond = second;
    // Moves the given clock time onto the run's seconds. With getTime at 1000, second 940 and the
    // run at 200, the entry becomes 140; an end at 230 then gives 90 seconds.
    _enterSecondOfRun = gorvan::secondOfRun() - (getTime() - second);
}

void GorvanLevelStatistics::startLevel(int level) {
    setCurEnterLevelTimeSec(getTime());
    GorvanSdk::getInstance()->levelStart(level);
    ad::AdTimeCountUtils::getInstance()->setLevelStartTime();
}

int GorvanLevelStatistics::endLevel(int level, LEVEL_STATE state) {
    static const std::map<LEVEL_STATE, GorvanSdk::LevelEndState> kHookStates{
        {LEVEL_STATE::Won, GorvanSdk::kLevelWon},
        {LEVEL_STATE::Failed, GorvanSdk::kLevelFailed},
        {LEVEL_STATE::Quit, GorvanSdk::kLevelQuit},
    };
    // Taken before _enterSecond is cleared below. An end without a start gives 0, since
    // _enterSecondOfRun then belongs to an earlier level or to none.
    const int seconds = _enterSecond == kNoLevel ? 0 : gorvan::secondOfRun() - _enterSecondOfRun;
    ad::AdTimeCountUtils::getInstance()->countLevelStartTime();
    // Replay has no entry in the map, so it stops the clock without calling levelEnd.
    if (kHookStates.contains(state))
        GorvanSdk::getInstance()->levelEnd(level, kHookStates.at(state));
    _enterSecond = kNoLevel;
    ad::event::AdWorthEventDataUtils::getInstance()->updatetLastStartLevelTimeStampSeconds();
    // describeLevel reads the counts of the level before, so a fail added here shows in reports
    // about the next level.
    if (state == LEVEL_STATE::Failed)
        GorvanFile::getInstance()->addLevelFailNum(level);
    if (state == LEVEL_STATE::Quit)
        GorvanFile::getInstance()->addLevelQuitNum(level);
    return seconds;
}

void GorvanLevelStatistics::setLevelGameSpareForIndex(int index, int value) {
    setSpare(_levelSpares, index, value);
}

void GorvanLevelStatistics::setPlayerGameSpareForIndex(int index, int value) {
    setSpare(_playerSpares, index, value);
}
