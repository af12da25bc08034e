#pragma once

#include "tests/support/Classes/LevelFiles.h"
#include "tests/support/Classes/RunningGame.h"

#include <gmock/gmock.h>

class MapItemLayer;

namespace support {

/// The running game for tests of the screens around the level. It has 500 levels.
class MenuGame : public RunningGame {
protected:
    static constexpr int kLevels = 500;

    /// To the map, with the levels before this one, counted from 0, won.
    MHomeLayer* goToMapAt(int lastLevel);
    /// Has the map made of four plain cells of 10, 12, 10 and 8 levels, each 1000 high and reaching 100 into the next.
    void putPlainMap();
    /// Has a scene file hold nothing but its root.
    void putBareScene(const std::string& file, const std::string& rootClass = {});
    /// Back on the map from a level, counted from 0, which was won with that many stars; with none it was lost.
    void returnFromLevel(int level, int stars);

    static MapItemLayer* map();
    /// Calls a screen's handler as a button of its scene file would.
    static void press(engine::Node* screen, const std::string& handler);
    /// Empty when none runs.
    static std::string timelineOf(engine::Node* root);
    static std::string textOf(const engine::Node* screen, const std::string& label);
    static std::string titleOf(const std::string& button);
    /// The analytics events so far.
    std::vector<std::string> events() const;

    LevelFiles levels;
};

} // namespace support
