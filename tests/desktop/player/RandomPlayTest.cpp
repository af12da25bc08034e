/*
 * Sends a computer player through the game's levels and through boards mixed from many bubble
 * kinds, and checks that nothing goes wrong on the way. The share tests let the player shoot
 * without pause, rest every few shots and then search the settled board for flaws, while a log
 * capture makes any logged line a failure. A further test plays one seed twice and compares the
 * two courses entry by entry. The board is read from the MBubbleMng singleton, so a game must have
 * been entered before it is inspected.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"
#include "tests/support/desktop/AutoPlay.h"
#include "tests/support/desktop/MixedGrid.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

using namespace desktop;
using namespace engine;
using namespace support;

namespace {

// A share takes the games share, share + 4, share + 8 and so on, so the four shares never play the
// same game and together leave no gap.
constexpr int kShares = 4;
constexpr int kAllShots = 10'000;
constexpr std::array kPowers{109, 110, 111, 112, 139, 150, 151, 152, 160, 163, 166, 169, 170};

/// What is wrong with a board that has had time to come to rest.
std::string flawsOfBoard() {
    // All flaws are gathered before returning, so one failure describes the whole board. An empty
    // string means that none was found.
    std::string flaws;
    const auto complain = [&](const MBubble* bubble, const char* flaw) {
        flaws += format("bubble %d of cell %d %s\n", bubble->getID(), bubble->getCellIndex(), flaw);
    };
    const MBubbleMng* board = MBubbleMng::getInstance();
    int buddies = 0;
    for (auto [index, bubble] : board->getBubbleMap()) {
        // Counted before the first row is skipped, because that row is excused from the checks
        // below but not from the total compared at the end.
        buddies += MBubble::holdsBuddy(bubble->getID());
        if (index < MMap::kColumns)
            continue;
        if (bubble->getID() == BubbleId::Hidden) {
            // A hidden bubble is legitimate only while a big number bubble owns its cell, so the
            // checks for visible bubbles do not apply to it.
            if (const MBubble* head = board->getOwnerOfCell(index); !head || !MBubble::isBigNumberBubble(head->getID()))
                complain(bubble, "has outlived the large bubble that covered it");
            continue;
        }
        // A bubble may be drawn by its sprite, its item node or its item spine. One of them
        // showing is enough, and a null one counts as not showing.
        const std::array<const Node*, 3> looks{bubble->getBubbleSprite(), bubble->getItemNode(),
                                               bubble->getItemSpine()};
        const auto isSeen = [](const Node* look) { return look && look->isVisible() && look->getOpacity() > 0; };
        if (bubble->isScreenIn() && std::ranges::none_of(looks, isSeen))
            complain(bubble, "is invisible");
        if (!bubble->isValid() || bubble->isExplode())
            complain(bubble, "takes no part any more");
    }
    // The bubble map cannot reveal bubbles that were taken out of it, so the layer's children are
    // searched for visible ones that are no longer on the grid.
    for (const Node* child : stage::gameLayer()->getRotationLayer()->getChildren()) {
        if (const auto* bubble = dynamic_cast<const MBubble*>(child);
            bubble && !bubble->isOnGrid() && bubble->isVisible())
            complain(bubble, "has left the board but not the screen");
    }
    if (buddies != board->getNumOfBuddyBubbles())
        flaws += format("%d buddies are counted as %d\n", buddies, board->getNumOfBuddyBubbles());
    return flaws;
}

class RandomPlay : public AutoPlay {
protected:
    /// Until the level ends or the shots are used up; answers how many were taken.
    int playAndInspect(ComputerPlayer player, int mostShots) try {
        constexpr int kShotsBetweenRests = 7;
        constexpr double kLongestTurnSeconds = 10;
        int shots = 0;
        while (shots < mostShots && player.shoot()) {
            // Shots 1 to 6 follow each other without a rest, and the board is first inspected
            // after shot 7, then after 14.
            if (++shots % kShotsBetweenRests != 0)
                continue;
            tickFor(tick, kLongestTurnSeconds);
            // When waitForTurn answers false there is no resting board to judge, so the inspection
            // is skipped.
            if (const std::string flaws = player.waitForTurn() ? flawsOfBoard() : ""; !flaws.empty())
                throw std::runtime_error(format("after %d shots:\n", shots) + flaws);
        }
        // Fewer shots than allowed means that shoot() refused, so the level must be over and its
        // dialog has to appear.
        if (shots < mostShots)
            player.waitForDialog();
        return shots;
    } catch (const std::runtime_error& failure) {
        ADD_FAILURE() << failure.what();
        // The callers subtract this from the shots they still want, so a failed game must count
        // for something or their loops might not end. The true count is out of scope in this
        // handler.
        return 1;
    }

    /// The frame, the score, the shots left and the board at every shot.
    std::vector<std::string> courseOf(uint64_t seed, const std::string& grid) {
        int frame = 0;
        enter(kGridLevel, Style::Random, seed, grid);
        // Each frame the player lets pass is counted here, which is how a difference in timing
        // alone makes two courses unequal.
        ComputerPlayer player([&] { tick(), ++frame; }, Style::Random, seed);
        std::vector<std::string> course;
        while (std::ssize(course) < longRun(12, 40) && player.shoot()) {
            course.push_back(format("%d %d %d:", frame, screen::game()->getScore(), screen::game()->getStepNum()));
            for (auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap())
                course.back() += format(" %d=%d", index, bubble->getID());
        }
        return course;
    }
};

class RandomPlayShare : public RandomPlay, public testing::WithParamInterface<int> {
protected:
    /// A picture, effect or sound that a kind asks for in vain shows only in the log.
    void TearDown() override { EXPECT_THAT(_log.lines(), testing::IsEmpty()); }

private:
    // As a member it captures from before the test body until TearDown has read it.
    LogCapture _log;
};

} // namespace

TEST_P(RandomPlayShare, LeavesTheLevelsInOrder) {
    const int shotsPerGame = longRun(7, kAllShots);
    for (int game = GetParam(), left = longRun(14, kAllShots / kShares); left > 0; game += kShares) {
        // Counts down from the last level and wraps round: with 100 levels, game 0 plays level
        // 100, game 99 level 1 and game 100 level 100 again.
        const int number = levelCount() - game % levelCount();
        SCOPED_TRACE(format("level %d, seed %d", number, game));
        left -= playAndInspect(enter(number, Style::Random, game), std::min(left, shotsPerGame));
    }
}

TEST_P(RandomPlayShare, LeavesBoardsOfAllKindsInOrder) {
    enterLevel(tick, kGridLevel);
    const std::vector<int> ids = allIds();
    for (int game = GetParam(), left = longRun(21, kAllShots / kShares); left > 0; game += kShares) {
        // The grid depends on the game number alone, so the seed in the trace is enough to build
        // it again.
        Random chance(game);
        const std::string grid = mixedGrid(ids, kPowers, chance);
        SCOPED_TRACE(format("seed %d\n", game) + grid);
        left -= playAndInspect(enter(kGridLevel, Style::Random, game, grid), left);
    }
}

INSTANTIATE_TEST_SUITE_P(, RandomPlayShare, testing::Range(0, kShares));

TEST_F(RandomPlay, TheSameSeedGivesTheSameBoardsScoresAndTimes) {
    enterLevel(tick, kGridLevel);
    const std::vector<int> ids = allIds();
    for (int seed = 1; seed <= longRun(1, 50); ++seed) {
        Random chance(seed);
        const std::string grid = mixedGrid(ids, kPowers, chance);
        const std::vector<std::string> first = courseOf(seed, grid);
        // A different seed must change the course, or the equality below would prove little.
        // Playing it in between also shows that the repeat does not depend on what the previous
        // game left behind.
        EXPECT_NE(courseOf(seed + 1000, grid), first);
        EXPECT_EQ(courseOf(seed, grid), first) << "seed " << seed;
    }
}
