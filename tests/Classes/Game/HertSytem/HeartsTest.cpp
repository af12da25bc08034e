/*
 * Follows lives as they are lost by quitting a level and won back through the hearts dialog or the
 * lucky box. Quitting runs from the settings view to the confirmation dialog, then through an
 * interstitial ad, and only after that takes the life and leaves the level. Winning back runs from
 * the hearts dialog through AddHeartEffect to the player data. The tests drive the real dialogs by
 * button callbacks, taps and the back key, and FakeAds lets them choose when an ad closes.
 */
#include "Classes/AdController.h"
#include "Classes/Game/HertSytem/AddHeartEffect.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/GetText.h"
#include "tests/support/Classes/MenuGame.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

#include <set>

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

class Hearts : public MenuGame {
protected:
    static int lives() { return MPlayerData::getInstance()->getLife(); }

    // Opens the dialog directly, without the way through the settings view.
    Node* askToQuit() {
        hearts->openHertLayer(HertController::kOnGameScene);
        return find("HertLayer");
    }
    // Leaves the player with livesLeft lives, since taking one at zero does not go below zero:
    // askForHearts(4) ends at 4, so just one more fits.
    Node* askForHearts(int livesLeft) {
        MPlayerData::getInstance()->setLife(0);
        MPlayerData::getInstance()->subLife(1);
        MPlayerData::getInstance()->addLife(livesLeft);
        hearts->openHeartVideoLayer();
        return find("HeartVideoLayer");
    }

    HertController* hearts = HertController::getInstance();
};

// Both confirmations fall before the ad closes, yet one ad is shown, one life goes from 4 to 3 and
// one finished level is counted.
TEST_F(Hearts, QuittingCostsOneLifeHoweverOftenItIsConfirmed) {
    enterLevel(2);
    FakeAds ads;
    MPlayerData::getInstance()->setLife(4);
    MSettingController::getController()->openView();
    press(find("MSettingView"), "onResetClick");
    Node* dialog = waitFor("HertLayer");
    EXPECT_EQ(timelineOf(dialog), "open3");

    press(dialog, "onOkClick");
    press(dialog, "onOkClick");
    runFor(3);
    EXPECT_EQ(lives(), 4) << "not before the ad has closed";
    ads.closeInterstitial();
    runFor(0.1f);
    EXPECT_TRUE(hearts->isHertLayer()) << "it leaves with the level, beneath the clouds";
    EXPECT_TRUE(runUntil([] { return !screen::gameScene(); }));
    // The dialog goes with the old scene, which takes one more frame after the scene has changed.
    tick();
    EXPECT_FALSE(hearts->isHertLayer());
    EXPECT_EQ(lives(), 3);
    EXPECT_THAT(ads.interstitialPages, ElementsAre("Before"));
    EXPECT_EQ(AdController::getInstance()->getLevelFinishNum(), 1);
}

TEST_F(Hearts, ASlowDoubleClickOnQuitCostsNone) {
    enterLevel(2);
    MSettingController::getController()->openView();
    runFor(1);
    const Node* quit = find("MSettingView")->findDescendant("btnExit");
    // Worked out before the dialog covers the button, so that all three taps hit the same point.
    const Vec2 place = quit->convertToWorldSpace(quit->getContentSize().center());
    tap(place);
    ASSERT_TRUE(waitFor("HertLayer"));
    // A second tap this soon after the dialog appears must not confirm it, although its answer
    // button lies under the finger. The third tap, a second later, does.
    runFor(0.45f);
    tap(place);
    runFor(1);
    EXPECT_TRUE(hearts->isHertLayer());
    tap(place);
    EXPECT_TRUE(runUntil([] { return !screen::gameScene(); })) << "the answer lies where the first click was";
}

TEST_F(Hearts, OnlyARetryFindsTheLevelOfferedAgainAndWithTheLastLifeGoneItAsksForHearts) {
    // The retry has to come last, because the press after the loop needs the level dialog that
    // only a retry brings up. The empty string stands for no such dialog.
    for (const auto& [button, offered] : {std::pair{"onQuitClick", ""}, {"onResetClick", "2"}}) {
        enterLevel(2);
        MPlayerData::getInstance()->setLife(1);
        MSettingController::getController()->openView();
        press(find("MSettingView"), button);
        press(waitFor("HertLayer"), "onOkClick");
        EXPECT_TRUE(runUntil([] { return !screen::gameScene(); }));
        runFor(2);
        EXPECT_EQ(lives(), 0);
        EXPECT_EQ(find("MLevelLayer") ? textOf(find("MLevelLayer"), "lbLevel") : "", offered);
    }
    press(find("MLevelLayer"), "onStartClick");
    EXPECT_TRUE(waitFor("HeartVideoLayer"));
}

TEST_F(Hearts, AnAdThatDoesNotAnswerLeavesTheWayBackIntoTheLevel) {
    enterLevel(2);
    FakeAds ads;
    // With this count the ad is asked for under the page "After", where the first quitting test
    // gets "Before".
    AdController::getInstance()->setLevelFinishNum(3);
    const int before = lives();
    press(askToQuit(), "onOkClick");
    // The ad is still open here, so the back key withdraws a quit that was already confirmed.
    pressBack();
    EXPECT_TRUE(runUntil([&] { return !hearts->isHertLayer(); }));

    // The late close of the ad must find nothing left to do: the level stays and no life is taken.
    ads.closeInterstitial();
    runFor(3);
    EXPECT_TRUE(screen::gameScene());
    EXPECT_EQ(lives(), before);
    EXPECT_THAT(ads.interstitialPages, ElementsAre("After"));
}

// With no level to leave there is no ad or change of scene to wait for, so the dialog is gone
// without a single frame in between.
TEST_F(Hearts, TheQuitDialogGoesAtOnceWhereNoLevelRuns) {
    goToMapAt(2);
    hearts->openHertLayer(HertController::kOnUIScene);
    press(find("HertLayer"), "onOkClick");
    EXPECT_FALSE(hearts->isHertLayer());
}

TEST_F(Hearts, TheQuitDialogOpensAgainAfterItsLevelHasGoneWithIt) {
    enterLevel(2);
    ASSERT_TRUE(askToQuit());
    enterLevel(2);
    tick();
    // The dialog has already left with its scene. Closing it once more must do no harm and must
    // not keep a new one from opening.
    hearts->closeHertLayer();
    EXPECT_TRUE(askToQuit());
}

TEST_F(Hearts, AreGrantedByTheMainButtonOnlyAndArriveAtOnce) {
    goToMapAt(2);
    Node* dialog = askForHearts(0);
    EXPECT_EQ(textOf(dialog, "lbDesc"), GetText::Shared()->getStr("1108"));
    runFor(3.5f);
    // Three readings are accepted, so the test does not depend on the exact moment the countdown
    // starts.
    EXPECT_THAT(textOf(dialog, "lbSecond"), testing::AnyOf("56", "57", "58"));
    // Closing by this button grants nothing, even after a wait.
    press(dialog, "onCloseClick");
    runFor(4);
    EXPECT_EQ(lives(), 0);

    dialog = askForHearts(0);
    runFor(1);
    tap(dialog->findDescendant("sbxBtn"));
    ASSERT_TRUE(waitFor("AddHeartEffect"));
    // Stops at the first frame with a life in it, and by that same frame the effect must be gone.
    EXPECT_TRUE(runUntil([] { return lives() > 0; }));
    EXPECT_FALSE(find("AddHeartEffect"));
}

TEST_F(Hearts, TheBackKeyClosesTheirDialogAndNothingUnderIt) {
    const MHomeLayer* home = goToMapAt(2);
    for (const bool overLevelDialog : {false, true}) {
        // Opened first, so that the level dialog lies beneath the hearts dialog and would show if
        // the back key reached it too.
        if (overLevelDialog)
            MapLevelController::getInstance()->openLevelLayer(1);
        ASSERT_TRUE(askForHearts(0));
        pressBack();
        runFor(2);
        EXPECT_FALSE(hearts->isHeartVideoLayer());
        EXPECT_TRUE(home->isVisible());
        EXPECT_EQ(find("MLevelLayer") != nullptr, overLevelDialog);
    }
}

TEST_F(Hearts, TheChestOfTheTopBarLeadsToTheirLuckyBox) {
    const MHomeLayer* home = goToMapAt(2);
    // The chest is offered only while lives are short, so they are taken away first.
    MPlayerData::getInstance()->subLife(MPlayerData::kMaxLife);
    runFor(2);
    tap(find("btnLuckyBox"));
    runFor(2);
    // The back key must neither leave the map nor take away the box's button.
    pressBack();
    runFor(1);
    EXPECT_TRUE(home->isVisible());
    ASSERT_TRUE(find("btnOk"));
    tap(find("btnOk"));
    EXPECT_GT(lives(), 0);

    MPlayerData::getInstance()->setLife(MPlayerData::kMaxLife);
    EXPECT_FALSE(find("btnLuckyBox")->isShown()) << "its hearts would be lost";
}

TEST_F(Hearts, AreGrantedWithoutTheirShow) {
    // The bare scenes have to be in place before the dialogs load them.
    putBareScene("HeartVideoLayer");
    putBareScene("AddHeartEffect");
    goToMapAt(2);
    askForHearts(4);
    // The argument asks for the grant. From 4 lives the draw can only be one, which makes 5
    // certain.
    hearts->closeHeartVideoLayer(true);
    runFor(1);
    EXPECT_EQ(lives(), 5);
    EXPECT_FALSE(find("HeartVideoLayer") || find("AddHeartEffect"));
}

// The smallest draw is 1 and the number of different draws equals the lives that are short: five
// from 0, two from 3. At five lives nothing is short, yet the draw is still 1.
TEST_F(Hearts, AGrantGivesAtLeastOneAndAtMostThoseMissing) {
    launch();
    for (const auto& [have, most] : {std::pair{0, 5u}, {3, 2u}, {5, 1u}}) {
        MPlayerData::getInstance()->setLife(have);
        std::set<int> counts;
        for (int i = 0; i < 200; ++i)
            counts.insert(AddHeartEffect::drawCount());
        EXPECT_EQ(*counts.begin(), 1);
        EXPECT_EQ(counts.size(), most);
    }
}

} // namespace
