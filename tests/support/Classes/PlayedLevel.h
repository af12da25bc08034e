#pragma once

#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "tests/support/Classes/LevelFiles.h"
#include "tests/support/Classes/RunningGame.h"

#include <map>

class MBubble;

namespace support {

/// The whole app in a level of the test's own, written as in assets/levels:
///
///     play("steps 5\n queue 1 2\n 0 0 1 1 10");
///     shootInto({2, 2});
///     EXPECT_EQ(idAt({2, 1}), BubbleId::None);
class PlayedLevel : public RunningGame {
protected:
    struct Entry {
        /// Counted from 1. The first level dims bubbles as a hint; lucky boxes come with 20 and 35.
        int number = 2;
        /// The items taken into the level, with their counts.
        std::map<int, int> items = {};
    };

    /// Enters the level, leaving one that runs, and waits until the player may shoot.
    MNorGameScene* play(const std::string& source, const Entry& entry);
    MNorGameScene* play(const std::string& source) { return play(source, {}); }

    static MShooterLayer* launcher();
    static GameModel* game();

    /// `BubbleId::None` for an empty cell.
    static int idAt(engine::Vec2 cell);
    /// The ids below the ceiling by cell index.
    static std::map<int, int> boardIds();
    /// The ids of the hand and of the bubbles that wait.
    static std::vector<int> queueIds();

    /// A target whose shot lands in the cell, the steepest there is. Fails the test when there is none.
    static engine::Vec2 targetFor(engine::Vec2 cell);
    /// Taps the point of the design, which sends the shot off.
    static void release(engine::Vec2 target);
    /// Until the shot has landed and its turn is judged; the effects have yet to play.
    static void land();
    /// Until the board has come to rest, and the launcher is loaded or the level over.
    static void settle(float effectSeconds = 2);
    /// `release`, `land` and `settle`.
    static void shootAt(engine::Vec2 target);
    static void shootInto(engine::Vec2 cell) { shootAt(targetFor(cell)); }

private:
    LevelFiles _levels;
};

} // namespace support
