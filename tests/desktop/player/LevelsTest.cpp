/*
 * Plays the game's levels with a computer player to see that they are sound and fairly hard. One
 * test enters every level and compares its data, its board and its kind on the map. The others let
 * a careful and a careless player try each level several times and hold the number of wins and
 * stars against limits. A short run tries the first of each ten levels, a long run all of them,
 * with more games. Seeds come from level and game numbers, so that each game has its own.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"
#include "tests/support/desktop/AutoPlay.h"
#include "tests/support/engine/Stage.h"

#include <typeindex>

using support::longRun;

namespace {

// Up to this level every game may end with three stars.
constexpr int kLessons = 7;
// Up to this level the careful player has to win more than half of the games.
constexpr int kGentleLevels = 20;
// Up to this level even the careless player has to win three quarters of the games.
constexpr int kLevelsForEveryone = 10;
constexpr int kLevelsPerTest = 10;

class Levels : public support::AutoPlay {};

class LevelsFrom : public Levels, public testing::WithParamInterface<int> {
protected:
    /// 0 for a loss.
    int starsOfGame(int number, int game) {
        // Level 12, game 3 gets the seed 1203. Seeds stay distinct as long as a level has fewer
        // than 100 games.
        desktop::ComputerPlayer player = enter(number, Style::Careful, number * 100 + game);
        if (!player.playToEnd())
            return 0;
        spareShots += screen::game()->getStepNum();
        player.waitForDialog();
        EXPECT_GE(screen::game()->getStars(), 1) << "a win deserves a star";
        return screen::game()->getStars();
    }

    /// How many levels a test goes through from its first on.
    static int levelsToPlay() { return std::min(longRun(1, kLevelsPerTest), LEVEL_COUNT + 1 - GetParam()); }

    /// What the wins have left over, in all.
    int spareShots = 0;
};

} // namespace

TEST_F(Levels, HangTogetherMatchTheirLookOnTheMapAndShowEveryKind) {
    // The order is compared with the numbers that getMapLevelType returns, so it must not be
    // changed on its own.
    enum MapKind { Buddies, TopRow, Wheel };
    MMapData* data = MMapData::getInstance();
    MBubbleMng* board = MBubbleMng::getInstance();
    std::set<std::type_index> shown;
    const auto note = [&](int id) {
        const MBubble* bubble = MBubLoader::matchBubble(id);
        ASSERT_TRUE(bubble) << "no bubble has the id " << id;
        shown.insert(typeid(*bubble));
    };

    for (int number = 1; number <= levelCount(); ++number) {
        SCOPED_TRACE(number);
        enter(number, Style::Careful, 1);
        // Rotation is asked first: a rotating level counts as a wheel even if it also has buddies.
        const MapKind kind = data->getIsRotateLevel() ? Wheel : data->getIsHaveBuddyLevel() ? Buddies : TopRow;
        EXPECT_EQ(data->getMapLevelType(number - 1), kind);
        const int before = board->getSumOfBubbles();
        // Drops whatever is not attached; a sound level loses nothing, so the sum stays the same.
        board->dropBubbles(0);
        EXPECT_EQ(board->getSumOfBubbles(), before) << "bubbles hang from nothing";

        for (const BubbleRecord& cell : data->getBubbles(number - 1))
            note(cell.id);
        // Each call takes the next bubble from the queue, and None marks its end.
        for (int id = data->getNextShootBubbleId(); id != BubbleId::None; id = data->getNextShootBubbleId())
            EXPECT_TRUE(MBubble::isNormalBubble(id)) << "the queue loads plain bubbles, whatever they look like";
    }
    // These two work only as shots, so items bring them.
    note(BubbleId::Rainbow);
    note(BubbleId::Earthquake);

    for (const BubbleId::Kind& kind : BubbleId::kKinds) {
        // Several kinds may share a class, so showing one of them is enough. Hidden and kinds
        // without a bubble object are passed over.
        const MBubble* bubble = kind.firstId == BubbleId::Hidden ? nullptr : MBubLoader::matchBubble(kind.firstId);
        EXPECT_TRUE(!bubble || shown.contains(typeid(*bubble))) << "no level has " << kind.name;
    }
}

TEST_P(LevelsFrom, AreWonWithinTheirStepsAndThreeStarsAreEarned) {
    constexpr int kMostGames = 60;
    // The first level of each ten is an easy one.
    for (int number = GetParam(); number < GetParam() + levelsToPlay(); ++number) {
        SCOPED_TRACE(number);
        // Indexed by stars, with losses at 0. The checked at() throws if a game ever reports more
        // than three.
        std::array<int, 4> gamesByStars{};
        // In a short run any win is proof; in a long run it takes a win with three stars.
        const auto hasProof = [&] { return longRun(gamesByStars[1] + gamesByStars[2], 0) + gamesByStars[3] > 0; };
        int games = 0;
        spareShots = 0;
        // Plays one game at least, or 15 in a long run, and goes on only while proof is missing,
        // up to 60 games.
        while (games < longRun(1, 15) || (games < kMostGames && !hasProof()))
            ++gamesByStars.at(starsOfGame(number, games++));

        const int wins = games - gamesByStars[0];
        std::printf("Level %d: %d of %d won, %d with three stars, %d shots to spare\n", number, wins, games,
                    gamesByStars[3], spareShots / std::max(wins, 1));
        EXPECT_TRUE(hasProof());
        // Of 15 games a gentle level needs at least 8 wins, since 15 / 2 is rounded down to 7. A
        // later level needs one.
        EXPECT_GT(wins, number <= kGentleLevels ? games / 2 : 0);
        // A single game proves nothing here and is excused, as are the lessons.
        EXPECT_TRUE(games == 1 || number <= kLessons || gamesByStars[3] < games) << "three stars come by themselves";
    }
}

TEST_P(LevelsFrom, AreNoWallToACarelessPlayerAndNoWalkOver) {
    const int games = longRun(8, 20);
    const int levels = levelsToPlay();
    int winsOfAll = 0;
    for (int number = GetParam(); number < GetParam() + levels; ++number) {
        int wins = 0;
        for (int game = 0; game < games; ++game)
            wins += enter(number, Style::Careless, number * 100 + game).playToEnd();
        std::printf("Level %d: %d of %d won carelessly\n", number, wins, games);
        // With 8 games the limits are 6 wins for the first levels and 1 for later ones; with 20
        // games they are 15 and 4.
        EXPECT_GE(wins, number <= kLevelsForEveryone ? games * 3 / 4 : games / 5) << "level " << number;
        winsOfAll += wins;
    }
    // The upper limit is for the group as a whole: of 10 levels with 20 games each, at most 180 of
    // 200 may be won. One level alone is too small a sample, and the first ten may be easy.
    EXPECT_TRUE(levels == 1 || GetParam() <= kLevelsForEveryone || winsOfAll <= levels * games * 9 / 10);
}

// The parameters are 1, 11, 21 and so on, each the first level of its ten and also the name of its
// test.
INSTANTIATE_TEST_SUITE_P(, LevelsFrom, testing::Range(1, LEVEL_COUNT + 1, kLevelsPerTest),
                         testing::PrintToStringParamName());
