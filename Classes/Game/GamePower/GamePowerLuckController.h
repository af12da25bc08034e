#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <string>

/// What the lucky boxes remember: the stored counters that make a box the special one, first showings, a luck value
/// for each level, and an award countdown and a step count in memory.
class GamePowerLuckController : public engine::Ref {
public:
    /// Below this level index there is no special box, and its counters are not written.
    static constexpr int kFirstSpecialLevel = 39;
    /// Sent at every counted step, with a pointer to the count.
    static constexpr const char* kStepEvent = "GamePowerPropBox_onEventCustom";

    static GamePowerLuckController* getInstance();

    int getGameLevelLuckValue(int level);

    int getGameLevelFailedTimes() const;
    void addGameLevelFailedTimes(int times);
    int getOpenBoxTime() const;
    /// Stores `times` itself, not a sum.
    void addOpenBoxTime(int times);
    bool getIsPlayerOpenBox() const;
    void setIsPlayerOpenBox(bool opened);
    /// Levels left in a row without opening the box.
    int getNotKeepClick() const;
    void setNotKeepClick(int levels);
    bool getIsSpeicalBox() const;
    void setIsSpeicalBox(bool special);

    /// Decides from the counters whether the box about to be shown is the special one, and starts them anew if so.
    bool decideSpecialBox();
    /// Whether the boxes inside the current level are the special ones.
    bool isSpecialBoxInPlay() const;

    bool isFirstShowLuckLeft() const;
    void setFirstShowLuckLeft();
    bool isFirstShowLuckRight() const;
    void setFirstShowLuckRight();

    /// Wall-clock seconds; -1 counts as 0.
    int64_t getAwardTime() const { return _awardTime == -1 ? 0 : _awardTime; }
    void setAwardTime(int64_t seconds) { _awardTime = seconds; }
    bool isCountdownFinished() const { return countdownSeconds() == 0; }
    std::string getCountdownString() const;

    void setLuckBoxStepNum(int count) { _stepCount = count; }
    std::string getGuidFingerState() const;

    // For callers outside this repository.
    void addGameLevelLuckValue(int level);
    void subGameLevelLuckValue(int level);
    bool isFirstShowLuckIn() const { return _firstShowLuckIn; }
    void setIsFirstShowLuckIn(bool first) { _firstShowLuckIn = first; }
    void setGuidFingerState(const std::string& state);
    int getLuckBoxStepNum() const { return _stepCount; }
    void addLuckBoxStepNum();

private:
    GamePowerLuckController() = default;

    int64_t countdownSeconds() const;

    bool _firstShowLuckIn = false;
    int _stepCount = 0;
    int64_t _awardTime = 0;
};
