#pragma once

#include "desktop/player/ComputerPlayer.h"
#include "tests/support/desktop/ScriptedApp.h"

#include <gtest/gtest.h>

namespace support {

/// The whole app for the computer player's long runs, in long frames.
class AutoPlay : public testing::Test {
protected:
    using Style = desktop::ComputerPlayer::Style;

    /// Enters the level, or the grid in its place. The seed fixes the game's chance and the player's.
    desktop::ComputerPlayer enter(int number, Style style, uint64_t seed, const std::string& grid = {});

    static int levelCount();

    ScriptedApp app;
    desktop::Tick tick = app.ticker(12);
};

} // namespace support
