/*
 * Stores the lucky boxes' counters and flags in the settings and decides from them when a box
 * becomes special. Failures, openings and skipped levels are counted through the setters;
 * decideSpecialBox() weighs them and leaves its result in the settings, where isSpecialBoxInPlay()
 * finds it during the level. The award time and the step count are members and do not outlast the
 * app.
 */
#include "Classes/Game/GamePower/GamePowerLuckController.h"

#include "Classes/Game/Model/GameModelController.h"
#include "engine/base/Clock.h"
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"

using namespace engine;

namespace {

constexpr const char* kFailedKey = "GAME_LEVEL_FAILED_TIMES";
constexpr const char* kOpenedInARowKey = "OPEN_NORMAL_BOX";
constexpr const char* kOpenedKey = "ISOPENBOX";
constexpr const char* kSkippedKey = "NOT_KEEP_CLICK";
constexpr const char* kSpecialKey = "ISSPECIALBOX";
constexpr const char* kFirstLeftKey = "IsFirstShowLuckLeft";
constexpr const char* kFirstRightKey = "IsFirstShowLuckRight";

// Any of these earns a special box.
constexpr int kFailsForSpecial = 2;
constexpr int kOpeningsForSpecial = 3;
constexpr int kSkipsForSpecial = 10;

constexpr int kCountdownSeconds = 10;

Settings* store() {
    return Settings::getInstance();
}

int currentLevel() {
    return GameModelController::getInstance()->getGameLevel();
}

bool countersRun() {
    return currentLevel() >= GamePowerLuckController::kFirstSpecialLevel;
}

// Below the first special level the write is dropped without notice, and the old value can still
// be read.
void setCounter(const char* key, int value) {
    if (countersRun())
        store()->setInt(key, value);
}

std::string luckKey(int level) {
    return format("GameLuckValue:%d", level);
}

// The key holds the level index plus 1, so index 7 uses "islevelPass8".
std::string fingerKey() {
    return format("islevelPass%d", currentLevel() + 1);
}

} // namespace

GamePowerLuckController* GamePowerLuckController::getInstance() {
    static auto* instance = new GamePowerLuckController;
    return instance;
}

int GamePowerLuckController::getGameLevelLuckValue(int level) {
    return store()->getInt(luckKey(level));
}

void GamePowerLuckController::addGameLevelLuckValue(int level) {
    store()->setInt(luckKey(level), getGameLevelLuckValue(level) + 1);
    store()->flush();
}

void GamePowerLuckController::subGameLevelLuckValue(int level) {
    // Takes away 2 but stops at 0: 5 becomes 3, and 1 is first raised to 2 and so becomes 0.
    store()->setInt(luckKey(level), std::max(getGameLevelLuckValue(level), 2) - 2);
    store()->flush();
}

int GamePowerLuckController::getGameLevelFailedTimes() const {
    return store()->getInt(kFailedKey);
}

void GamePowerLuckController::addGameLevelFailedTimes(int times) {
    setCounter(kFailedKey, getGameLevelFailedTimes() + times);
    // Flushed at once, unlike the other counters here.
    store()->flush();
}

int GamePowerLuckController::getOpenBoxTime() const {
    return store()->getInt(kOpenedInARowKey);
}

void GamePowerLuckController::addOpenBoxTime(int times) {
    setCounter(kOpenedInARowKey, times);
}

bool GamePowerLuckController::getIsPlayerOpenBox() const {
    return store()->getBool(kOpenedKey);
}

void GamePowerLuckController::setIsPlayerOpenBox(bool opened) {
    if (countersRun())
        store()->setBool(kOpenedKey, opened);
}

int GamePowerLuckController::getNotKeepClick() const {
    return store()->getInt(kSkippedKey);
}

void GamePowerLuckController::setNotKeepClick(int levels) {
    setCounter(kSkippedKey, levels);
}

bool GamePowerLuckController::getIsSpeicalBox() const {
    return store()->getBool(kSpecialKey);
}

void GamePowerLuckController::setIsSpeicalBox(bool special) {
    store()->setBool(kSpecialKey, special);
}

bool GamePowerLuckController::decideSpecialBox() {
    if (!countersRun())
        return false;
    // The box about to be shown counts as unopened, whether it turns out special or not.
    setIsPlayerOpenBox(false);

    // The stored flag itself counts as a reason, so an earned box stays special at each later
    // showing until a caller clears the flag.
    const bool earned =
        getIsSpeicalBox() || getGameLevelFailedTimes() >= kFailsForSpecial || getOpenBoxTime() >= kOpeningsForSpecial;
    if (!earned) {
        // Skips are looked at when nothing else has earned the box, and start anew only then. With
        // 2 failures and 10 skips the failures decide, and the 10 skips stay stored for a later
        // box.
        if (getNotKeepClick() < kSkipsForSpecial)
            return false;
        setNotKeepClick(0);
    }
    setCounter(kFailedKey, 0);
    addOpenBoxTime(0);
    setIsSpeicalBox(true);
    return true;
}

bool GamePowerLuckController::isSpecialBoxInPlay() const {
    // The flag stays stored when the player goes back to an early level, so the level has to be
    // checked as well.
    return countersRun() && getIsSpeicalBox();
}

bool GamePowerLuckController::isFirstShowLuckLeft() const {
    return store()->getBool(kFirstLeftKey, true);
}

void GamePowerLuckController::setFirstShowLuckLeft() {
    store()->setBool(kFirstLeftKey, false);
}

bool GamePowerLuckController::isFirstShowLuckRight() const {
    return store()->getBool(kFirstRightKey, true);
}

void GamePowerLuckController::setFirstShowLuckRight() {
    store()->setBool(kFirstRightKey, false);
}

std::string GamePowerLuckController::getGuidFingerState() const {
    // A level with nothing stored reads as "win", which keeps the hammer of the level dialog's box
    // hidden.
    return store()->getString(fingerKey(), "win");
}

void GamePowerLuckController::setGuidFingerState(const std::string& state) {
    store()->setString(fingerKey(), state);
}

int64_t GamePowerLuckController::countdownSeconds() const {
    // With an award time of 1000, the clock at 1004 leaves 6 seconds, and from 1010 on the result
    // is 0, not negative.
    return std::max<int64_t>(getAwardTime() + kCountdownSeconds - Clock::now(), 0);
}

std::string GamePowerLuckController::getCountdownString() const {
    const int64_t seconds = countdownSeconds();
    // 65 seconds give "01:05". Minutes wrap at 60, so whole hours are not shown.
    return format("%02d:%02d", static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
}

void GamePowerLuckController::addLuckBoxStepNum() {
    ++_stepCount;
    // Listeners get the address of the member itself, so one that resets the count must read it
    // first.
    EventDispatcher::getInstance()->dispatchCustomEvent(kStepEvent, &_stepCount);
}
