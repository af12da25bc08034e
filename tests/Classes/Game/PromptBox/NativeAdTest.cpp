/*
 * Checks the native ads that PromptBoxController shows: how content fills the layer, which events
 * are reported, and how the heart box gives lives back after a wait. Tests open a box through the
 * controller, move time with runFor, and then look at the nodes, the player's lives and the calls
 * recorded on the Java side. The heart box takes about 15 seconds, so the waits are chosen to end
 * shortly before and after that moment.
 */
#include "Classes/Game/Home/LifeValueNode2.h"
#include "Classes/Game/Home/Map/MTopBar.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "engine/base/Strings.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

class NativeAd : public MenuGame {
protected:
    /// "event index" of each report for the placement.
    std::vector<std::string> reports(const std::string& placement) const {
        std::vector<std::string> found;
        for (const java::Arguments& call : java.calls("callFacebookAdPos")) {
            // The calls carry event, index and placement in this order. Those for other placements
            // are left out.
            if (call[2].as<std::string>() == placement)
                found.push_back(format("%d %d", call[0].as<int>(), call[1].as<int>()));
        }
        return found;
    }

    void openHeartBox(int lives) {
        goToMapAt(2);
        MPlayerData::getInstance()->subLife(1);
        // subLife() changes the number of lives, so the wanted number is set after it.
        MPlayerData::getInstance()->setLife(lives);
        prompts->openHeartAdsTest2();
    }
    static int lives() { return MPlayerData::getInstance()->getLife(); }

    PromptBoxController* prompts = PromptBoxController::getController();
};

TEST_F(NativeAd, ShowsWhatItsContentHasAndKeepsThePlaceholdersForTheRest) {
    overlay.write("wide.png", pictureOf({"rrrr", "rrrr"}, 100));
    goToMapAt(2);
    // The empty action, the missing description and the cover without a file each have to leave
    // the placeholder in view. The icon is the one picture that can be loaded.
    prompts->openAdsLayer(R"({"title": "Kites", "action": "", "iconFile": "wide.png", "coverFile": "missing.png"})");
    EXPECT_EQ(textOf(find("MAdsLayer"), "titleTxt"), "Kites");
    EXPECT_NE(textOf(find("MAdsLayer"), "lbDec"), "");
    // The picture is twice as wide as it is high, so it has to be scaled until its width fills the
    // icon's node.
    EXPECT_FLOAT_EQ(find("mIconNode")->getChildren().back()->getBoundingBox().size.width,
                    find("mIconNode")->getContentSize().width);
    EXPECT_FALSE(find("controlSp2")->isVisible());
    EXPECT_TRUE(find("controlSp1")->isVisible());

    // Removes the first layer, so that the second begins with its placeholders and not with the
    // icon loaded before.
    prompts->closeAdsLayerFinish();
    prompts->openAdsLayer("{not json");
    EXPECT_TRUE(find("controlSp2")->isVisible());
}

TEST_F(NativeAd, ReportsItsLifeItsClicksAndItsBadge) {
    goToMapAt(2);
    // Drops the calls made on the way to the map, so that the reports begin with the opening of
    // this box.
    java.forgetCalls();
    prompts->openGameExitAdsLayer();
    runFor(1);
    tap({10, 10});
    tap(find("mTopNode"));
    tap(find("downLoadBtn"));

    // Returns the timeline that runs right after the tap: 1to2 unfolds the badge, 2to1 folds it,
    // and an empty name means that the tap started neither.
    const auto tapBadge = [&] {
        tap(find("btnAdChoices"));
        return timelineOf(find("sbxAdChoices"));
    };
    EXPECT_EQ(tapBadge(), "1to2");
    // Taps while the badge is still unfolding, which must not turn it back.
    tapBadge();
    runFor(1);
    EXPECT_EQ(tapBadge(), "");
    EXPECT_EQ(tapBadge(), "2to1");
    runFor(1);
    tapBadge();
    runFor(6);
    EXPECT_EQ(tapBadge(), "1to2") << "it has collapsed by itself";

    tap(find("closeBtn"));
    runFor(1);
    // There are more taps than reports, so repeated ones on the badge must not add entries.
    // ElementsAre checks the order too.
    EXPECT_THAT(reports("GameExit"), ElementsAre("0 0", "2 0", "2 0", "4 0", "1 0", "3 0"));
}

TEST_F(NativeAd, TheHeartBoxRefillsTheLivesAndOnlyThenLetsAPlayerWithoutAnyGo) {
    openHeartBox(0);
    runFor(8);
    EXPECT_EQ(timelineOf(find("HeartAdsTest2")->findDescendant("sbxFire")), "mars");
    // With no lives left, this early request must not close the box. The wait goes on, and the
    // lives arrive between 14.8 and 16.8 seconds after the opening.
    prompts->closeHeartAdsTest2();
    runFor(6.8f);
    EXPECT_EQ(lives(), 0);
    runFor(2);
    EXPECT_EQ(lives(), 5);
    tap(find("closeBtn"));
    runFor(1);
    EXPECT_FALSE(prompts->isHeartAdsTest2());
    EXPECT_THAT(reports("HeartFire"), ElementsAre("1 1"));
    EXPECT_THAT(java.calls("ShowAdForPosition"), ElementsAre(java::Arguments{"15"}));
}

TEST_F(NativeAd, FanningTriplesTheHeartBoxsSpeedButOnlyOnline) {
    openHeartBox(3);
    java.answer("IsNetwork", false);
    press(find("HeartAdsTest2"), "onFireClick");
    EXPECT_TRUE(prompts->isWarnLayer());
    java.answer("IsNetwork", true);
    // At triple speed 15 seconds shrink to 5, between the two checks at 4.8 and 5.2. Six presses
    // must not make it faster still.
    for (int i = 0; i < 6; ++i)
        press(find("HeartAdsTest2"), "onFireClick");
    runFor(4.8f);
    EXPECT_EQ(lives(), 3);
    runFor(0.4f);
    EXPECT_EQ(lives(), 5);
}

TEST_F(NativeAd, TheHeartBoxBorrowsASecondFormCounterAndGivesItBack) {
    // Has to be in place before the map is opened, since the top bar is built from it. The odd
    // position (5, 5) shows whether the counter returns to exactly where it was.
    putScene("MTopBar", R"(<Layer class="MTopBar">
        <Node name="Node_Hert" at="20 900"><KIVFile name="sbxLifeValue" file="LifeValueNode2" at="5 5"/></Node></Layer>)");
    openHeartBox(3);
    const LifeValueNode2* counter = screen::topBar()->getLifeValueNode2();
    EXPECT_EQ(counter->getParent(), find("HeartAdsTest2"));
    runFor(15.5f);
    EXPECT_EQ(textOf(counter, "lbLife"), "3") << "the fire is still on its way";
    // Closing during the fire's flight must not lose the lives: the counter has to show five and
    // go back to the top bar.
    prompts->closeHeartAdsTest2();
    runFor(1);
    EXPECT_EQ(textOf(counter, "lbLife"), "5");
    EXPECT_EQ(counter->getParent(), find("Node_Hert"));
    EXPECT_EQ(counter->getPosition(), Vec2(5, 5));
}

} // namespace
