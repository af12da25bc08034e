/*
 * Follows bubble kinds over several turns and checks their effect on score, combo, shots left,
 * items and the end of a level, which a table of single turns cannot show. Most tests load a board
 * from text, let turns pass or fire at a chosen cell, and then read the board or the session.
 * Turns without a shot of interest go through pass(), which relies on open spikes in the first
 * cell. Where chance decides, a test repeats the round or accepts a set of outcomes; playback
 * tests fill the record beforehand.
 */
#include "Classes/Game/Bubble/Color/MChangeBubble.h"
#include "Classes/Game/Bubble/Hazard/MPlasterBubble.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/Swallow/MStabBubble.h"
#include "Classes/Game/Bubble/Transform/MLockBubble.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "tests/support/Classes/TextBoard.h"
#include "tools/level/LevelCompiler.h"

#include <gmock/gmock.h>

using testing::AnyOf;

namespace {

/// What kinds do over several turns, and to the shots, the score and the level.
class Turns : public support::TextBoard {
protected:
    /// A turn in which nothing happens to the board: open spikes at the left take the shot.
    void pass(int turns = 1) {
        // The board needs a 148 at {0, 1}: it swallows the shot at {0, 2}, so that the cell is
        // free again for the next turn. Without it the shots would pile up.
        for (int turn = 0; turn < turns; ++turn)
            shoot(6, {0, 2});
    }

    static void use(int item) {
        // The flag in the model and the call to the board belong together; item 0 stands for a
        // turn without an item.
        game().getGameModel()->setIsUsedPower(item, true);
        board().applyItem(item);
    }

    static int count(bool (*isWanted)(int id)) {
        int found = 0;
        for (const auto [index, bubble] : board().getBubbleMap())
            found += isWanted(bubble->getID());
        return found;
    }
};

TEST_F(Turns, ALongChainQuickensAndThenAlternatesItsGaps) {
    // The shot is the first of the chain, which runs right along the first row and back along the third.
    load("*1 1 1 1 1 1 1 1 1 1 / . . . . . . . . . 1 / 1 1 1 1 1 1 1 1 1 1");
    shoot();
    // After the first 0.18 the gaps shrink by 0.005 each, from 0.085 down to 0.005, and then
    // alternate: 0.945 + 0.03 = 0.975, and 0.975 + 0.003 = 0.978.
    expectBoard("x0 x0.18 x0.265 x0.345 x0.42 x0.49 x0.555 x0.615 x0.67 x0.72 / . . . . . . . . . x0.765 / "
                "x0.978 x0.975 x0.945 x0.94 x0.93 x0.915 x0.895 x0.87 x0.84 x0.805");
}

TEST_F(Turns, ScoresGrowWithTheCombo) {
    load("1 1 5 2 2 2 5 101 / . . . . . 3");
    shoot(1, {0, 2});
    EXPECT_EQ(game().getCombo(), 1);
    // A burst bubble is worth 8 + 2 * combo, hence 10 at the first combo and 12 at the second.
    EXPECT_EQ(game().getGameScore(), 3 * 10);

    shoot(2, {3, 2});
    EXPECT_EQ(game().getCombo(), 2);
    EXPECT_EQ(game().getGameScore(), 30 + 4 * 12);

    shoot(111, {5, 1});
    EXPECT_EQ(game().getCombo(), 2) << "a blast neither raises nor breaks it";
    // The bomb itself brings 50 + 6 * combo, and its two neighbours, the 5 and the 3, the usual 12
    // each.
    EXPECT_EQ(game().getGameScore(), 78 + (50 + 6 * 2) + 2 * 12);

    shoot(4, {1, 2});
    EXPECT_EQ(game().getCombo(), 0);
}

TEST_F(Turns, FallsAndBuddiesHaveScoresOfTheirOwn) {
    load("1 1 1 / *1 . 2 / . . 13");
    game().setCombo(3);
    shoot();
    // The shot raises the combo from 3 to 4 before anything is counted: four bursts at 16, then 36
    // for the falling 2 and 36 for the buddy, 136 in all.
    EXPECT_EQ(game().getGameScore(), 4 * (2 * 4 + 8) + (4 * 3 + 20) + (4 * 3 + 20));
    EXPECT_EQ(board().getNumOfBuddyBubbles(), 0);
    // What remains is the row of the ceiling, which counts as bubbles too.
    EXPECT_EQ(board().getSumOfBubbles(), MMap::kColumns);
}

TEST_F(Turns, ShotsAreGainedAndLostByBurstsButNotByFalls) {
    struct Case {
        const char* grid;
        int item;
        int change;
    };
    // The first two cases differ only in the item, which cancels the loss of five shots. In the
    // fourth, 22 and 33 fall instead of bursting, and the count stays as it was.
    for (const Case& c :
         {Case{"21 1021 / *1", 0, -5}, Case{"21 1021 / *1", power::kCure, 0}, Case{"31 1031 1261 21 / *1", 0, 7},
          Case{"1 1 / *1 22 / . . 33", 0, 0}, Case{"172 / *1", 0, 3}}) {
        load(c.grid);
        use(c.item);
        shoot();
        EXPECT_EQ(game().getStepNum(), Steps + c.change) << c.grid;
    }
}

TEST_F(Turns, TimePoisonStrikesEveryThirdTurnNearTheBottom) {
    load("148 . 210");
    pass(2);
    EXPECT_EQ(game().getStepNum(), Steps);
    pass();
    EXPECT_EQ(game().getStepNum(), Steps - 3);
    pass(3);
    EXPECT_EQ(game().getStepNum(), Steps - 6);

    // The stone in row 11 holds itself and is the lowest bubble, which puts the poison in row 1
    // too far up to strike.
    load("148 . 210 / . / . / . / . / . / . / . / . / . / . . 105");
    pass(3);
    EXPECT_EQ(game().getStepNum(), Steps) << "ten rows above the lowest bubble";
}

TEST_F(Turns, TimePoisonThatComesBackIntoViewGivesATurnBack) {
    load("148 . 210");
    pass(2);
    // The tick after each move is needed: the two lifts cancel out, so without it no frame would
    // see the poison out of view. Its return sets the count back by one, and the strike comes in
    // the fourth turn instead of the third.
    for (const float lift : {2000, -2000}) {
        engine::Node* layer = stage::gameLayer()->getBattleLayer();
        layer->setPositionY(layer->getPositionY() + lift);
        support::tick();
    }
    pass();
    EXPECT_EQ(game().getStepNum(), Steps);
    pass();
    EXPECT_EQ(game().getStepNum(), Steps - 3);
}

TEST_F(Turns, SleepersLetTheirTurnPass) {
    load("148 . 210 . 117");
    // Both the time poison and the creator sleep, so three turns bring neither a loss of shots nor
    // a new bubble.
    at(2, 1)->addChainMaster(5);
    at(4, 1)->addChainMaster(5);
    pass(3);
    EXPECT_EQ(game().getStepNum(), Steps);
    EXPECT_EQ(count(MBubble::isNormalBubble), 0);
}

TEST_F(Turns, StarAndAddBubbleDrawAsTheLauncherDoesWhichShunsWhatIsQueued) {
    const auto isColorOne = [](int id) { return id == 1; };
    for (const auto& [kind, onesLeft] : {std::pair{"106", 0}, {"1271", 3}}) {
        for (int round = 0; round < 5; ++round) {
            // Both queued zeros take 5 off the weight of colour 0, which leaves nothing of its 10.
            // The iron below keeps columns 0 and 1 from adding to it, so colour 1 is the only one
            // to be drawn. The star then removes the single 1, and the add bubble makes three of
            // it.
            loadText(tools::compileLevel(std::string("steps 20\nqueue 0 0\n0 1 . ") + kind + "\n102 102"), Judged::No);
            at(3, 1)->explode(0);
            support::runFor(0.8f);
            EXPECT_EQ(count(isColorOne), onesLeft) << kind;
        }
    }
}

TEST_F(Turns, APlasterOvergrowsOneBubbleBelowItOnce) {
    load("148 . . 107 / . . 1 1");
    pass(4);
    expectBoard("148 . . 107 / x0 . 1 1");
    pass();
    // The sum holds whichever of the two cells the plaster has picked.
    EXPECT_EQ(at(2, 2)->getID() + at(3, 2)->getID(), 107 + 1);
    pass(8);
    EXPECT_EQ(at(2, 2)->getID() + at(3, 2)->getID(), 107 + 1);
    EXPECT_TRUE(dynamic_cast<MPlasterBubble&>(*at(3, 1)).getDead());
}

TEST_F(Turns, APlasterThatOvergrowsAnAnchorLetsFallWhatHungFromIt) {
    std::set<bool> overgrown;
    for (int round = 0; round < 10; ++round) {
        load("148 / . / . . . 107 / . . 105 2 / . . 3");
        pass(5);
        // The stone at {2, 4} is the only hold. If it is overgrown, the whole group falls, and the
        // cell is empty as well.
        const bool stays = at(2, 4);
        for (const MBubble* hanging : {at(3, 3), at(3, 4), at(2, 5)})
            EXPECT_EQ(hanging != nullptr, stays);
        overgrown.insert(!stays);
    }
    // Both outcomes must have come up in the ten rounds, or one branch would have gone untested.
    EXPECT_EQ(overgrown.size(), 2u);
}

TEST_F(Turns, APlasterTakesOneCellOfALargeBubble) {
    load("148 . . 107 / . / . . . 203");
    pass(5);
    // One of the two cells becomes plaster and the other stays a hidden cell of the large bubble,
    // in either order.
    EXPECT_EQ(at(2, 2)->getID() + at(3, 2)->getID(), BubbleId::Plaster + BubbleId::Hidden);
    EXPECT_EQ(at(3, 3)->getID(), BubbleId::Ice7);
    at(3, 3)->explode(0);
    settle();
    EXPECT_EQ(count([](int id) { return id == BubbleId::Hidden; }), 0);
}

TEST_F(Turns, TwoPlastersMayTakeTheHeadAndAnotherCellOfOneLargeBubble) {
    for (int round = 0; round < 8; ++round) {
        // In each group the upper plaster has only the head of 1010 to take, as its other lower
        // cell is plaster already, while the second plaster reaches the cell at the lower left of
        // that head.
        load("148 . 107 . . 107 . . 107 / . 107 1010 . 107 1010 . 107 1010");
        pass(5);
        for (const auto [index, bubble] : board().getBubbleMap())
            EXPECT_TRUE(board().getOwnerOfCell(index)) << index;
    }
}

TEST_F(Turns, APlasterOnABuddyLosesTheLevelUnlessTheAngelGuardsIt) {
    for (const bool guarded : {true, false}) {
        load("148 . . 107 / . . 11 11", Judged::Yes);
        use(guarded ? power::kAngel : 0);
        pass(4);
        // The warning shows after the fourth turn, one before the plaster strikes.
        EXPECT_EQ(at(2, 2)->getChildrenCount(), guarded ? 0 : 1) << "the red pulse of a buddy in danger";
        land(6, {0, 2});
        EXPECT_EQ(game().getGameModel()->getDeadType(), guarded ? MDeadType::None : MDeadType::Plaster);
        EXPECT_EQ(session().getGameStatus() == GameCenterController::GameStatus::Ended, !guarded);
    }
}

TEST_F(Turns, TheRedFrameOpensWithABuddysDangerAndClosesWithIt) {
    load("148 . 102 107 / . . 11 11");
    // Three turns are too few for the plaster to strike, so the frame follows the guard alone:
    // closed, open, closed.
    for (const bool guarded : {true, false, true}) {
        game().getGameModel()->setIsUsedPower(power::kAngel, guarded);
        pass();
        EXPECT_EQ(find("AlertEffect")->isShown(), !guarded);
    }
}

TEST_F(Turns, AKillBubbleEndsTheLevelUnlessBlastedOrTheLevelIsWon) {
    struct Case {
        const char* grid;
        MDeadType end;
    };
    // A blast removes the kill bubble in time; in the last case shot, 1 and 11 make three and free
    // the only buddy, so the level is won first.
    for (const Case& c : {Case{"116 . . 11 / *111", MDeadType::None}, Case{"116 . . 11 / *1", MDeadType::KillBubble},
                          Case{"116 1 11 / *1", MDeadType::None}}) {
        load(c.grid, Judged::Yes);
        land();
        // The end is due about two seconds after landing, so it is checked from both sides, at
        // 1.95 and at 2.05.
        support::runFor(1.95f);
        EXPECT_FALSE(game().getGameModel()->getIsOver());
        support::runFor(0.1f);
        EXPECT_EQ(game().getGameModel()->getDeadType(), c.end) << c.grid;
    }
}

TEST_F(Turns, GoldGoesAtTheSecondBurst) {
    load("1 1 132 2 2 / *1");
    shoot();
    expectBoard("x x 132 2 2 / x");
    shoot(2, {4, 2});
    expectBoard(". . x0.345 x0.265 x0.18 / . . . . x0");
}

TEST_F(Turns, ARecordedEarthquakeShakesTheSameBubblesLooseInPlayback) {
    const char* grid = "0 125 2 3 4 / 5 6 *112 1 / . 2 3 4";
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    load(grid);
    recorder->setScreenRecordState(ScreenRecordState::Playback);
    // The inner ring in direction order, then the neighbours of each of its members that have not fallen.
    // A lock takes its outcome, but stays.
    for (const int outcome : {0, 7, 0, 0, 0, 1, 1, 2})
        recorder->setEarthquakeNum(outcome);
    shoot();
    expectBoard("0 125 2 v0.633 4 / 5 v0.683 x0 1 / . 2 3 v0.633");
}

TEST_F(Turns, PlaybackTakesColoursAndOffspringFromTheRecord) {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    load("0");
    recorder->setScreenRecordState(ScreenRecordState::Playback);
    recorder->setRandomNormalColorId(5);
    recorder->setColorBubbleId(4);
    recorder->setCreateBubbleIdx(MMap::Grid2Index({8, 1}));
    recorder->setCreateBubbleId(6);
    load("173 . 171 . 117 / *1");
    shoot();
    // Each record has its own taker: 5 goes to the 171, 4 to the 173, and the creator puts its 6
    // into the recorded cell {8, 1}.
    expectBoard("4 . 5 . 117 . . . 6 / 1");
}

TEST_F(Turns, AShotThatAMeteorAimsAtStillBurstsItsChain) {
    // The meteor aims at no double bubble, so the shot is all that it finds.
    load("119 1253 1253 / *3");
    shoot();
    // The shot and both double bubbles make three, and each double bubble loses one skin and
    // leaves a 3.
    expectBoard("x 3 3 / x0");
}

TEST_F(Turns, LocksSpikesAndChangersCanBeToldToChange) {
    load("1052 1063 148 149");
    MChangeBubble* changer = MChangeBubble::create(42, std::array{3, 12, 6});
    board().putBubbleInGrid(changer, {4, 1}, false);
    // Two rounds are played because the changes are reversible: the second has to bring back the
    // board of the start.
    for (const char* expected : {"1062 1053 149 148 45", "1052 1063 148 149 42"}) {
        for (const int column : {0, 1}) {
            dynamic_cast<MLockBubble&>(*at(column, 1)).changeState();
            dynamic_cast<MStabBubble&>(*at(column + 2, 1)).changeState();
        }
        changer->changeColor();
        settle();
        expectBoard(expected);
    }
}

TEST_F(Turns, ALockWakesWhatItsLineHolds) {
    load("0 1 4 / 2 125 3 / . . *6");
    for (MBubble* held : {at(0, 1), at(0, 2), at(2, 2)})
        held->addChainMaster(-1);
    at(0, 2)->setChainType(BubbleId::ChainHorizontal, true);
    // A sleeper may have several masters and wakes when the last one lets go, so this second one
    // must keep the bubble asleep after the lock is gone.
    at(2, 2)->addChainMaster(99);
    shoot();
    EXPECT_FALSE(at(0, 1)->isSleep());
    EXPECT_FALSE(at(0, 2)->isSleep() || at(0, 2)->isChainType());
    EXPECT_TRUE(at(2, 2)->isSleep()) << "another lock holds it too";
}

TEST_F(Turns, CreatorsFillTheNearestFreeCellUntilTheItemStopsThem) {
    // The cells around the creator are taken by iron, so it has to look further out for a free
    // one.
    load("148 . . 102 117 102 / . . . 102 102");
    const int before = board().getSumOfBubbles();
    pass(2);
    EXPECT_EQ(board().getSumOfBubbles(), before + 2);
    EXPECT_EQ(count(MBubble::isNormalBubble), 2);
    use(power::kCreatorGuard);
    pass();
    EXPECT_EQ(board().getSumOfBubbles(), before + 2);
}

TEST_F(Turns, TheSecondCreatorKeepsItsPeriodAndItsColours) {
    load("148");
    // The rates leave colour 2 as the only choice, and the period of three puts the offspring in
    // the third and sixth turn.
    board().putBubbleInGrid(MBubLoader::matchBubble({.id = 153, .creatFreq = 3, .creatRateArray = {0, 0, 5}}), {5, 1},
                            false);
    const auto isColorTwo = [](int id) { return id == 2; };
    pass(2);
    EXPECT_EQ(count(isColorTwo), 0);
    pass(4);
    EXPECT_EQ(count(isColorTwo), 2);
}

TEST_F(Turns, AnAddBubbleSendsTwoBubblesUnderTheColumns) {
    load("102 102 102 102 102 102 102 102 102 102 / 1 1271 / . *1");
    shoot();
    // The shot bursts with the 1 and the 1271, so the two that are counted are the new ones.
    EXPECT_EQ(count(MBubble::isNormalBubble), 2);
    EXPECT_LE(board().getLowestRow(), 3);
}

TEST_F(Turns, ChangersTakeAnotherColourOfTheBoardEveryTurn) {
    load("148 . 2 . 4 . 144 . 1012");
    for (int turn = 0; turn < 4; ++turn) {
        const int small = at(6, 1)->getID();
        pass();
        // Colours 2 and 4 are on the board, and 6 is the colour of the shot that pass() fires.
        EXPECT_THAT(at(6, 1)->getID(), AnyOf(82, 84, 86));
        EXPECT_NE(at(6, 1)->getID(), small);
        EXPECT_THAT(at(8, 1)->getID(), AnyOf(1012, 1014, 1016));
    }
}

TEST_F(Turns, AChangerMayTakeTheColourOfABurstBubbleThatStays) {
    std::set<int> taken;
    for (int round = 0; round < 12; ++round) {
        // The 1252 bursts with the chain but leaves a 2 behind, so colour 2 is still there for the
        // changer to take.
        load("2 1252 . . 1014 / *2");
        shoot();
        taken.insert(at(4, 1)->getID());
    }
    EXPECT_THAT(taken, testing::ElementsAre(1012, 1014));
}

TEST_F(Turns, EveryWayOffTheFirstRowFreesABuddyThere) {
    load("138 1 146 119 201 / . / .");
    at(0, 1)->drop(0);
    at(1, 1)->explode(0);
    for (const int column : {2, 3, 4})
        at(column, 1)->explode(0);
    settle();
    for (const auto& [column, marker] : board().getNoBuddyMap())
        EXPECT_TRUE(marker->isVisible()) << column;
}

TEST_F(Turns, SnowAndSleepKeepABubbleOutOfChainsAndBlasts) {
    load("1 1 1 / *1");
    at(1, 1)->initSnow(true);
    shoot();
    // With the middle bubble under snow the shot reaches just the 1 at the left, and two are too
    // few to burst.
    expectBoard("1 1 1 / 1");
    EXPECT_FALSE(at(1, 1)->isSnow(false)) << "a shot melts the snow next to it";

    load("0 1 2 3 / . *109");
    at(0, 1)->addChainMaster(5);
    at(1, 1)->addChainMaster(5);
    shoot();
    // Of the two sleepers the one next to the fire stays, while the one in the second ring goes.
    expectBoard("x0.277 1 x0.143 x0.277 / . x0.01");
    EXPECT_TRUE(at(1, 1)->removeChainMaster(5));
    EXPECT_FALSE(at(1, 1)->isSleep());
}

TEST_F(Turns, SpidersWalkOneStepAndNeverShareABubble) {
    load("148 . 1 2 3");
    at(2, 1)->setSpdr(true);
    at(4, 1)->setSpdr(true);
    pass();
    // The spider at the left can only step onto the 2 in the middle; the one at the right has that
    // same neighbour, finds it taken and stays.
    EXPECT_FALSE(at(2, 1)->isSpdr());
    EXPECT_TRUE(at(3, 1)->isSpdr());
    EXPECT_TRUE(at(4, 1)->isSpdr());
}

TEST_F(Turns, AShotThatHoldsOnToNothingBurstsOnARotatingBoard) {
    load(". / . / . / . . . . . 174 1 / . / . . *2");
    EXPECT_TRUE(MMapData::getInstance()->getIsRotateLevel());
    // The rotation point is the cell of the 174: sixth column, fourth row.
    EXPECT_EQ(board().getRotationPoint(), engine::Vec2(5, 4));
    shoot();
    expectBoard(". / . / . / . . . . . 174 1 / . / . . x0");
}

} // namespace
