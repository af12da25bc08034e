/*
 * Decides after each lost game whether the run flag goes up, depending on the mode and the stored
 * die flag. The count of lost games is not stored and begins at 0 with each start of the program.
 */
#include "Classes/Game/Guide/MGuideController.h"

#include "engine/files/Settings.h"

namespace {

constexpr const char* kDieKey = "Guide_IsDie";
constexpr int kGameOversToRun = 7;
constexpr int kFirstLateLevel = 39;

} // namespace

MGuideController::MGuideController() : _die(engine::Settings::getInstance()->getBool(kDieKey)) {}

MGuideController* MGuideController::getInstance() {
    static auto* controller = new MGuideController;
    return controller;
}

void MGuideController::setDie(bool die) {
    _die = die;
    engine::Settings::getInstance()->setBool(kDieKey, die);
    engine::Settings::getInstance()->flush();
}

void MGuideController::gameOverCount() {
    if (_type == kOff || !_die)
        return;
    // Late-level mode skips the count and runs at once.
    if (_type != kInLateLevels && ++_gameOvers < kGameOversToRun)
        return;
    // The reset makes this mode run at losses 7, 14 and so on; kFromSeventh keeps its count and so
    // runs at each loss from the seventh.
    if (_type == kEverySeventh) {
        _gameOvers = 0;
        _run = true;
    } else if (_type == kFromSeventh || _type == kInLateLevels) {
        setDie(true);
        _run = true;
    }
}

void MGuideController::gameOverCount(int level) {
    if (_type != kInLateLevels || level >= kFirstLateLevel)
        gameOverCount();
}
