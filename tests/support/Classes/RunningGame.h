#pragma once

#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/java/JavaSide.h"

#include <gtest/gtest.h>

class GameApplication;
class MHomeLayer;
class MMainUsedScene;
class MNorGameScene;

namespace support {

/// The whole app on the built assets: headless, offline, on empty saves, with fixed time and chance. One a process.
///
///     class Combo : public support::RunningGame {};
///     TEST_F(Combo, IsCheered) {
///         MNorGameScene* scene = enterLevel(3);
///         ...
///
/// Nothing runs before the first step, so a test may first store values, replace Java's answers, change the device or
/// put files in the overlay. Each step takes those before it that have not been taken. Stage.h has frames and a finger.
class RunningGame : public testing::Test {
protected:
    RunningGame();

    /// The start-up; the loading screen comes on stage with the next frame.
    void launch();
    /// Until loading is over and the title screen stands over the map.
    MMainUsedScene* goToTitle();
    MHomeLayer* goToMap();
    /// Straight into the level, counted from 1, with the levels before it won and its tutorial seen. The scene is on
    /// stage and its opening has yet to play.
    MNorGameScene* enterLevel(int number, bool withTutorial = false);

    /// Has a scene file read from this source in place of the built one.
    void putScene(const std::string& name, const std::string& xml);

    /// The first node of that name on the running scene; scene files name their nodes after member or class.
    static engine::Node* find(const std::string& name);
    /// Ticks until such a node is shown; null when it does not come.
    static engine::Node* waitFor(const std::string& name, float seconds = 30);

    JavaSide java;
    /// What is written here wins over the built assets.
    AssetFolder overlay;
    GameApplication* app = nullptr;
};

} // namespace support
