#pragma once

#include "engine/base/Geometry.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <map>
#include <string>

/// Collects how a new player finds their way through the start and the first ten levels, and reports it while
/// `GorvanSdk::isUserBehaviorData` is on. Nothing of it is stored.
class UserBehaviorData : public gorvan::Singleton<UserBehaviorData> {
public:
    void sendUserInfo();
    /// Silent until a call with `arm` has found the player within the first levels.
    void sendGameOutInfo(bool arm);
    void sendPlayLevelInfo();

    /// Only one level type is reported, which is the one set at first.
    void setGameLevelType(int levelType) { _levelType = levelType; }
    int getGameLevelType() const { return _levelType; }

    // The level.
    void setCurGameState(int state) { _level.state = state; }
    void setCurPlayLevelTimeSec(int seconds) { _level.seconds = seconds; }
    void setCurLevelStar(int stars) { _level.stars = stars; }
    void addCurShootStepNum() { ++_level.shots; }
    void resetCurShootStepNum() { _level.shots = 0; }
    int getCurShootStepNum() const { return _level.shots; }

    // The shot.
    void resetCurMoveTimeMsecString() { _shot.moveTimes.clear(); }
    const std::string& getCurMoveTimeMsecString() const { return _shot.moveTimes; }
    void resetCurClickSwapNum() { _shot.swapClicks = 0; }
    int getCurClickSwapNum() const { return _shot.swapClicks; }
    void resetCurShootCollisionNum() { _shot.wallCollisions = 0; }
    int getCurShootCollisionNum() const { return _shot.wallCollisions; }
    void resetCurShootExplodeNum() { _shot.exploded = 0; }
    int getCurShootExplodeNum() const { return _shot.exploded; }
    void resetCurShootDropNum() { _shot.dropped = 0; }
    int getCurShootDropNum() const { return _shot.dropped; }
    void resetCurContinueShootNum() { _shot.consecutiveHits = 0; }
    int getCurContinueShootNum() const { return _shot.consecutiveHits; }
    void resetCurShootScoreNum() { _shot.score = 0; }

    // The box round the places that were touched.
    void resetCurAreaVer2() { _area = {.min = {10000, 10000}}; }
    engine::Vec2 getCurAreaMinVec2() const { return _area.min; }
    engine::Vec2 getCurAreaMaxVec2() const { return _area.max; }

    void addLevelInfoForShootStep(int level, int playNumber, const std::string& text) {
        _shotRecords[{level, playNumber}] += text;
    }
    /// The texts of that play's shots, closed by "@".
    std::string getLevelInfoForShootStep(int level, int playNumber) { return _shotRecords[{level, playNumber}] + '@'; }

    // For callers outside this repository.

    // The start. Only the first press of its button counts, and the clicks before that.
    void setStartButtonTimeMsec(int milliseconds);
    int getSrartButtonTimeMsec() const { return _start.buttonMilliseconds; }
    void addClickNumBeforeStartButton();
    int getClickNumBeforeStartButton() const { return _start.clicksBefore; }
    /// Also notes the time on the stopwatch "ClickSkipAnimTime".
    void setSkipStartAnimPosition(int position);
    int getSkipStartAnimPosition() const { return _start.skipPosition; }
    void setSkipStartAnimTimeMsec(int milliseconds) { _start.skipMilliseconds = milliseconds; }
    int getSkipStartAnimTimeMsec() const { return _start.skipMilliseconds; }

    // More of the level.
    void resetCurGameState() { _level.state = 0; }
    int getCurGameState() const { return _level.state; }
    int getCurPlayLevelTimeSec() const { return _level.seconds; }
    int getCurLevelStar() const { return _level.stars; }
    void setCurShootBubbleNum(int bubbles) { _level.bubblesShot = bubbles; }
    int getCurShootBubbleNum() const { return _level.bubblesShot; }
    void setCurRemainShootBubbleNum(int bubbles) { _level.bubblesLeft = bubbles; }
    int getCurRemainShootBubbleNum() const { return _level.bubblesLeft; }

    // What the game notes between the start and the end of a shot. Each move time is followed by a comma.
    void addCurMoveTimeMsecString(int milliseconds) { _shot.moveTimes += std::to_string(milliseconds) + ','; }
    void addCurClickSwapNum() { ++_shot.swapClicks; }
    void setCurShootCollisionNum(int collisions) { _shot.wallCollisions = collisions; }
    void setCurShootExplodeNum(int bubbles) { _shot.exploded = bubbles; }
    void setCurShootDropNum(int bubbles) { _shot.dropped = bubbles; }
    void setCurContinueShootNum(int hits) { _shot.consecutiveHits = hits; }
    void setCurShootScoreNum(int score) { _shot.score = score; }
    int getCurShootScoreNum() const { return _shot.score; }
    /// Widens the box.
    void setCurAreaVec2(engine::Vec2 touched);

private:
    static constexpr int kReportedLevelType = 6;
    static constexpr int kNotPressed = -1;

    struct Start {
        int buttonMilliseconds = kNotPressed;
        int clicksBefore = 0;
        int skipPosition = 0;
        int skipMilliseconds = 0;
    };

    struct Level {
        int state = 0;
        int seconds = 0;
        int stars = 0;
        int bubblesShot = 0;
        int bubblesLeft = 0;
        int shots = 0;
    };

    struct Shot {
        std::string moveTimes;
        int swapClicks = 0;
        int wallCollisions = 0;
        int exploded = 0;
        int dropped = 0;
        int consecutiveHits = 0;
        int score = 0;
    };

    struct Area {
        engine::Vec2 min;
        engine::Vec2 max;
    };

    bool isOn() const;

    int _levelType = kReportedLevelType;
    bool _reportsGameOut = false;
    Start _start;
    Level _level;
    Shot _shot;
    Area _area;
    std::map<std::pair<int, int>, std::string> _shotRecords;
};
