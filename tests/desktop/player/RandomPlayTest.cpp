#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameModel.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"
#include "tests/support/desktop/AutoPlay.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

using namespace desktop;
using namespace engine;
using support::longRun;

namespace {

constexpr int kShares = 4;
constexpr int kAllShots = 10'000;
/// The first without a tutorial.
constexpr int kGridLevel = 4;

/// One id of every kind, and every colour of the coloured ones. Needs a running level.
std::vector<int> allIds() {
    std::vector<int> ids;
    for (int id = 0; id < BubbleId::AddBubbles + BubbleId::kColorCount; ++id) {
        // Three colours make for bursts; the hub and hidden cells are no kinds to scatter.
        const bool fits = MBubble::isSpecialBubble(id) ? !BubbleId::isAnyOf(id, BubbleId::RotateBuddy, BubbleId::Hidden)
                                                       : BubbleId::colorOf(id) < 3;
        if (fits && MBubLoader::matchBubble(id))
            ids.push_back(id);
    }
    return ids;
}

/// A third of the cells are special. Some boards turn, some have no buddies, and some load power bubbles.
std::string mixedGrid(std::vector<int> ids, Random& chance) {
    constexpr std::array kPowers{109, 110, 111, 112, 139, 150, 151, 152, 160, 163, 166, 169, 170};
    constexpr Vec2 kHub{5, 7};
    const bool turns = chance.below(5) == 0;
    if (chance.below(4) == 0)
        std::erase_if(ids, MBubble::holdsBuddy);

    std::string grid = "steps 40\nqueue";
    for (int shot = chance.below(20); shot > 0; --shot)
        grid += format(" %d", chance.below(4) == 0 ? kPowers[chance.below(kPowers.size())] : chance.below(3));
    for (int row = 1, rows = chance.between(11, 24); row <= rows; ++row) {
        grid += '\n';
        for (int column = 0; column < MMap::kColumns - 1 + row % 2; ++column) {
            const float fromHub = MMap::Grid2Location({column, row}).distance(MMap::Grid2Location(kHub));
            const int id = chance.below(3) == 0 ? ids[chance.below(ids.size())] : chance.below(3);
            const bool empty = turns ? fromHub > 4.1f * MMap::TileSize.width : chance.below(12) == 0;
            grid += turns && fromHub == 0 ? "Bhub " : empty ? ". " : format("%d ", id);
        }
    }
    return grid;
}

/// What is wrong with a board that has had time to come to rest.
std::string flawsOfBoard() {
    std::string flaws;
    const auto complain = [&](const MBubble* bubble, const char* flaw) {
        flaws += format("bubble %d of cell %d %s\n", bubble->getID(), bubble->getCellIndex(), flaw);
    };
    const MBubbleMng* board = MBubbleMng::getInstance();
    int buddies = 0;
    for (auto [index, bubble] : board->getBubbleMap()) {
        buddies += MBubble::holdsBuddy(bubble->getID());
        if (index < MMap::kColumns)
            continue;
        if (bubble->getID() == BubbleId::Hidden) {
            if (const MBubble* head = board->getOwnerOfCell(index); !head || !MBubble::isBigNumberBubble(head->getID()))
                complain(bubble, "has outlived the large bubble that covered it");
            continue;
        }
        const std::array<const Node*, 3> looks{bubble->getBubbleSprite(), bubble->getItemNode(),
                                               bubble->getItemSpine()};
        const auto isSeen = [](const Node* look) { return look && look->isVisible() && look->getOpacity() > 0; };
        if (bubble->isScreenIn() && std::ranges::none_of(looks, isSeen))
            complain(bubble, "is invisible");
        if (!bubble->isValid() || bubble->isExplode())
            complain(bubble, "takes no part any more");
    }
    for (const Node* child : stage::gameLayer()->getRotationLayer()->getChildren()) {
        if (const auto* bubble = dynamic_cast<const MBubble*>(child);
            bubble && !bubble->isOnGrid() && bubble->isVisible())
            complain(bubble, "has left the board but not the screen");
    }
    if (buddies != board->getNumOfBuddyBubbles())
        flaws += format("%d buddies are counted as %d\n", buddies, board->getNumOfBuddyBubbles());
    return flaws;
}

class RandomPlay : public support::AutoPlay {
protected:
    /// Until the level ends or the shots are used up; answers how many were taken.
    int playAndInspect(ComputerPlayer player, int mostShots) try {
        constexpr int kShotsBetweenRests = 7;
        constexpr double kLongestTurnSeconds = 10;
        int shots = 0;
        while (shots < mostShots && player.shoot()) {
            if (++shots % kShotsBetweenRests != 0)
                continue;
            tickFor(tick, kLongestTurnSeconds);
            if (const std::string flaws = player.waitForTurn() ? flawsOfBoard() : ""; !flaws.empty())
                throw std::runtime_error(format("after %d shots:\n", shots) + flaws);
        }
        if (shots < mostShots)
            player.waitForDialog();
        return shots;
    } catch (const std::runtime_error& failure) {
        ADD_FAILURE() << failure.what();
        return 1;
    }

    /// The frame, the score, the shots left and the board at every shot.
    std::vector<std::string> courseOf(uint64_t seed, const std::string& grid) {
        int frame = 0;
        enter(kGridLevel, Style::Random, seed, grid);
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
    support::LogCapture _log;
};

} // namespace

TEST_P(RandomPlayShare, LeavesTheLevelsInOrder) {
    const int shotsPerGame = longRun(7, kAllShots);
    for (int game = GetParam(), left = longRun(14, kAllShots / kShares); left > 0; game += kShares) {
        const int number = levelCount() - game % levelCount();
        SCOPED_TRACE(format("level %d, seed %d", number, game));
        left -= playAndInspect(enter(number, Style::Random, game), std::min(left, shotsPerGame));
    }
}

TEST_P(RandomPlayShare, LeavesBoardsOfAllKindsInOrder) {
    enterLevel(tick, kGridLevel);
    const std::vector<int> ids = allIds();
    for (int game = GetParam(), left = longRun(21, kAllShots / kShares); left > 0; game += kShares) {
        Random chance(game);
        const std::string grid = mixedGrid(ids, chance);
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
        const std::string grid = mixedGrid(ids, chance);
        const std::vector<std::string> first = courseOf(seed, grid);
        EXPECT_NE(courseOf(seed + 1000, grid), first);
        EXPECT_EQ(courseOf(seed, grid), first) << "seed " << seed;
    }
}
