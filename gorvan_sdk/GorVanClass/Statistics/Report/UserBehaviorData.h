#pragma once

#include "engine/base/Geometry.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <map>
#include <string>

/// Collects how the current level and the current shot are played. Its reports are switched off.
class UserBehaviorData : public gorvan::Singleton<UserBehaviorData> {
public:
    void sendUserInfo() {}
    void sendGameOutInfo(bool /*arm*/) {}
    void sendPlayLevelInfo() {}
    void setCurLevelStar(int /*stars*/) {}
    void setCurGameState(int /*state*/) {}
    void setCurPlayLevelTimeSec(int /*seconds*/) {}

    void addCurShootStepNum() { ++_shots; }
    void resetCurShootStepNum() { _shots = 0; }
    int getCurShootStepNum() const { return _shots; }

    /// What the game notes between the start and the end of a shot.
    struct Shot {
        std::string moveTimes; ///< Milliseconds, each followed by a separator.
        int swapClicks = 0;
        int wallCollisions = 0;
        int exploded = 0;
        int dropped = 0;
        int consecutiveHits = 0;
        int score = 0;
    };
    Shot& currentShot() { return _shot; }

    /// The box round the places that were touched.
    void resetCurAreaVer2() { _area = {}; }
    engine::Vec2 getCurAreaMinVec2() const { return _area.min; }
    engine::Vec2 getCurAreaMaxVec2() const { return _area.max; }

    void addLevelInfoForShootStep(int level, int playNumber, const std::string& text) {
        _shotRecords[{level, playNumber}] += text;
    }
    const std::string& getLevelInfo(int level, int playNumber) { return _shotRecords[{level, playNumber}]; }

private:
    struct Area {
        engine::Vec2 min{10000, 10000};
        engine::Vec2 max;
    };

    int _shots = 0;
    Shot _shot;
    Area _area;
    std::map<std::pair<int, int>, std::string> _shotRecords;
};
