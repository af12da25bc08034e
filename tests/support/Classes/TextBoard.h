#pragma once

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "tests/support/Classes/LevelFiles.h"
#include "tests/support/Classes/RunningGame.h"

namespace support {

/// The board of the running game, filled from text and shot at without the launcher.
///
/// A grid lists the rows from the top, separated by "/"; even rows sit half a bubble further right. A cell is an id or
/// ".", and "*3" is where a shot of id 3 will land:
///
///     load("1 1 2 / *1");
///     shoot();
///     expectBoard("x0.18 x0.265 2 / x0");
///
/// An outcome also has "x0.18" for a bubble that began to go 0.18 s after the landing, "v0.4" for one that began to
/// fall then, both also without a time, and "?" for any bubble. Times hold to the frame.
class TextBoard : public RunningGame {
protected:
    /// Whether the session may end the level, and scroll its board, after a turn. A small board is soon won.
    enum class Judged { No, Yes };
    static constexpr int Steps = 20;
    static constexpr int LevelIndex = 2;

    void load(const std::string& grid, Judged judged = Judged::No);
    /// Starts the level anew from a level file's text.
    void loadText(const std::string& levelText, Judged judged);

    /// Lands a shot and resolves its turn; the effects have yet to play.
    void land(int id, engine::Vec2 cell);
    /// Lands the shot marked in the grid.
    void land() { land(_shotId, _shotCell); }
    /// Until everything that the last shot set going has ended.
    void settle();
    void shoot(int id, engine::Vec2 cell);
    void shoot() { shoot(_shotId, _shotCell); }

    /// What became of the board since the last landing, in the words of `expected` wherever they hold.
    std::string outcome(const std::string& expected) const;
    void expectBoard(const std::string& expected) const { EXPECT_EQ(outcome(expected), expected); }

    static MBubbleMng& board() { return *MBubbleMng::getInstance(); }
    static GameModelController& game() { return *GameModelController::getInstance(); }
    static GameCenterController& session() { return *GameCenterController::getInstance(); }
    static MBubble* at(int column, int row) { return board().getBubbleWithGrid({column, row}); }

private:
    struct Fate {
        engine::RefPtr<MBubble> bubble;
        /// 'x' or 'v' once it has begun to go.
        char way = 0;
        float seconds = 0;
    };

    void observe(float seconds);
    std::string describe(int index, const std::string& expected) const;

    LevelFiles _levels;
    int _shotId = 0;
    engine::Vec2 _shotCell;
    std::map<int, Fate> _fates;
};

} // namespace support
