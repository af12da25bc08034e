/*
 * Plays levels with random shots while recording, replays the text and demands the same end. A
 * round number seeds the layout, the shots and the board's own chance, so any failure can be
 * repeated from its number. In the second run no input is given: the recorder is switched to
 * playback before the level starts and fires the shots itself. Three further tests use short texts
 * to pin down timing, landing cells and extra shots.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "engine/base/Random.h"
#include "tests/support/Classes/PlayedLevel.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;

namespace {

// What both runs must agree on. The comparison covers all four fields, so an equal score on a
// different board still fails.
struct Outcome {
    std::map<int, int> board;
    int score;
    int shots;
    bool won;

    bool operator==(const Outcome&) const = default;
};

// The test library finds this by its name and prints a readable difference instead of raw bytes.
void PrintTo(const Outcome& outcome, std::ostream* out) {
    *out << "score " << outcome.score << ", shots " << outcome.shots << ", won " << outcome.won << ", board "
         << testing::PrintToString(outcome.board);
}

bool isOver() {
    return GameCenterController::getInstance()->getGameStatus() == GameCenterController::GameStatus::Ended;
}

/// Three colours with a buddy, walls, air and the kinds whose chance goes through the record; or a turning wheel.
std::string randomLevel(Random& chance, bool turning) {
    // Returns before any chance is drawn; the shots of a turning round start from the untouched
    // generator.
    if (turning)
        return "steps 10\n .\n .\n . . . . 0 1 2\n . . . 2 1 0 1\n . . . 0 2 174 2 0\n . . . 1 0 1 2\n . . . . 2 1 0";
    constexpr std::array kSpecials = {141, 154, 157, 171, 173, 111, 117, 131};
    std::string source = "steps 10\n";
    for (int row = 1, rows = chance.between(2, 14); row <= rows; ++row) {
        // Odd rows hold 11 cells and even ones 10, as the board's rows are offset against each
        // other.
        for (int column = 0; column < (row % 2 == 1 ? 11 : 10); ++column) {
            // The first row gets no special kinds, and one cell in twelve does below it.
            const bool special = row > 1 && chance.below(12) == 0;
            const int id = special ? kSpecials[chance.below(kSpecials.size())] : chance.below(3);
            // The buddy replaces the colour that was drawn for the middle of the first row.
            source += std::to_string(row == 1 && column == 5 ? BubbleId::Buddy : id) + " ";
        }
        source += "\n";
    }
    return source;
}

/// On a real machine the processor works for only a fraction of the time that a player takes, and the tests' clocks
/// all run alike.
std::string withShortestTimes(std::string text) {
    constexpr int kListsBeforeSteps = 5;
    size_t step = 0;
    // Stops just behind the fifth list. In a text with empty lists, such as 0012000@@@@@, the
    // first step begins at 12 and the next ones at 29 and 46.
    for (int list = 0; list < kListsBeforeSteps; ++list)
        step = text.find('@', step) + 1;
    // The first character of a step is its time. Moving by whole steps lands on the next time or
    // on the end mark, so the text must be complete.
    for (; text[step] != '@'; step += StepData::kTextLength)
        text[step] = '1';
    return text;
}

class Replay : public PlayedLevel {
protected:
    static void playAtRandom(Random& chance) {
        constexpr std::array kPowers = {BubbleId::Rainbow, BubbleId::Fire, BubbleId::Earthquake, BubbleId::Bomb2};
        for (int shot = 0; shot < 20 && !isOver(); ++shot) {
            // Of twelve whims, four load a power, three swap the bubbles and five fire what is
            // loaded.
            if (const int whim = chance.below(12); whim < 4) {
                launcher()->setShootBubble(MBubLoader::matchBubble(kPowers[whim]));
                // The triple aim goes with one power only and is switched off for the other three.
                launcher()->setIsThreeAimLine(kPowers[whim] == BubbleId::Bomb2);
            } else if (whim < 7) {
                stage::role()->onBtnChangeClicked();
                runFor(0.3f);
            }
            // Aims up to 78 degrees to either side of straight up.
            release(GameCenterController::Origin + Vec2(0, 280).rotated(toRadians(chance.range(-78, 78))));
            land();
            // Uneven pauses give the shots of a run different distances in time.
            settle(chance.range(3, 4));
        }
    }

    // Reads the result after the game has ended, so that both runs are compared at the same point.
    static Outcome finish() {
        EXPECT_TRUE(runUntil([] { return game()->getIsOver(); }, 200));
        return {boardIds(), game()->getScore(), MPlayerData::getInstance()->getShootBubbleNum(),
                game()->getGameWinFlag()};
    }

    void playAndReplay(int round) {
        launch();
        Random chance(round);
        // The generator is shared by the layout and then the shots, so their order must not
        // change. Of rounds 0 to 4, the last has the turning board, and 1 and 4 start with items.
        const std::string level = randomLevel(chance, round % 5 == 4);
        const Entry entry = round % 3 == 1 ? Entry{.items = {{power::kSwap, 1}, {power::kExtraShots, 2}}} : Entry{};

        recorder.setScreenRecordState(ScreenRecordState::Record);
        Random::board().seed(round);
        play(level, entry);
        playAtRandom(chance);
        const Outcome played = finish();
        // The result passed here is a fixed one; whether the game was really won is compared
        // through the outcome.
        const std::string text = withShortestTimes(recorder.levelEnd(ScreenRecordController::kWon));

        recorder.setScreenRecordState(ScreenRecordState::Playback);
        ASSERT_TRUE(recorder.parseScreenRecordData(text)) << text;
        // The same seed as before the recording, or the board would draw other bubbles than it did
        // then.
        Random::board().seed(round);
        play(level, entry);
        EXPECT_EQ(finish(), played) << "round " << round << ": " << text << "\n" << level;
    }

    ScreenRecordController& recorder = *ScreenRecordController::getInstance();
};

} // namespace

TEST_F(Replay, ReachesTheSameBoardScoreAndEnd) {
    for (int round = 0; round < longRun(5, 100); ++round)
        playAndReplay(round);
}

TEST_F(Replay, TheRecordOfAShotAtATurningBoardEndsWithItsStep) {
    launch();
    Random chance(1);
    play(randomLevel(chance, true));
    MBubbleMng::getInstance()->setRotationLayerAngle(40);
    tick(5);
    release(GameCenterController::Origin + Vec2(0, 280));
    // The shot has not been waited for, yet the text must hold one whole step of 17 characters
    // between the five empty lists and the end mark.
    EXPECT_THAT(recorder.levelEnd(ScreenRecordController::kQuit), testing::MatchesRegex("[^@]{7}@{5}[^@]{17}@"));
}

TEST_F(Replay, WaitsForTheLauncherAndFallsBackOnTheTracedCell) {
    launch();
    recorder.setScreenRecordState(ScreenRecordState::Playback);
    // A flat shot that flies for longer than the second which the next one took; that one names column 11.
    ASSERT_TRUE(recorder.parseScreenRecordData("0021000@@@@@"
                                               "15yy6VE3twCE4g002"
                                               "16yy6VE3tw7a8xB02@"));
    play("10 1 2 3 4 0 1 2 3 4 0");
    // The second shot is due while the first still flies. Both must land, and since no row reaches
    // column 11, the second goes to the cell that its line meets, in column 5.
    runFor(12);
    EXPECT_EQ(idAt({0, 2}), 5);
    EXPECT_EQ(idAt({5, 2}), 6);
}

TEST_F(Replay, TakesTheExtraShotsEvenWhenOnlyOneOfThemWasFired) {
    launch();
    recorder.setScreenRecordState(ScreenRecordState::Playback);
    ASSERT_TRUE(recorder.parseScreenRecordData("0021000@@@@@"
                                               "15yy6VE3twCE4g002"
                                               "16yy6VE3tw7a8x502@"));
    // The level grants one shot and the record has two, so the bubble 6 appears only if playback
    // adds to the supply.
    play("steps 1\n 10 1 2 3 4 0 1 2 3 4 0");
    runFor(15);
    EXPECT_EQ(idAt({5, 2}), 6);
}
