/*
 * Builds the title screen inside a running game, taps its buttons and checks what the player sees
 * next. What it shows depends on settings and on TitleScreen.plist, so a test that changes these
 * either does so before it first goes to the title or has showAgain build the screen anew. FakeAds
 * and the openUrl hook stand in for the world outside, and PromptBoxController, Settings and
 * ScreenRecordController reveal the outcome.
 */
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MainLayer.h"
#include "Classes/Game/Home/Map/MapItemLayer.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "engine/base/Device.h"
#include "engine/files/Settings.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/MenuGame.h"
#include "tests/support/gorvan_sdk/FakeAds.h"

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

class TitleScreen : public MenuGame {
protected:
    /// Built anew, with its opening played.
    static void showAgain(MMainUsedScene* scene) {
        scene->openHomeLayerConfig();
        scene->returnLoadingLayer("open");
        runFor(1);
    }
};

TEST_F(TitleScreen, AsksWhetherToLeaveOnlyOnceTheAdHasClosed) {
    showAgain(goToTitle());
    FakeAds ads;
    tap(find("btnExit"));
    EXPECT_THAT(ads.interstitialPages, ElementsAre("Before"));
    // The question has to wait while the ad is open; closing the ad is what brings it up.
    EXPECT_FALSE(PromptBoxController::getController()->isExitWarnBlock());
    ads.closeInterstitial();
    EXPECT_TRUE(PromptBoxController::getController()->isExitWarnBlock());
}

TEST_F(TitleScreen, RemembersTheNewsDot) {
    // Each tap flips the mark, and the next round's new screen has to start from what that tap
    // left: shown, hidden by the first tap, shown again by the second.
    for (const bool shown : {true, false, true}) {
        showAgain(goToTitle());
        find("nodeNews")->setVisible(true);
        const Node* mark = find("dot")->getChildren().front();
        EXPECT_EQ(mark->isVisible(), shown);
        tap(find("btnDot"));
        tick(2);
        EXPECT_EQ(mark->isVisible(), !shown);
    }
}

TEST_F(TitleScreen, LinksToThePrivacyPolicyOnlyWhereThereIsOne) {
    overlay.write("TitleScreen.plist", "<plist><dict/></plist>");
    showAgain(goToTitle());
    EXPECT_FALSE(find("btnPrivacy")->isVisible());

    std::vector<std::string> opened;
    // The hook keeps a reference to a local vector, so it must not be called after this test has
    // ended.
    Device::current().openUrl = [&](const std::string& address) { opened.push_back(address); };
    overlay.write("TitleScreen.plist",
                  "<plist><dict><key>privacyPolicy</key><string>https://example.org/p</string></dict></plist>");
    showAgain(goToTitle());
    tap(find("btnPrivacy"));
    EXPECT_THAT(opened, ElementsAre("https://example.org/p"));
}

TEST_F(TitleScreen, OpensEveryLevelForTheConfiguredCornerCode) {
    // By the passing entry below, 3 is the left top corner, 1 the left bottom, 2 the right top and
    // 4 the right bottom.
    overlay.write("TitleScreen.plist", "<plist><dict><key>developerCode</key><string>3124</string></dict></plist>");
    Node* title = goToTitle()->getMainLayer();
    const auto enter = [&](std::initializer_list<std::string> corners) {
        for (const std::string& corner : corners)
            press(title, "onSecretClick" + corner);
        return GameApplication::getIsLevelAllOpen();
    };
    // The last four corners are the right code, but the extra one before them makes the entry
    // fail. The failed try must not spoil the next one on the same screen.
    EXPECT_FALSE(enter({"LeftBottom", "LeftTop", "LeftBottom", "RightTop", "RightBottom"}));
    EXPECT_TRUE(enter({"LeftTop", "LeftBottom", "RightTop", "RightBottom"}));
    EXPECT_TRUE(Settings::getInstance()->getBool("vexel_log_key"));
    EXPECT_TRUE(goToMap()->findDescendant("editLayer")->isVisible());
    EXPECT_TRUE(map()->getMapItemLabel(3)->isVisible()) << "the cell was placed before the code was entered";
}

TEST_F(TitleScreen, LetsADeveloperSwitchBetweenRecordingAndPlayback) {
    // The corner code sets this key too, so setting it directly gives the developer's view without
    // the taps.
    Settings::getInstance()->setBool("vexel_log_key", true);
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    goToTitle();
    // Starting from Record makes the result of the first tap certain: it has to switch to
    // playback.
    recorder->setScreenRecordState(ScreenRecordState::Record);
    showAgain(goToTitle());
    for (const bool playsBack : {true, false, true}) {
        tap(find("btnScreenRecordState"));
        EXPECT_EQ(recorder->isPlayingBack(), playsBack);
        EXPECT_EQ(titleOf("btnScreenRecordState"), playsBack ? "屏幕播放模式" : "屏幕录制模式");
    }
    EXPECT_TRUE(goToMap()->findDescendant("nodeAllUser")->isVisible());
}

} // namespace
