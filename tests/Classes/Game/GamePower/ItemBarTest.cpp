/*
 * Plays small levels through the item bar and checks what a press does to the bubble in the hand,
 * to the number of items left and to the state of the button. The fixture opens a level with two
 * boxes, puts chosen items into them and taps their buttons. The tests then shoot or let time
 * pass, and read the front of the queue, the controller's counts and the cell states. Where a box
 * asks for an ad, a fake records the requested page and the test decides when the ad closes, so
 * the level can change in between.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/GamePowerPropBox.h"
#include "Classes/Game/GamePower/MGameItemCell.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "engine/base/Strings.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/PlayedLevel.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::AnyOf;

namespace {

// The queue holds only 4s, so a 4 at its front tells the tests that no item is loaded, and any
// other id that one is.
const std::string kLevel = "queue 4 4 4 4\n 10 1 2 3 4 0 1 2 3 4 0\n 2 3 4 0 1 2 3 4 0 1\n 0 1 2 3 4 0 1 2 3 4 0\n"
                           " 2 3 4 0 1 2 3 4 0 1\n 0 1 2 3 4 0 1 2 3 4 0\n 2 3 4 0 1 2 3 4 0 1";
// The lowest level with two boxes: the first test finds one button at 34 and two at 35.
constexpr int kLevelWithBothBoxes = 35;
constexpr Vec2 kStraightUp{322, 520};

class ItemBar : public PlayedLevel {
protected:
    // Each cell is still found by the type of its box after give() has put another item into it,
    // so left() and right() work before and after a prize.
    static MGameItemCell* left() { return screen::itemBar()->getItemCellForType(power::kRainbow); }
    static MGameItemCell* right() { return screen::itemBar()->getItemCellForType(power::kFire); }
    static int count(int type) { return GamePowerController::getInstance()->getPowerNumForType(type); }

    // The box has to take the item first, because the second call looks the cell up by the item's
    // own type. The items are temporary: they are gone once the level is left.
    static void give(int boxType, int type, int amount) {
        screen::itemBar()->setItemCellType(boxType, type);
        screen::itemBar()->getItemCellForType(type)->addTempItem(amount);
    }

    // A second call replaces the running level, which the ad tests use to take away the level that
    // asked for the ad.
    void enter() {
        play(kLevel, {.number = kLevelWithBothBoxes});
        runFor(1);
    }

    // Goes through a real touch on the button, so input that is blocked also blocks the press.
    // Tests that only need the handler call onUseItemClick() instead.
    static void press(const MGameItemCell* cell) { tap(cell->getSbxVarByName("btnUseItem")); }
};

} // namespace

TEST_F(ItemBar, HoldsTheButtonsOfItsLevel) {
    // The pairs sit on both sides of each limit: the first box comes at level 20, the second at
    // 35.
    for (const auto& [number, buttons] : {std::pair{19, 0u}, {20, 1u}, {34, 1u}, {35, 2u}}) {
        play(kLevel, {.number = number});
        EXPECT_EQ(screen::itemBar()->getItemArray().size(), buttons) << number;
    }
    // The loop ended on level 35, so the bar still has its left box, which starts as a lucky box.
    EXPECT_EQ(left()->getState(), MGameItemCell::kLuckyBox);

    // Items brought into the level behave differently: the aim line is used up at once, while the
    // swap waits for a press. Neither may count as the item in use.
    play(kLevel, {.items = {{power::kAimLine, 1}, {power::kSwap, 1}}});
    EXPECT_EQ(screen::itemBar()->getItemCellForType(power::kAimLine)->getState(), MGameItemCell::kUsed);
    EXPECT_EQ(screen::itemBar()->getItemCellForType(power::kSwap)->getState(), MGameItemCell::kReady);
    EXPECT_EQ(GamePowerController::getInstance()->getIsUsingPower(), power::kNone);
}

TEST_F(ItemBar, ArmsTakesBackAndSpendsAnItem) {
    enter();
    give(power::kRainbow, power::kRainbow, 2);
    give(power::kFire, power::kBomb, 1);

    press(left());
    EXPECT_EQ(queueIds().front(), BubbleId::Rainbow);
    press(right());
    EXPECT_EQ(queueIds().front(), BubbleId::Rainbow) << "another item is armed";
    // A second press on the armed cell takes the item back, and the ordinary 4 returns to the
    // front.
    press(left());
    EXPECT_EQ(queueIds().front(), 4);

    // Two rainbows were given: the first shot leaves one and the cell ready, the second leaves
    // none and the cell spent.
    for (const auto state : {MGameItemCell::kReady, MGameItemCell::kSpent}) {
        press(left());
        shootAt(kStraightUp);
        EXPECT_EQ(left()->getState(), state);
    }
    EXPECT_EQ(count(power::kRainbow), 0);

    // The bomb was never armed, since its press was refused above, so only leaving the level can
    // bring its count from 1 to 0.
    GameCenterController::getInstance()->exitWithOutWarning_Main();
    runFor(1);
    EXPECT_EQ(count(power::kBomb), 0) << "a prize does not outlive its level";
}

TEST_F(ItemBar, OnlyOneItemIsEverInTheHand) {
    enter();
    give(power::kRainbow, power::kRainbow, 1);
    give(power::kFire, power::kDragon, 1);
    press(left());
    // Shooting without having aimed is refused, but it must still free the hand, or the dragon
    // could not be armed next.
    launcher()->shoot();
    ASSERT_EQ(GamePowerController::getInstance()->getIsUsingPower(), power::kNone) << "a refused shot disarms too";

    press(right());
    EXPECT_EQ(queueIds().front(), BubbleId::JokerDragon);
    // The rainbow was not spent by the refused shot, so its cell is ready again.
    EXPECT_EQ(left()->getState(), MGameItemCell::kReady);
    press(right());
    EXPECT_EQ(queueIds().front(), 4) << "the dragon stayed in the hand for free";

    // The dragon was taken back unspent, so it can be armed once more, and only this shot brings
    // its count to 0.
    press(right());
    shootAt(kStraightUp);
    EXPECT_EQ(count(power::kDragon), 0);
}

TEST_F(ItemBar, AnItemThatLoadsNoBubbleLeavesTheHandToTheOthers) {
    play(kLevel, {.number = kLevelWithBothBoxes, .items = {{power::kSwap, 1}}});
    runFor(1);
    give(power::kRainbow, power::kRainbow, 1);
    // The swap has its own cell here, beside the two boxes, because it was brought into the level.
    const MGameItemCell* swap = screen::itemBar()->getItemCellForType(power::kSwap);
    press(swap);
    // The swap is used by the press itself and puts no bubble into the hand, so the rainbow can be
    // armed right after it.
    EXPECT_EQ(swap->getState(), MGameItemCell::kUsed);
    press(left());
    EXPECT_EQ(queueIds().front(), BubbleId::Rainbow);
}

TEST_F(ItemBar, OneShotItemsDisarmTheHazardsOfTheirKind) {
    struct Case {
        int item;
        int hazard;
    };
    for (const auto [item, hazard] :
         {Case{power::kCure, BubbleId::Poison3 + 4}, {power::kCreatorGuard, BubbleId::Creator}}) {
        // The row holds 11 bubbles with the hazard in the middle, and the level starts with 9
        // shots.
        play(format("steps 9\n queue 4 4\n 10 1 2 3 4 %d 1 2 3 1 0", hazard), {.number = kLevelWithBothBoxes});
        runFor(1);
        give(power::kRainbow, item, 2);
        press(left());
        EXPECT_EQ(left()->getState(), MGameItemCell::kUsed) << item;
        // Two were given and one press uses one, without any shot.
        EXPECT_EQ(count(item), 1) << item;

        shootInto({4, 2});
        runFor(3);
        // Only the shot itself may cost a step: 9 becomes 8.
        EXPECT_EQ(game()->getStepNum(), 8) << item;
        // 11 bubbles and the one just shot make 12, so a larger board would mean that the hazard
        // had added to it.
        EXPECT_LE(boardIds().size(), 12u) << item;
    }
}

TEST_F(ItemBar, TheAngelKeepsAPlasterOffTheBuddies) {
    // The run without a press comes first and proves that nine misses do lose this level;
    // otherwise surviving with the angel would show nothing.
    for (const bool pressed : {false, true}) {
        play("steps 20\n 0 107 1 2 3 4 0 1 2 3 4\n 10 11", {.number = kLevelWithBothBoxes});
        runFor(1);
        give(power::kRainbow, power::kAngel, 1);
        if (pressed)
            press(left());
        // Stops as soon as the game is over, so that no miss is played in a finished level. The 20
        // shots of the level outnumber the nine turns.
        for (int turn = 0; turn < 9 && !game()->getIsOver(); ++turn)
            MBubbleMng::getInstance()->missShot();
        EXPECT_EQ(game()->getIsOver(), !pressed);
    }
}

TEST_F(ItemBar, TakingBackIsSpentButLeavesPlayAsItIs) {
    enter();
    give(power::kRainbow, power::kBack, 2);
    // No shot has been made that could be taken back, so the test itself permits the item and
    // makes its cell ready.
    game()->setIsCanUsePower(power::kBack, true);
    left()->setState(MGameItemCell::kReady);
    const auto board = boardIds();
    press(left());
    EXPECT_EQ(count(power::kBack), 1);
    // The permission is used up together with the item, so the one that is left cannot follow at
    // once.
    EXPECT_FALSE(game()->isCanUsePower(power::kBack));
    EXPECT_EQ(boardIds(), board);
}

TEST_F(ItemBar, ACountdownLocksTheBoxForTenSeconds) {
    FakeAds ads;
    enter();
    // Drops the pages recorded while the level opened, so that what is left comes from the presses
    // below.
    ads.interstitialPages.clear();
    left()->startCountdown();
    EXPECT_EQ(left()->getSbxVarByName<Label>("lbCountdiwn")->getString(), "00:10");
    // After 8 seconds the box is still locked and a press asks for no ad. Three more make 11, past
    // the ten, and the next press asks for one.
    runFor(8);
    press(left());
    EXPECT_TRUE(ads.interstitialPages.empty());
    runFor(3);
    press(left());
    EXPECT_EQ(ads.interstitialPages.size(), 1u);
}

TEST_F(ItemBar, AnItemPressedWhileAShotFliesChangesNothing) {
    enter();
    give(power::kFire, power::kThreeBombs, 1);
    give(power::kRainbow, power::kRainbow, 1);
    const Node* looks = stage::gameLayer()->getItemLayer();
    // Leaves the bubble in the air; land() and settle() finish the shot later, so the press in
    // between meets a flying bubble.
    release(kStraightUp);
    const int looksBefore = looks->getChildrenCount();
    press(right());
    EXPECT_EQ(looks->getChildrenCount(), looksBefore) << "the bubble that was not loaded left its picture behind";
    EXPECT_FALSE(launcher()->getIsThreeAimLine());
    land();
    settle();
    EXPECT_EQ(count(power::kThreeBombs), 1);

    // Arms and takes back the rainbow, to show that the refused press left the hand free, and then
    // arms the three bombs.
    press(left());
    EXPECT_EQ(queueIds().front(), BubbleId::Rainbow);
    press(left());
    press(right());
    EXPECT_TRUE(launcher()->getIsThreeAimLine());
    release(kStraightUp);
    // A press during the flight may not take the bombs back: they are already shot and must be
    // counted as spent when they land.
    press(right());
    land();
    settle();
    EXPECT_EQ(count(power::kThreeBombs), 0);
    press(left());
    EXPECT_EQ(queueIds().front(), BubbleId::Rainbow);
}

TEST_F(ItemBar, ALuckyBoxGivesItsPrizeAfterItsAd) {
    FakeAds ads;
    enter();
    ads.interstitialPages.clear();
    // The second press comes while the ad is open and must not ask for another page.
    press(left());
    press(left());
    EXPECT_EQ(ads.interstitialPages, std::vector<std::string>{"Luck"});
    ads.closeInterstitial();

    const Node* ok = waitFor("btnOk");
    ASSERT_TRUE(ok);
    // This first tap may not hand out the prize: 1.2 seconds later the cell is still a lucky box.
    // The shot tried right after it must not start either.
    tap(ok);
    release(kStraightUp);
    runFor(1.2f);
    EXPECT_EQ(left()->getState(), MGameItemCell::kLuckyBox) << "the box was still opening";
    EXPECT_TRUE(launcher()->canShoot() && !game()->getShootBubble()) << "the dialog is modal";

    // The second tap closes the dialog and turns the cell into the prize, one to three pieces,
    // ready for use.
    tap(ok);
    runFor(0.5f);
    EXPECT_FALSE(find("btnOk"));
    EXPECT_THAT(left()->getItemId(), AnyOf(power::kRainbow, power::kQuake));
    EXPECT_THAT(count(left()->getItemId()), AnyOf(1, 2, 3));
    EXPECT_EQ(left()->getState(), MGameItemCell::kReady);
}

TEST_F(ItemBar, ALuckyBoxNeedsANetworkAndALevelToComeBackTo) {
    FakeAds ads;
    enter();
    ads.interstitialPages.clear();
    java.answer("IsNetwork", false);
    left()->onUseItemClick();
    EXPECT_TRUE(ads.interstitialPages.empty());

    java.answer("IsNetwork", true);
    // The ad is asked for in one level and closes in the next, so no box may open there.
    left()->onUseItemClick();
    enter();
    ads.closeInterstitial();
    EXPECT_FALSE(find("sbxLuckCell"));
}

TEST_F(ItemBar, ALuckyBoxStaysShutOnlyWhenTheLevelIsOver) {
    FakeAds ads;
    enter();
    left()->onUseItemClick();
    // The order of loss and ad decides: a level lost while the ad runs gets no box, although the
    // ad was watched to its end.
    GameCenterController::getInstance()->gameFailed();
    ads.closeInterstitial();
    EXPECT_FALSE(find("sbxLuckCell")) << "the level was lost during the ad";

    enter();
    left()->onUseItemClick();
    // Running out of shots during the ad is not yet a loss, so the box still opens. With no shots
    // before the press, as in the last part, the ad is not even asked for.
    game()->setStepNum(0);
    ads.closeInterstitial();
    EXPECT_TRUE(find("sbxLuckCell")) << "who has watched gets the box, and may win more shots";

    enter();
    ads.interstitialPages.clear();
    game()->setStepNum(0);
    left()->onUseItemClick();
    EXPECT_TRUE(ads.interstitialPages.empty()) << "no ad for a box without a shot to use it";
}

TEST_F(ItemBar, ThePropBoxLoadsAPowerBubbleAndFillsUpAgain) {
    // A small scene takes the place of the real one. Its fullend timeline calls onCallFunc by name
    // after 0.2 seconds, and the timelines 1 to 3 are made by the loop.
    putScene("PropBox", R"(<scene>
        <timeline name="fullend" length="0.5"> <callback at="0.2" name="onCallFunc"/> </timeline>
        <timeline for="i in 1..3" name="{i}" length="1"/>
        <Layer class="PropBox"> <Sprite name="spProgress" at="40 50"/> <Sprite name="flash"/> </Layer>
    </scene>)");
    enter();
    auto* box = SceneFile("PropBox").read<GamePowerPropBox>();
    screen::itemBar()->addChild(box);
    // The bar has no name in the scene, so it is found as the box's last child; a child added
    // after it would make this cast fail.
    const auto* bar = dynamic_cast<ProgressTimer*>(box->getChildren().back().get());

    box->onButtonClick2();
    // Shooting is blocked until the box has finished, so no shot can leave before the power bubble
    // is loaded.
    EXPECT_FALSE(launcher()->canShoot());
    runFor(1);
    EXPECT_TRUE(launcher()->canShoot());
    EXPECT_THAT(queueIds().front(), AnyOf(BubbleId::Rainbow, BubbleId::Fire, BubbleId::Snake));
    EXPECT_EQ(bar->getPercentage(), 0);

    auto* steps = GamePowerLuckController::getInstance();
    // Each of the first 15 steps adds a fifteenth, so step 6 gives 40 percent. Steps 16 and 17
    // show that a full bar stays at 100.
    for (int step = 1; step <= 17; ++step) {
        steps->addLuckBoxStepNum();
        EXPECT_NEAR(bar->getPercentage(), std::min(step, 15) * 100.0 / 15, 0.01);
    }
    EXPECT_EQ(steps->getLuckBoxStepNum(), 0);
}
