/*
 * Records a random player's game, plays the record back and expects the same ending. Recording and
 * playback share the level, the seed and the grid but run at different frame rates, so the result
 * may not depend on the pace. The recorder is a singleton that has to be switched to Record before
 * the first game is entered and to Playback, with the record parsed, before the second. The ending
 * is compared as text made of the result, score, shots left, board angle and bubbles.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "engine/base/Strings.h"
#include "tests/support/desktop/AutoPlay.h"
#include "tests/support/desktop/MixedGrid.h"
#include "tests/support/engine/Stage.h"

using namespace desktop;
using namespace engine;
using namespace support;

namespace {

constexpr int kShares = 4;
// The recording takes entry seed % 3 and the playback the next one, so the two always differ: seed
// 0 records at 60 and replays at 24, seed 2 records at 11 and replays at 60.
constexpr std::array kFrameRates{60, 24, 11};

/// No record keeps those draws, so a board with such a bubble need not replay.
bool drawsAsTheLauncherDoes(int id) {
    return id == BubbleId::Star || id >= BubbleId::AddBubbles;
}

/// Games of a player who shoots anywhere but lets each turn end, played back at another pace and frame rate.
class ReplayedPlay : public AutoPlay, public testing::WithParamInterface<int> {
protected:
    void expectSameReplay(int number, int seed, const std::string& grid = {}) {
        SCOPED_TRACE(format("level %d, seed %d\n", number, seed) + grid);
        recorder.setScreenRecordState(ScreenRecordState::Record);
        tick = app.ticker(kFrameRates[seed % kFrameRates.size()]);
        ComputerPlayer player = enter(number, Style::Random, seed, grid);
        // Such a level is left without a comparison. The mixed boards have these kinds removed
        // before they are built.
        for (auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap()) {
            if (drawsAsTheLauncherDoes(bubble->getID()))
                return;
        }
        Random whim(seed);
        // Each round lets the turn end completely before anything is loaded or shot. The second
        // waitForTurn decides whether there is still a turn to load an item for.
        do {
            player.waitForTurn();
            tickUntil(tick, isTurnOver, "the turn does not end");
            if (player.waitForTurn())
                loadItemNowAndThen(whim);
        } while (player.shoot());
        player.waitForDialog();
        // Must be read before the level is entered again, since it describes the game that is
        // current.
        const std::string played = outcome();
        const std::string text = recorder.levelEnd(ScreenRecordController::kWon);

        recorder.setScreenRecordState(ScreenRecordState::Playback);
        ASSERT_TRUE(recorder.parseScreenRecordData(text)) << text;
        tick = app.ticker(kFrameRates[(seed + 1) % kFrameRates.size()]);
        ComputerPlayer viewer = enter(number, Style::Random, seed, grid);
        viewer.waitForTurn();
        // The viewer never shoots, so the steps come from the recorder. The limit of 600 game
        // seconds ends a replay that hangs, and the checks below then report it.
        for (int seconds = 0; seconds < 600 && recorder.hasCurrentStep(); ++seconds)
            tickFor(tick, 1);
        EXPECT_NO_THROW(viewer.waitForDialog()) << text;
        EXPECT_EQ(outcome(), played) << text;
    }

private:
    static bool isTurnOver() {
        return stage::scene()->getAgenda().isEmpty() && MBubbleMng::getInstance()->isMoveFinish();
    }

    static void loadItemNowAndThen(Random& whim) {
        using namespace BubbleId;
        constexpr std::array kItems{Fire, Rainbow, Bomb, Earthquake, Snake, Bomb2};
        // About one turn in five gets an item.
        if (whim.below(5) != 0)
            return;
        const int id = kItems[whim.below(kItems.size())];
        stage::launcher()->setShootBubble(MBubLoader::matchBubble(id));
        // Set for every item and not just for Bomb2, so that another item clears what an earlier
        // Bomb2 switched on.
        stage::launcher()->setIsThreeAimLine(id == Bomb2);
    }

    static std::string outcome() {
        const GameModel* game = screen::game();
        // The angle is rounded to two decimals, so smaller differences do not count.
        std::string text =
            format("%s, score %d, %d shots left, turned by %.2f:", game->getGameWinFlag() ? "won" : "lost",
                   game->getScore(), game->getStepNum(), MBubbleMng::getInstance()->getRotationLayerAngle());
        for (auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap())
            text += format(" %d=%d", index, bubble->getID());
        return text;
    }

    ScreenRecordController& recorder = *ScreenRecordController::getInstance();
};

} // namespace

TEST_P(ReplayedPlay, EndsEveryLevelAsItWasPlayed) {
    for (int game = GetParam(); game < longRun(kShares, 120); game += kShares)
        expectSameReplay(levelCount() - game % levelCount(), game);
}

TEST_P(ReplayedPlay, EndsBoardsOfAllKindsAsTheyWerePlayed) {
    enterLevel(tick, kGridLevel);
    std::vector<int> ids = allIds();
    std::erase_if(ids, drawsAsTheLauncherDoes);
    for (int game = GetParam(); game < longRun(kShares, 100); game += kShares) {
        Random chance(game);
        expectSameReplay(kGridLevel, game, mixedGrid(ids, std::array{0}, chance));
    }
}

INSTANTIATE_TEST_SUITE_P(, ReplayedPlay, testing::Range(0, kShares));
