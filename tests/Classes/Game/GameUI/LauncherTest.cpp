/*
 * Plays small levels written as text, from touch to landed bubble, and checks the board, the queue
 * and the step count on the way. A test lays out a level with play, aims through finger() or
 * helpers such as release and shootAt, and lets time pass with tick, land, runFor, settle or
 * runUntil before it looks. The game's state sits in singletons, so what an expectation sees
 * depends on where it stands: before land the shot is still flying, and before settle the queue
 * may still be moving.
 */
#include "Classes/AdController.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MoveAimLine.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Scene/GameSceneOrder.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/VqPlantformController.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/input/EventDispatcher.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/PlayedLevel.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

/// No two neighbours alike, and a buddy out of reach, so that the level goes on whatever is shot.
const std::string kMixedRows = "10 1 2 3 4 0 1 2 3 4 0\n 2 3 4 0 1 2 3 4 0 1\n";

// Touches enter through the dispatcher and not by calls on the launcher, so who gets a touch, and
// whether it is still wanted, is tested along with the aim.
EventDispatcher& finger() {
    return *EventDispatcher::getInstance();
}

// The helpers read the current singletons at the time of the call and keep nothing, so they stay
// right when a test calls play more than once.
class Launcher : public PlayedLevel {
protected:
    /// The dots of the main line that are seen.
    static std::vector<Vec2> dots() {
        std::vector<Vec2> shown;
        // The line is found by position: it must stay the first child of the launcher, and its
        // dots the children of that child. A node added in front of it would be read here instead.
        for (const Node* dot : launcher()->getChildren().front()->getChildren()) {
            if (dot->isShown())
                shown.push_back(dot->getPosition());
        }
        return shown;
    }

    // Degrees count clockwise from straight up, which is why the angle is negated. An angle of 90
    // gives the origin plus (300, 0), and negative angles lean to the left.
    static Vec2 atAngle(float degrees) {
        return GameCenterController::Origin + Vec2(0, 300).rotated(-toRadians(degrees));
    }

    // Sets the hand directly, so that a test can shoot an item such as the bomb without having to
    // win it first.
    static void load(int id) { launcher()->setShootBubble(MBubLoader::matchBubble(id)); }

    /// The bubbles that the character holds or has beside it, or none when one of them is not seen as it should be.
    static size_t loadedOnScreen() {
        size_t count = 0;
        for (const Node* place : {stage::role()->getNodeTouch(), stage::role()->getSpShooter()}) {
            for (const Node* child : place->getChildren()) {
                if (!dynamic_cast<const MBubble*>(child))
                    continue;
                // The comparisons are exact, so a bubble halfway through a move or a fade counts
                // as wrong; let the queue settle first. The 0 then differs from the size of any
                // queue that is not empty.
                if (!child->isShown() || child->getScale() != 1 || child->getOpacity() != 255 ||
                    child->getRotation() != 0)
                    return 0;
                ++count;
            }
        }
        return count;
    }

    /// The bubbles that wait in their cells for those that fly there.
    static int unseen() {
        int count = 0;
        // Indices below MMap::kColumns belong to row 0, which is left out. Elsewhere a bubble that
        // is not valid yet holds its cell for one in flight.
        for (const auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap())
            count += index >= MMap::kColumns && !bubble->isValid();
        return count;
    }
};

} // namespace

TEST_F(Launcher, ShowsTheLineInTheNextFrameAndLandsWhereItEnds) {
    play("steps 12\n queue 6 5 3\n 6 5\n 1\n" + kMixedRows);
    finger().touchBegan(atAngle(55));
    tick();
    ASSERT_FALSE(dots().empty());
    // The cell is worked out while the finger is still down, from the end of the line that the
    // player sees, and is compared with the landing further on.
    const Vec2 cell = MMap::ScreenLocation2Grid(launcher()->getPath().points.back());
    finger().touchEnded(atAngle(55));
    tick();
    EXPECT_TRUE(dots().empty());
    // The step is spent at the release: 12 has become 11 while the bubble is still flying.
    EXPECT_EQ(game()->getStepNum(), 11);

    land();
    EXPECT_EQ(idAt(cell), 6);
    EXPECT_TRUE(game()->getAllBounce());
    EXPECT_FALSE(AdController::getInstance()->isRequestRewardVideo());
    EXPECT_TRUE(runUntil([] { return launcher()->canShoot(); }, 0.35f));
    settle();
    EXPECT_THAT(queueIds(), ElementsAre(5, 3));

    // This shot takes the count from 11 to 10, where getAllBounce turns false and a reward video
    // is asked for. Neither was so one shot earlier.
    shootAt(atAngle(0));
    EXPECT_FALSE(game()->getAllBounce());
    EXPECT_TRUE(AdController::getInstance()->isRequestRewardVideo()) << "ten shots are left";
}

TEST_F(Launcher, ShowsTwoSegmentsUnlessAnItemShowsAll) {
    play(kMixedRows);
    finger().touchBegan(atAngle(79));
    tick();
    const std::vector<Vec2> path = launcher()->getPath().points;
    ASSERT_GT(path.size(), 4u);
    // The first point is the start, so path[2] ends the second segment. Dots are 30 apart, and the
    // last one may fall short of the end by up to one such gap.
    EXPECT_LT(dots().back().distance(path[2]), 30.1);
    // Only the first nine dots are measured, a stretch of 240. Across a bounce the straight
    // distance between two dots would be less than 30.
    for (size_t i = 1; i < 9; ++i)
        EXPECT_NEAR(dots()[i].distance(dots()[i - 1]), 30, 0.01);

    // The item is switched on while the finger rests, so the next tick has to lengthen the line
    // without a new touch.
    game()->setIsUsedPower(power::kAimLine, true);
    tick();
    EXPECT_LT(dots().back().distance(path.back()), 30.1);
}

TEST_F(Launcher, RefusesAimsOutsideTheConeAndTouchesDuringAFlight) {
    play("steps 9\n" + kMixedRows);
    // The limit lies between 79.5 degrees, which is shot below, and 80.5. Every round starts from
    // a good aim, so the move outwards has to clear a path that was there, and the release must
    // not use the old one.
    for (const Vec2 target : {atAngle(80.5f), atAngle(-80.5f), GameCenterController::Origin + Vec2(200, 0)}) {
        finger().touchBegan(atAngle(0));
        finger().touchMoved(target);
        EXPECT_TRUE(launcher()->getPath().empty());
        finger().touchEnded(target);
    }
    EXPECT_EQ(game()->getStepNum(), 9);

    release(atAngle(79.5f));
    // This release comes while the first shot is flying and costs nothing, so 9 steps become 8 and
    // not 7.
    release(atAngle(0));
    land();
    EXPECT_EQ(game()->getStepNum(), 8);
}

TEST_F(Launcher, TheLineFollowsTheBoardAndTheHandUnderAStillFinger) {
    play("queue 5 6 6\n 10 5 6 0 0 0 0 0 0 0 0");
    release(atAngle(0));
    land();
    // The finger goes down before the next bubble has reached the hand and does not move again.
    // The line has to appear by itself once the hand is loaded.
    finger().touchBegan(atAngle(0));
    EXPECT_TRUE(launcher()->getPath().empty()) << "the hand is still empty";
    runFor(1);
    ASSERT_FALSE(launcher()->getPath().empty());

    const float restY = launcher()->getPath().points.back().y;
    Node* board = stage::gameLayer()->getBattleLayer();
    // Moving the board layer sends no touch either, so the tick must trace the line anew for its
    // end to come down with the board.
    board->setPositionY(board->getPositionY() - 100);
    tick();
    EXPECT_NEAR(launcher()->getPath().points.back().y, restY - 100, 29);
}

TEST_F(Launcher, ForgivesASlipOnlyForAClearlyBetterCell) {
    struct Case {
        std::string row;
        int steadyMoves;
        bool forgiven;
    };
    // At the steady cell (4, 2) the shot would join three 5s in the first row but only two in the
    // second. The third case has the good row again, but only one move there before the slip. Only
    // the first is forgiven.
    for (const Case& slip : {Case{"10 1 2 5 5 5 1 2 1 2 1", 2, true}, Case{"10 1 2 1 5 5 1 2 1 2 1", 2, false},
                             Case{"10 1 2 5 5 5 1 2 1 2 1", 1, false}}) {
        play("queue 5 5\n" + slip.row);
        const Vec2 steady = targetFor({4, 2});
        const Vec2 slipped = targetFor({7, 2});
        finger().touchBegan(targetFor({1, 2}));
        // The moves differ by 0.1, enough to be separate positions while the aim stays on the same
        // cell.
        for (int move = 0; move < slip.steadyMoves; ++move)
            finger().touchMoved(steady + Vec2(0, 0.1 * move));
        finger().touchEnded(slipped);
        land();
        // A forgiven shot goes to (4, 2) and bursts the 5s, so (4, 1) is empty and (7, 2) was
        // never filled. Otherwise the shot lies in (7, 2) and the 5 above the steady cell remains.
        EXPECT_EQ(idAt({4, 1}) == BubbleId::None, slip.forgiven) << slip.row;
        EXPECT_EQ(idAt({7, 2}) == BubbleId::None, slip.forgiven) << slip.row;
    }
}

TEST_F(Launcher, BurstsTheAirItPassesAndTheAirItLandsIn) {
    // 131 is the air bubble. The shot goes up through (5, 4), which bursts, and comes to rest in
    // (5, 3), taking the place of the air there. The one at (10, 3) is off its way and stays.
    play("queue 5 5\n 10 5 2 3 4 0 1 2 3 4 0\n 2 3 4 0 1 2 3 4 0 1\n . . . . . 131 . . . . 131\n . . . . 131 131");
    release(GameCenterController::Origin + Vec2(3, 300));
    land();
    EXPECT_EQ(idAt({5, 3}), 5);
    EXPECT_EQ(idAt({5, 4}), BubbleId::None);
    EXPECT_EQ(idAt({10, 3}), BubbleId::Air);
}

TEST_F(Launcher, KeepsAsManyBubblesAsShotsAreLeftHoweverFastThePlayerIs) {
    for (const bool swapItem : {false, true}) {
        for (const float pause : {0.0f, 1.0f}) {
            SCOPED_TRACE(testing::Message() << "swap item " << swapItem << ", pause " << pause);
            play("steps 6\n" + kMixedRows + kMixedRows,
                 {.items = swapItem ? std::map<int, int>{{power::kSwap, 1}} : std::map<int, int>{}});
            for (int steps = 6; steps > 0; --steps) {
                ASSERT_TRUE(runUntil([] { return launcher()->canShoot(); }, 3));
                ASSERT_EQ(game()->getStepNum(), steps);
                runFor(pause);
                if (pause > 0) {
                    // The queue shrinks with the steps: with the item it holds 3 at three steps
                    // and 2 at two. Without a pause it may still be moving up, so the size is not
                    // checked then.
                    EXPECT_THAT(queueIds(), SizeIs(std::min(steps, swapItem ? 3 : 2)));
                }
                // Steps 6 down to 1 give the angles 10, 6, 2, -2, -6 and -10, so the shots are
                // spread over the board.
                release(atAngle(steps * 4 - 14));
            }
            land();
            runFor(0.4f);
            EXPECT_THAT(queueIds(), SizeIs(0));
        }
    }
}

TEST_F(Launcher, ShotsWonAfterTheLastFillTheWholeQueueOfTheSwapItem) {
    play("steps 1\n" + kMixedRows, {.items = {{power::kSwap, 1}}});
    FakeAds ads;
    release(atAngle(20));
    land();
    runFor(2);
    ASSERT_THAT(queueIds(), SizeIs(0));
    // Called by hand as though a video had ended. The queue was empty, so there is no bubble left
    // to move up, and yet all three places have to be filled.
    VqPlantformController::getInstance()->onVideoFinishCallBack("");
    runFor(4);
    const std::vector<int> before = queueIds();
    ASSERT_THAT(before, SizeIs(3));
    stage::role()->onBtnChangeClicked();
    runFor(0.25f);
    EXPECT_THAT(queueIds(), ElementsAre(before[1], before[2], before[0]));
}

TEST_F(Launcher, AQuickSecondShotLeavesTheHandEmptyOnlyUntilTheQueueIsQuiet) {
    play("steps 9\n" + kMixedRows);
    release(atAngle(20));
    land();
    ASSERT_TRUE(runUntil([] { return launcher()->canShoot(); }, 0.35f));
    // A long way, so that the queue is quiet before the shot has landed.
    release(atAngle(79));
    // The shot before has only just let go of the launcher, and its successor is already used up,
    // so for the moment nothing is left to shoot.
    EXPECT_FALSE(launcher()->getShootBubble());
    // Either a loaded hand or a launcher that is ready again ends the wait, so that a failure
    // shows at the next line and not as a timeout.
    ASSERT_TRUE(runUntil([] { return launcher()->getShootBubble() || launcher()->isReady(); }, 3));
    EXPECT_TRUE(launcher()->isFlying()) << "the hand was loaded by the landing only";
}

TEST_F(Launcher, TheQueueIsWholeAgainWhateverAHastyPlayerHasDone) {
    // Each pair bursts with one shot, for more shots or for fewer.
    const std::string pairs = "0 30 1 21 2 32 3 23 4 34 0\n 0 20 1 31 2 22 3 33 4 24\n";
    FakeAds ads;
    PromptBoxController* prompts = PromptBoxController::getController();
    // The fixed seed repeats the same deeds in each run, so a failing round, named by the trace,
    // can be played again.
    Random chance(11);
    int checked = 0;
    for (int round = 0; round < longRun(6, 300); ++round) {
        SCOPED_TRACE(round);
        const int most = round % 2 == 0 ? 2 : 3;
        play("steps 7\n" + kMixedRows + pairs,
             {.items = most == 3 ? std::map<int, int>{{power::kSwap, 1}} : std::map<int, int>{}});
        for (int deed = 0; deed < 25; ++deed) {
            // Out of steps, the player is offered more. Closing the prompt and reporting a
            // finished video brings shots, so that the remaining deeds still have a level to act
            // on.
            if (prompts->isAdd5BubbleLayer()) {
                ASSERT_EQ(game()->getStepNum(), 0);
                prompts->closeAdd5BubbleLayerFinish();
                VqPlantformController::getInstance()->onVideoFinishCallBack("");
            }
            // Of eight equal chances two swap, one loads a bomb, one takes the loaded bubble back
            // and four shoot. Nothing asks first whether the launcher is ready, as the point is to
            // act at bad moments.
            switch (chance.below(8)) {
            case 0:
            case 1: stage::role()->onBtnChangeClicked(); break;
            case 2: load(BubbleId::Bomb); break;
            case 3: launcher()->recoverShootBubble(); break;
            default: release(atAngle(chance.range(-75, 75)));
            }
            runFor(chance.range(0, 0.8f));
        }
        settle(5);
        // A round may end with its level won or lost, and then there is no queue to judge. The
        // count checked at the end keeps the test from passing when too many rounds are skipped.
        if (!launcher()->canShoot())
            continue;
        ++checked;
        EXPECT_GE(std::ssize(queueIds()), std::min(game()->getStepNum(), most));
        EXPECT_EQ(loadedOnScreen(), queueIds().size()) << "each is seen, at rest, and no other";
    }
    EXPECT_GT(checked, 2);
}

TEST_F(Launcher, TheDragonsShowLetsNoShotThrough) {
    // Two rows times eight make sixteen, so that the board outlasts the dragon.
    std::string tall;
    for (int pair = 0; pair < 8; ++pair)
        tall += kMixedRows;
    play("steps 9\n" + tall);
    load(BubbleId::JokerDragon);
    release(atAngle(0));
    land();
    // The dragon itself took the count from 9 to 8. The tries at about 1 and 2.7 seconds after its
    // landing are refused, and the one at about 3.3 seconds is taken. The waits add up, so their
    // order matters.
    for (const auto& [seconds, steps] : {std::pair(1.0f, 8), {1.7f, 8}, {0.6f, 7}}) {
        runFor(seconds);
        release(atAngle(20));
        EXPECT_EQ(game()->getStepNum(), steps) << seconds;
    }

    land();
    settle();
    finger().touchBegan(atAngle(20));
    // The lock falls between touch and release, so a check made only when the finger goes down
    // would let this shot through.
    CoreFunc::LockScreenForSec(1, GameSceneOrder::kPopup);
    finger().touchEnded(atAngle(20));
    EXPECT_EQ(game()->getStepNum(), 7) << "aimed before the show, and let go in it";
}

TEST_F(Launcher, SwapsTwoBubblesOrRotatesThree) {
    play("queue 0 1 2\n" + kMixedRows);
    stage::role()->onBtnChangeClicked();
    EXPECT_FALSE(launcher()->canShoot());
    // Shots won meanwhile lay the queue out anew, which must not keep the swap from ending.
    launcher()->refreshShootBubble();
    runFor(0.25f);
    EXPECT_TRUE(launcher()->canShoot());
    // Without the item only two places are in play: 0 and 1 trade, and the 2 still to come is not
    // listed.
    EXPECT_THAT(queueIds(), ElementsAre(1, 0));
    // The order of the ids alone would not show a bubble left lying beside the hand.
    EXPECT_LT(launcher()->getShootBubble()->getWorldPosition().distance(GameCenterController::Origin), 1);

    play("queue 0 1 2\n" + kMixedRows, {.items = {{power::kSwap, 1}}});
    runFor(0.1f);
    EXPECT_TRUE(launcher()->getPre2()->isVisible());
    stage::role()->onBtnChangeClicked();
    runFor(0.25f);
    EXPECT_THAT(queueIds(), ElementsAre(1, 2, 0));

    load(BubbleId::Bomb);
    stage::role()->onBtnChangeClicked();
    launcher()->renewBubbles();
    EXPECT_EQ(queueIds().front(), BubbleId::Bomb) << "neither swapped nor given a colour";
}

TEST_F(Launcher, ADragFromTheCannonShootsWhereATapSwaps) {
    play("steps 9\n queue 0 1 2\n" + kMixedRows);
    const Vec2 cannon = GameCenterController::Origin + Vec2(0, 20);
    finger().touchBegan(cannon);
    // A slip of 8 on the cannon still counts as a tap: no line appears, the two bubbles trade and
    // no step is spent.
    finger().touchMoved(cannon + Vec2(8, 0));
    EXPECT_TRUE(launcher()->getPath().empty());
    finger().touchEnded(cannon + Vec2(8, 0));
    runFor(0.3f);
    EXPECT_THAT(queueIds(), ElementsAre(1, 0));
    EXPECT_EQ(game()->getStepNum(), 9);

    finger().touchBegan(cannon);
    finger().touchMoved(atAngle(20));
    EXPECT_FALSE(launcher()->getPath().empty());
    finger().touchEnded(atAngle(20));
    land();
    settle();
    // The tap left 1 in the hand and 0 beside it. Shooting the 1 moves 0 up and brings 2 in; a
    // swap on top of the shot would give 2, 0.
    EXPECT_THAT(queueIds(), ElementsAre(0, 2)) << "shot, and not swapped";
    EXPECT_EQ(game()->getStepNum(), 8);
}

TEST_F(Launcher, ThreeShotsMakeOneTurn) {
    play("steps 9\n queue 5 5\n" + kMixedRows + "5");
    launcher()->setIsThreeAimLine(true);
    const size_t before = boardIds().size();
    release(atAngle(10));
    // The main shot and the two side shots take their cells at the release, before any of them
    // arrives.
    EXPECT_EQ(unseen(), 3);
    land();
    EXPECT_EQ(unseen(), 0) << "the turn waits for the side shots";
    settle();
    // Three bubbles join the board for a single step, and the triple aim is used up with them.
    EXPECT_EQ(boardIds().size(), before + 3);
    EXPECT_EQ(game()->getStepNum(), 8);
    EXPECT_FALSE(launcher()->getIsThreeAimLine());
}

TEST_F(Launcher, AHastyShotLeavesTheCreatorsBubbleItsTimeAndItsCell) {
    play("steps 9\n queue 5 6 5\n 10 1 2 3 4 117 1 2 3 4 0");
    release(targetFor({1, 2}));
    land();
    ASSERT_TRUE(runUntil([] { return launcher()->canShoot(); }));
    // The creator, 117, has claimed a cell for its new bubble, while the launcher is already free
    // to shoot.
    ASSERT_EQ(unseen(), 1) << "the creator's bubble is still on its way";

    release(atAngle(20));
    const MBubble* shot = MBubbleMng::getInstance()->getPreBubble();
    ASSERT_TRUE(shot && !shot->isValid());
    // One cell waits for the creator's bubble and one for the new shot. The count would stay at 1
    // if the shot had taken the claimed cell or hurried the first bubble into it.
    EXPECT_EQ(unseen(), 2);
    land();
    settle();
    EXPECT_EQ(unseen(), 0);
    EXPECT_EQ(boardIds().size(), 11u + 2 + 2) << "two shots, and a bubble of the creator after each";
}

TEST_F(Launcher, TheItemsAreShownOneAfterTheOther) {
    MNorGameScene* scene =
        play("steps 9\n" + kMixedRows, {.items = {{power::kExtraShots, 6}, {power::kAimLine, 1}, {power::kSwap, 1}}});
    EXPECT_EQ(game()->getStepNum(), 15);
    runFor(5);

    const double start = Clock::monotonicSeconds();
    // Lets the game run until the event and gives the seconds since start. Time only moves
    // forwards, so events must be asked for in the order they happen; one already past would
    // report the present.
    const auto when = [&](const std::function<bool()>& happens) {
        EXPECT_TRUE(runUntil(happens, 10));
        return Clock::monotonicSeconds() - start;
    };
    const auto shown = [](const char* name) { return [name] { return find(name) && find(name)->isShown(); }; };
    // The lengths are read from the animations themselves, so the expected times follow when an
    // animation is changed.
    const float aimLine = stage::role()->getSbxVarByName<QCoreLayer>("sbxRole")->getAnimTime("huan");
    const float thirdBubble = QCoreLayer::Layer("ThreeTurnEffect")->getAnimTime("1") + 0.3f;
    // The first does not wait for the prompt that the level opens with.
    const float end = scene->usedPowerEffect(7);
    EXPECT_NEAR(when(shown("ThreeTurnEffect")), aimLine, 0.05);
    EXPECT_NEAR(when(shown("AddBubbleEffect")), aimLine + thirdBubble, 0.05);
    EXPECT_NEAR(when([] { return launcher()->getPre2()->isVisible(); }), aimLine + thirdBubble, 0.05);
    const auto* counter = dynamic_cast<const Label*>(stage::role()->getLbStepNum());
    EXPECT_NEAR(when([=] { return counter->getString() == "21"; }), aimLine + thirdBubble + 2.23f, 0.05);
    // The returned time ends at 1.667 seconds into the last effect, before the counter has its new
    // number at 2.23.
    EXPECT_NEAR(end, aimLine + thirdBubble + 1.667f, 0.01);
}

TEST_F(Launcher, PreviewsABlastOnTheLandingCellUntilTheAimIsLeft) {
    play(kMixedRows);
    load(BubbleId::Fire);
    finger().touchBegan(targetFor({3, 3}));
    // The marker is found as the last child of the launcher, so a node added after it would be
    // taken for it.
    const Node* marker = launcher()->getChildren().back();
    EXPECT_TRUE(marker->isVisible());
    EXPECT_EQ(marker->getPosition(), MMap::Grid2ScreenLocation({3, 3}));
    finger().touchMoved(atAngle(100));
    EXPECT_FALSE(marker->isVisible());

    load(BubbleId::Earthquake);
    const auto shaking = [] {
        int count = 0;
        for (const auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap())
            count += bubble->getRotation() != 0;
        return count;
    };
    finger().touchMoved(targetFor({3, 3}));
    runFor(0.1f);
    EXPECT_GT(shaking(), 5);
    finger().touchMoved(atAngle(100));
    runFor(0.1f);
    // The rotation has to return to exactly 0 for every bubble, not merely stop changing.
    EXPECT_EQ(shaking(), 0);
}

TEST_F(Launcher, TheFirstLevelDimsAllButWhatTheLoadedBubbleCanJoin) {
    launch();
    LevelFiles levels;
    // The level data must be in place before enterLevel reads level 1. This test needs that very
    // level, so it does not go through play.
    levels.repeat("00WH1Ie0Z00@01@@0B000C000D010E010F020G0A", 3);
    enterLevel(1);
    const auto dimmed = [](Vec2 cell) { return MBubbleMng::getInstance()->getBubbleWithGrid(cell)->isManualSleep(); };
    ASSERT_TRUE(runUntil([&] { return dimmed({2, 1}); }));
    EXPECT_FALSE(dimmed({0, 1}));

    // The swap puts the other colour in the hand, and the two cells trade their states. The cell
    // that was dimmed has to be woken as well.
    stage::role()->onBtnChangeClicked();
    EXPECT_TRUE(dimmed({0, 1}));
    EXPECT_FALSE(dimmed({2, 1}));
}

TEST_F(Launcher, EveryShotStaysInTheCellOfItsLineOnFixedAndTurningBoards) {
    const std::string fixed = kMixedRows + "0 1 141 142 . . 3 157 . 131 2\n . 154 . . . . . 159 . 1";
    const std::string turning = ".\n .\n .\n . . . . 1 2\n . . . . 3 174 4\n . . . . 0 1";
    Random chance(5);
    int shots = 0;
    for (int round = 0; round < longRun(4, 400); ++round) {
        play("steps 20\n" + (round % 2 == 0 ? fixed : turning));
        while (launcher()->canShoot()) {
            finger().touchBegan(atAngle(chance.range(-70, 70)));
            const Vec2 rest = launcher()->getPath().points.back();
            const bool overGrid = PathTracer(AimField::current()).cellAt(rest).y > 0;
            launcher()->fire();
            // fire has already shot along the line just read. The touch that is still down is
            // dropped, so that it neither shoots again nor lingers into the next aim.
            finger().cancelTouches();
            // The copy that will stay waits in its cell from the release on.
            if (const MBubble* landing = MBubbleMng::getInstance()->getPreBubble(); overGrid && rest.y > 230) {
                ASSERT_TRUE(landing);
                const float reach = round % 2 == 1 && landing->gridLocation().x == 0 ? 63.2 : 39;
                ASSERT_LE(landing->getWorldPosition().distance(rest), reach) << "round " << round;
                ++shots;
            }
            land();
            // The random wait lets the next shot come at different stages of what the last one set
            // off.
            settle(chance.range(0, 1));
        }
    }
    EXPECT_GT(shots, 30);
}

TEST_F(Launcher, AQuickShotHurriesNoRuleAndLandsWhereItsLineEnded) {
    play("queue 6 6\n" + kMixedRows + ". . . . . 102");
    launcher()->updateCollimation(targetFor({5, 4}));
    // A delayed rule would remove the iron bubble that the shot rests against. It must keep its
    // five seconds: were it hurried by the shot, (5, 3) would be empty at the landing.
    GameCenterController::getInstance()->after(5, [] { MBubbleMng::getInstance()->deleteBubbleWithLayer({5, 3}); });
    launcher()->fire();
    land();
    EXPECT_EQ(idAt({5, 3}), BubbleId::Iron);
    EXPECT_EQ(idAt({5, 4}), 6);
}

TEST_F(Launcher, TakesAShotWhileAKillBubbleHasYetToEndTheLevel) {
    play("queue 6 6\n10 1 2 3 4 116");
    release(targetFor({5, 2}));
    land();
    // The kill bubble, 116, has been hit, but the launcher is free again before the level ends.
    // The shot taken in between counts, and the fail layer must still come.
    ASSERT_TRUE(runUntil([] { return launcher()->canShoot(); }, 1.5f));
    const int steps = game()->getStepNum();
    release(atAngle(20));
    EXPECT_EQ(game()->getStepNum(), steps - 1);
    EXPECT_TRUE(waitFor("MGameOverFailLayer"));
}

TEST_F(Launcher, ALastShotThatMissesATurnedBoardStillEndsTheLevel) {
    play("steps 1\n .\n .\n .\n . . . . 1 2\n . . . . 3 174 4\n . . . . 0 1");
    MBubbleMng::getInstance()->setRotationLayerAngle(180);
    settle();
    const PathTracer tracer(AimField::current());
    float angle = 5;
    // Looks for the first whole angle from 5 degrees up at which the tracer finds no cell, so the
    // test does not depend on the exact outline of the board. Reaching 80 means that there was
    // none.
    while (angle < 80 && tracer.landingCell(tracer.traceTo(atAngle(angle))))
        ++angle;
    ASSERT_LT(angle, 80);

    const auto before = boardIds();
    launcher()->updateCollimation(atAngle(angle));
    launcher()->fire();
    land();
    EXPECT_EQ(boardIds(), before);
    // With no landing to start the usual end of turn, the spent last step still has to finish the
    // level.
    EXPECT_EQ(GameCenterController::getInstance()->getGameStatus(), GameCenterController::GameStatus::Ended);
}
