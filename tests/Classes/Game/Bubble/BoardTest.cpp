/*
 * Tests the bubble board on small levels written as text, with rows divided by slashes. A test
 * loads a grid, acts on it through the board, the launcher or the blast classes, lets frames run
 * where something moves, and compares bubbles, cells or positions. Cells are given as {column,
 * row}, with columns counted from 0 and rows from 1.
 */
#include "Classes/Game/Bubble/Blast/MBombBubble2.h"
#include "Classes/Game/Bubble/Blast/MFireBubble2.h"
#include "Classes/Game/Bubble/Blast/MFlashBubble2.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleFactory.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Device.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "tests/support/Classes/TextBoard.h"
#include "tools/level/LevelCompiler.h"

#include <gmock/gmock.h>

using engine::Vec2;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

class Board : public support::TextBoard {
protected:
    /// Rows of iron in the first column, with the grid below them.
    static std::string under(int rows, const std::string& grid) {
        std::string text;
        for (int row = 0; row < rows; ++row)
            text += "102 / ";
        return text + grid;
    }

    static std::array<int, BubbleId::kPlayColorCount> drawColors(int draws) {
        std::array<int, BubbleId::kPlayColorCount> counts{};
        for (int draw = 0; draw < draws; ++draw)
            ++counts.at(session().getBubbleLoader()->getBubbleIDForShooter());
        return counts;
    }

    /// The cells whose bubbles show the marker of a blast preview.
    static std::vector<int> previewed() {
        std::vector<int> cells;
        for (const engine::Node* marker : stage::gameLayer()->getBombEffectLayer()->getChildren()) {
            // An index is the row times 11 plus the column: 25 is column 3 of row 2.
            if (marker->isVisible())
                cells.push_back(MMap::Grid2Index(MMap::Location2Grid(marker->getPosition())));
        }
        std::ranges::sort(cells);
        return cells;
    }
};

TEST_F(Board, EachIdGivesABubbleOfItsKind) {
    using namespace BubbleId;
    load("0");
    std::set<std::string> withoutBubble;
    for (const Kind& kind : kKinds) {
        for (int id = kind.firstId; id <= kind.lastId; ++id) {
            const MBubble* bubble = MBubLoader::matchBubble(id);
            // These kinds may settle on another id when created, so only the existence of their
            // bubble is checked.
            const bool takesAnotherId = isOfFamily(id, Change2) || isAnyOf(id, Coin, AnyChange2, RandomColor);
            if (!bubble) {
                withoutBubble.insert(kind.name);
            } else if (!takesAnotherId) {
                EXPECT_EQ(bubble->getID(), id) << kind.name;
            }
        }
    }
    EXPECT_THAT(withoutBubble, UnorderedElementsAre("Change", "GoldCracked", "GoldLast", "Reserved", "Ice3Cracked",
                                                    "Ice7Cracked", "AddPower"));
    // Ids without a kind must give no bubble, tried from -1 to just below twice the last id, gaps
    // between kinds included.
    for (int id = -1; id < 2 * std::end(kKinds)[-1].lastId; ++id) {
        EXPECT_TRUE(kindOf(id) || !MBubLoader::matchBubble(id)) << id;
    }
    support::tick();
    EXPECT_LT(stage::gameLayer()->getItemLayer()->getChildrenCount(), 3) << "unused bubbles take their looks along";
}

TEST_F(Board, TheLauncherGetsTheLevelsQueueAndThenColoursOfTheBoard) {
    loadText(tools::compileLevel("queue 3 1 109\n2 2 4 7 1057"), Judged::No);
    EXPECT_EQ(stage::launcher()->getShootBubble()->getID(), 3);
    EXPECT_EQ(stage::launcher()->getPre1()->getID(), 1);
    const MBubble* third = MBubbleFactory::getInstance()->getBubble();
    EXPECT_EQ(third->getID(), 109);
    EXPECT_NE(third->getBubbleSprite(), nullptr) << "drawn plain, whatever its kind";

    // Only 2 and 4 may come up, never 7 or 1057. The bounds leave counts[4] between 251 and 428:
    // at 429 the other 571 draws would no longer exceed 429 * 4 / 3 = 572.
    const auto counts = drawColors(1000);
    EXPECT_EQ(counts[2] + counts[4], 1000);
    EXPECT_GT(counts[2], counts[4] * 4 / 3) << "an open pair is worth more than a single bubble";
    EXPECT_GT(counts[4], 250);
}

TEST_F(Board, TheLauncherGivesUpAColourThatHasLeftTheBoard) {
    loadText(tools::compileLevel("queue 1 1\n1 1 2"), Judged::No);
    // The shot takes both 1s with it and leaves 2 as the only colour, so the 1 still waiting from
    // the queue must change.
    shoot(1, {0, 2});
    EXPECT_EQ(stage::launcher()->getShootBubble()->getID(), 2);
    EXPECT_EQ(stage::launcher()->getPre1()->getID(), 2);
}

TEST_F(Board, AChangeListLowersTheWeightOfAColourThatIsOnScreen) {
    load("0 1 / 102 102 102");
    board().putBubbleInGrid(MBubLoader::matchBubble({.id = 92, .changeIds = {1}}), {2, 1}, false);
    stage::launcher()->resetShootLayer();
    // A share of 3 in 13 gives 300 zeros in 1300 draws; the tolerance of 60 is about four standard
    // deviations.
    int zeros = 0;
    for (int draw = 0; draw < 1300; ++draw)
        zeros += MBubLoader::create()->getBubbleIDForShooter() == 0;
    EXPECT_NEAR(zeros, 300, 60) << "3 against 10";
}

TEST_F(Board, PreviewsMarkWhatTheBlastWouldTake) {
    putScene("BombEffect", R"(<Layer class="BombEffect"/>)");
    load("1 1 2 2 3 / 0 . 102 4");
    // The empty cell touches a 1 and a 2, which are marked with their pairs, and the 0 at index
    // 22. The iron at 24 is left out.
    board().updateRainBowEffect({1, 2});
    EXPECT_THAT(previewed(), ElementsAre(11, 12, 13, 14, 22));
    board().clearBombArray(false);
    EXPECT_THAT(previewed(), ElementsAre());

    // With true only the ring of neighbours is marked, iron included; false adds the next ring,
    // 11, 14 and 25.
    board().updateFireBombEffect({1, 2}, true);
    EXPECT_THAT(previewed(), ElementsAre(12, 13, 22, 24));
    board().updateFireBombEffect({1, 2}, false);
    EXPECT_THAT(previewed(), ElementsAre(11, 12, 13, 14, 22, 24, 25));
    board().clearBombArray(false);

    board().updateBombSnakeEffect({3, 3});
    EXPECT_THAT(previewed(), ElementsAre(14, 25));
}

TEST_F(Board, RingsOfABlastTakeWhatIsArrivingAndABombsOwnCellComesLast) {
    load("0 1 2 / 3 4");
    // The bubble stays in this state through all three calls: bomb and fire take it, the flash
    // passes over it. The selection is cleared each time so that earlier marks cannot shape the
    // next list.
    at(1, 1)->setIsValid(false);
    MBubble::clearAllSelected();
    EXPECT_THAT(MBombBubble2::getBombExplodeBubbles({0, 2}, 0), ElementsAre(at(0, 1), at(1, 1), at(1, 2), at(0, 2)));
    MBubble::clearAllSelected();
    EXPECT_THAT(MFireBubble2::getFireExplodeBubbles({0, 2}, 0),
                ElementsAre(at(0, 2), at(0, 1), at(1, 1), at(1, 2), at(2, 1)));
    MBubble::clearAllSelected();
    EXPECT_THAT(MFlashBubble2::getFlashExplodeBubbles({0, 1}, 0), ElementsAre(at(0, 1), at(2, 1)));
}

TEST_F(Board, ACombinedBlastWithoutDelayShowsNothingOfItsWaves) {
    const auto snakesOf = [this](float delay) {
        load("161");
        at(0, 1)->explode(delay);
        support::runFor(1);
        const engine::Node* host = AnimationController::getInstance()->getAnimationBubbleNode();
        return std::ranges::count(host->getChildren(), "SnakeEffect", &engine::Node::getName);
    };
    EXPECT_EQ(snakesOf(0.01f), 3);
    EXPECT_EQ(snakesOf(0), 0);
}

TEST_F(Board, TheChainOfAnAimCanBeAskedForAgainAndAgain) {
    load("1 1 103 2 / . . . 1");
    MBubble* loaded = MBubble::create(1);
    // The second pass must find the same three bubbles, so the first may leave no mark that hides
    // them.
    for (int time = 0; time < 2; ++time)
        EXPECT_THAT(board().getChainedBubblesForNoSpecialBubble({1, 2}, loaded),
                    ElementsAre(loaded, at(1, 1), at(0, 1)));

    // At {4, 2} the aim would join a single 1, too few for a match, and that bubble must not stay
    // asleep. At {0, 2} it meets the pair, and three are enough.
    EXPECT_FALSE(board().getBubbleLight({4, 2}, 1));
    EXPECT_FALSE(at(3, 2)->isManualSleep());
    EXPECT_TRUE(board().getBubbleLight({0, 2}, 1));
    EXPECT_TRUE(at(0, 1)->isManualSleep());
}

TEST_F(Board, ScrollsToKeepItsLowestBubbleAboveTheLauncher) {
    load(under(18, "1 / 1"));
    EXPECT_FLOAT_EQ(at(0, 20)->getScreenPosition().y, 530);
    // The shot completes three 1s and clears rows 19 to 21, so row 18 becomes the lowest. It has
    // to come down two rows, 100 units at 300 a second, which 0.4 seconds cover.
    shoot(1, {0, 21});
    EXPECT_NEAR(board().moveToRightPlace(), 100.0f / 300, 1e-4);
    EXPECT_FALSE(board().isMoveFinish());
    support::runFor(0.4f);
    EXPECT_TRUE(board().isMoveFinish());
    EXPECT_FLOAT_EQ(at(0, 18)->getScreenPosition().y, 530);

    for (int row = 2; row <= 18; ++row)
        board().deleteBubbleWithLayer({0, row});
    support::runFor(board().moveToRightPlace() + 0.1f);
    EXPECT_FLOAT_EQ(board().getCurrentOffset(), stage::playTop()) << "the ceiling comes no lower";
}

TEST_F(Board, AScrollAskedForDuringAnotherFollowsIt) {
    load(under(40, "1"));
    // Each request comes while the previous scroll still runs; none may be dropped, or the offset
    // ends short of its goal.
    for (const int row : {41, 40, 39}) {
        board().deleteBubbleWithLayer({0, row});
        board().moveToRightPlace();
    }
    support::runFor(1);
    EXPECT_FLOAT_EQ(board().getCurrentOffset(), board().getTopYofBubbleLayer());
}

TEST_F(Board, TurnsAboutItsBuddyAndBurstsWhatLeavesTheScreen) {
    load(". / . / . . . . . 174 1 2 3 4 5");
    const Vec2 pivot = at(5, 3)->getWorldPosition();
    // A quarter turn carries the neighbour from 58 units right of the pivot to 58 above it. The 4
    // and the 5 end 232 and 290 above it, and both are gone from the final board.
    board().setRotationLayerAngle(-90);
    support::runFor(1.1f);
    EXPECT_TRUE(board().isMoveFinish());
    EXPECT_LT(at(5, 3)->getWorldPosition().distance(pivot), 0.01f);
    EXPECT_LT(at(6, 3)->getWorldPosition().distance(pivot + Vec2{0, 58}), 0.01f);
    EXPECT_NEAR(at(6, 3)->getBubbleSprite()->getWordRoation(), 0, 1e-4) << "bubbles stay upright";
    EXPECT_TRUE(support::runUntil([] { return !at(10, 3); })) << "the launcher checks in every frame";
    settle();
    expectBoard(". / . / . . . . . 174 1 2 3");
}

TEST_F(Board, AWheelHangsBelowTheTopBarOnAShortDisplay) {
    engine::Device::current().displaySize = {640, 960};
    load(". / . / . . . 1 / . / . / . / . . . . . 174 1 2 3 4 / . / . / . / . . . 1");
    const float radius = MMap::GAME_BUBBLE_RADIUS;
    EXPECT_FLOAT_EQ(at(3, 3)->getScreenPosition().y, stage::playTop() - 3 * radius);
    EXPECT_EQ(stage::scene()->getCameraWrapperLayer()->getPositionY(), 0) << "it is seen whole from the start";
    const int before = board().getSumOfBubbles();
    board().checkBubbleIsOutRange();
    EXPECT_EQ(board().getSumOfBubbles(), before);
}

TEST_F(Board, ABubbleOutOfSightRestsItsItem) {
    putScene("ball_10Item", R"(<Layer class="ball_10Item"/>)");
    load("11 " + under(40, "1"));
    ASSERT_NE(at(0, 1)->getItem(), nullptr);
    support::tick();
    EXPECT_TRUE(at(0, 1)->getItem()->isRunning()) << "the camera starts at the top";
    support::runFor(6);
    EXPECT_FALSE(at(0, 1)->getItem()->isRunning());
}

TEST_F(Board, ShovedBubblesComeToRestInTheirCells) {
    load("0 1 2 3 / 4 5 6");
    land(0, {1, 3});
    support::runFor(0.1f);
    // The first landing has pushed this neighbour off its cell, and the second follows during that
    // movement; the sprites must still return to the exact centres and not to where they were hit.
    EXPECT_NE(at(1, 2)->getPosition(), MMap::Grid2Location({1, 2}));
    land(1, {2, 3});
    support::runFor(1);
    for (const auto [index, bubble] : board().getBubbleMap())
        EXPECT_EQ(bubble->getBubbleSprite()->getPosition(), MMap::Grid2Location(MMap::Index2Grid(index))) << index;
}

} // namespace
