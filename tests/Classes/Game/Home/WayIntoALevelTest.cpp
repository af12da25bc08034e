/*
 * Plays the ways from the title and the map through a level's dialog into the level, and back
 * again with the back key. MapLevelController holds the dialog, and an accepted start puts a node
 * named OpenDance into the UI scene, so tests open the dialog with offer(), press or tap its start
 * button and count those nodes with clouds(). Time is moved by runFor, tick and runUntil, which
 * lets a tap fall at a chosen moment of the dialog's opening. Levels count from 0 in calls and
 * from 1 on the screen, so offer(3) concerns the player's level 4.
 */
#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/MainLayer.h"
#include "Classes/Game/Home/Map/MapItemLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/AdPromptController.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/VqPlantformController.h"
#include "engine/input/EventDispatcher.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace support;

namespace {

class WayIntoALevel : public MenuGame {
protected:
    // Null while no dialog is open, which is why tests also use it as a condition to wait for.
    static MLevelLayer* dialog() { return MapLevelController::getInstance()->getMLevelLayer(); }
    static MLevelLayer* offer(int level) {
        MapLevelController::getInstance()->openLevelLayer(level);
        return dialog();
    }
    // 0 means that no start was accepted, and 1 also rules out that two presses started the level
    // twice.
    static int clouds() { return std::ranges::count(screen::uiScene()->getChildren(), "OpenDance", &Node::getName); }

    static Vec2 levelOnScreen(int level) { return map()->convertToWorldSpace(map()->getOffsetByLevel(level)); }
    static void putStartAt(Vec2 place) {
        const Node* start = find("btnStart");
        // Moves the whole dialog so that the centre of its start button lands on the place. This
        // works while the dialog stands at (0, 0): with the centre at (200, 300) and the place at
        // (250, 500), the dialog goes to (50, 200) and takes the button along.
        dialog()->setPosition(place - start->convertToWorldSpace(start->getContentSize().center()));
    }

    static std::string recordOfLevel4(ScreenRecordController::Result result) {
        ScreenRecordController* recorder = ScreenRecordController::getInstance();
        // levelEnd closes the record that levelStart opened and returns it as text, so the two
        // calls belong together in this order. Nothing is played between them.
        recorder->levelStart(MapLevelController::getInstance()->getGameLevelType(), 4);
        return recorder->levelEnd(result);
    }

    /// Whether a new player in story mode gets from the title into level 0, and from there to the next level's dialog.
    void expectTheWholeWayOpen() {
        VqPlantformController::getInstance()->setHertPowerType(6);
        press(goToTitle()->getMainLayer(), "onStartClick");
        // A failed ASSERT leaves just this helper, not the test that called it, so a test should
        // have nothing after the call that relies on its success.
        ASSERT_TRUE(runUntil(screen::gameScene));
        runFor(3);
        EXPECT_FALSE(screen::uiScene()->getChildByTag(128));
        // The map is opened directly instead of playing level 0 to its end, and gets one frame
        // before the level's result arrives.
        TzSceneMng::getInstance()->openUIIslandScene();
        tick();
        returnFromLevel(0, 1);
        ASSERT_TRUE(runUntil(dialog));
        // This is the tag by which a later test recognises that the screen is locked. It must be
        // gone once the dialog is up.
        EXPECT_FALSE(screen::uiScene()->getChildByTag(1119));
        pressBack();
        EXPECT_TRUE(runUntil([] { return !dialog(); }));
    }
};

TEST_F(WayIntoALevel, IsOpenWithScreensThatLackEveryMemberAndTimeline) {
    // These include the screens that the player has to press on, so their code has to cope with
    // lookups that find nothing.
    for (const char* file : {"MainLayer", "OpenDance", "Story_0", "Story_0_1", "CloudEffect1", "MHomeLayer",
                             "MapItemLayer", "FlowerShow", "Map_UnLockAnim", "CurLevelEffect", "MLevelLayer"})
        putBareScene(file);
    expectTheWholeWayOpen();
}

TEST_F(WayIntoALevel, IsOpenWithoutTheFilesOfItsShows) {
    // Each of these files becomes a single empty node. MainLayer, MHomeLayer, MapItemLayer and
    // MLevelLayer are left out, since here the screens themselves stay whole and just the shows
    // around them are missing.
    for (const std::string file : {"OpenDance", "Story_0", "Story_0_1", "CloudEffect", "CloudEffect1", "FlowerShow",
                                   "Map_UnLockAnim", "CurLevelEffect", "zhizhujuntuan", "Level01"})
        putScene(file, "<Node/>");
    expectTheWholeWayOpen();
}

TEST_F(WayIntoALevel, DependsOnLivesNetworkAndMode) {
    goToMapAt(3);
    offer(3);
    // Without lives the outcome depends on the network: offline there is a warning, online the
    // offer of a video for hearts. Neither starts the level, and the same dialog stays usable for
    // the next try.
    MPlayerData::getInstance()->setLife(0);
    java.answer("IsNetwork", false);
    press(dialog(), "onStartClick");
    EXPECT_TRUE(PromptBoxController::getController()->isWarnLayer());
    EXPECT_FALSE(HertController::getInstance()->isHeartVideoLayer());

    java.answer("IsNetwork", true);
    press(dialog(), "onStartClick");
    EXPECT_TRUE(HertController::getInstance()->isHeartVideoLayer());
    EXPECT_EQ(clouds(), 0);

    java.answer("IsNetwork", false);
    // With this type the start needs neither lives nor network, though both are still lacking
    // here.
    VqPlantformController::getInstance()->setHertPowerType(6);
    press(dialog(), "onStartClick");
    // The second press comes before any frame has passed and must not start the level again.
    press(dialog(), "onStartClick");
    EXPECT_EQ(clouds(), 1);
}

TEST_F(WayIntoALevel, IsClosedInPlaybackWithoutARecord) {
    goToMapAt(3);
    ScreenRecordController::getInstance()->setScreenRecordState(ScreenRecordState::Playback);
    EXPECT_TRUE(offer(3)->findDescendant("nodeScreenRecord")->isVisible());
    press(dialog(), "onStartClick");
    EXPECT_EQ(clouds(), 0);
    // The refused start must leave the dialog usable: the same one starts the level as soon as
    // playback is off.
    ScreenRecordController::getInstance()->setScreenRecordState(ScreenRecordState::Record);
    press(dialog(), "onStartClick");
    EXPECT_EQ(clouds(), 1);
}

TEST_F(WayIntoALevel, StartsNoLevelUnseenByADoubleClickOnTheMap) {
    goToMapAt(3);
    offer(3);
    // The count is taken right after the tap. At 0.3 seconds the dialog is still too new to start
    // a level at once; at 0.6 there has to be exactly one start, even if the early tap was kept
    // and took effect in between.
    for (const int started : {0, 1}) {
        runFor(0.3f);
        tap(find("btnStart"));
        EXPECT_EQ(clouds(), started);
    }
}

TEST_F(WayIntoALevel, AnEarlyTapOnStartCountsOnceTheDialogStandsUnlessItIsADoubleClick) {
    goToMapAt(3);
    const Vec2 level = levelOnScreen(3);
    // The double click comes first because it starts nothing, so the count is still 0 when the
    // second round begins.
    for (const bool isDoubleClick : {true, false}) {
        tap(level);
        ASSERT_TRUE(dialog());
        runFor(0.2f);
        // With no offset the start button lies exactly where the level was tapped, so the second
        // tap counts as part of a double click and is dropped. With the button 48 higher, the tap
        // lands elsewhere and is taken as meant for Start.
        putStartAt(level + Vec2(0, isDoubleClick ? 0 : 48));
        tap(find("btnStart"));
        EXPECT_EQ(clouds(), 0);
        // Together with the 0.2 seconds above, this takes the dialog past the time when it accepts
        // a start.
        runFor(0.4f);
        EXPECT_EQ(clouds(), isDoubleClick ? 0 : 1);
        // Removes the dialog so that the next round's tap reaches the level on the map and opens a
        // new one.
        MapLevelController::getInstance()->closeLevelLayerFinished();
    }
}

TEST_F(WayIntoALevel, AnEarlyTapCountsOverTheLevelsButtonWhenTheDialogHasOpenedByItself) {
    goToMapAt(3);
    // No tap on the map opened this dialog, so a tap at the level's place cannot be the second
    // half of a double click and has to count.
    offer(3);
    runFor(0.2f);
    putStartAt(levelOnScreen(3)); // As on a tall display.
    tap(find("btnStart"));
    runFor(0.6f);
    EXPECT_EQ(clouds(), 1);
}

TEST_F(WayIntoALevel, ReplaysTheRecordThatATesterStepsTo) {
    goToMapAt(3);
    // The file name carries the player's number 4 for the level that offer(3) opens. The won
    // record comes first and the failed one second, which the steps below rely on.
    overlay.write("gameVideo_level_4.plist", "<plist><array><string>" + recordOfLevel4(ScreenRecordController::kWon) +
                                                 "</string><string>" + recordOfLevel4(ScreenRecordController::kFailed) +
                                                 "</string></array></plist>");
    ScreenRecordController::getInstance()->setScreenRecordState(ScreenRecordState::Playback);
    press(offer(3), "onLoadStartClick");
    EXPECT_EQ(textOf(dialog(), "lbCurUser"), "当前玩家:(1,2)");
    press(dialog(), "onLastStartClick");
    EXPECT_EQ(clouds(), 0) << "none before the first";

    // Two clicks lead to the mode for failed players, whose title is checked next.
    press(dialog(), "onRecordTypeClick");
    press(dialog(), "onRecordTypeClick");
    EXPECT_EQ(titleOf("btnRecordType"), "失败玩家模式");
    press(dialog(), "onNextStartClick");
    // The position still counts both records: the failed one is the second of two, not the first
    // of one. Stepping to it also starts the level, as the last check shows.
    EXPECT_EQ(textOf(dialog(), "lbCurUser"), "当前玩家:(2,2)");
    EXPECT_TRUE(runUntil(screen::gameScene));
}

TEST_F(WayIntoALevel, LeadsToTheLevelThatThePlayerChoseWhileTheMarkerWasWalking) {
    goToMapAt(3);
    returnFromLevel(3, 1);
    const auto isLocked = [] { return screen::uiScene()->getChildByTag(1119) != nullptr; };
    // Waits for the lock to appear and then to go. Checking just for its absence could succeed
    // before the lock had been set at all.
    ASSERT_TRUE(runUntil(isLocked) && runUntil(std::not_fn(isLocked)));
    runFor(0.4f);
    press(offer(1), "onStartClick");
    ASSERT_TRUE(runUntil(screen::gameScene));
    EXPECT_EQ(GameModelController::getInstance()->getGameLevel(), 1);
    // The marker's walk normally ends by opening a dialog. That must not happen once the player
    // has chosen another level.
    EXPECT_FALSE(dialog());
}

TEST_F(WayIntoALevel, OffersTheLastLevelInPlaceOfOneBeyondIt) {
    // Levels run from 0 to kLevels - 1, so kLevels is one too many and is replaced by the last
    // one, which the screen calls 500.
    goToMapAt(kLevels);
    EXPECT_EQ(textOf(offer(kLevels), "lbLevel"), "500");
    EXPECT_EQ(GorvanUserData::getInstance()->getCurLevel(), kLevels);
    // A dialog is already open, so this request is ignored and the last level remains the chosen
    // one.
    EXPECT_EQ(textOf(offer(2), "lbLevel"), "500") << "one dialog at a time";
    EXPECT_EQ(GameModelController::getInstance()->getGameLevel(), kLevels - 1);

    // The pairs lie at the edges of the ranges: 16 and 17 part backdrops 1 and 2, 46 and 47 part 3
    // and 4, and after 61 the backdrops begin again with 1.
    for (const auto& [level, backdrop] : {std::pair{16, 1}, {17, 2}, {46, 3}, {47, 4}, {61, 4}, {62, 1}}) {
        GameModelController::getInstance()->setLevel(level);
        EXPECT_EQ(MapLevelController::getInstance()->getBgLevelType(), backdrop) << level;
    }
}

TEST_F(WayIntoALevel, LeadsBackOneScreenAKey) {
    const MHomeLayer* home = goToMapAt(3);
    const auto afterKey = [] {
        pressBack();
        runFor(1);
    };
    offer(3);
    afterKey();
    EXPECT_FALSE(dialog());
    MSettingController::getController()->openViewUI();
    afterKey();
    EXPECT_TRUE(home->isVisible());

    MSettingController::getController()->closeViewUIFinish();
    afterKey();
    EXPECT_TRUE(goToTitle()->getMainLayer());
    // On the title the first key brings up the question whether to leave, and the second takes it
    // away.
    for (const bool asking : {true, false}) {
        afterKey();
        EXPECT_EQ(PromptBoxController::getController()->isExitWarnBlock(), asking);
    }
}

TEST_F(WayIntoALevel, KeysForTypingLeadNowhere) {
    const auto type = [] {
        for (const KeyCode key : {KeyCode::Enter, KeyCode::UpArrow, KeyCode::Backspace}) {
            EventDispatcher::getInstance()->keyPressed(key);
            EventDispatcher::getInstance()->keyReleased(key);
        }
        runFor(1);
    };
    goToTitle();
    type();
    EXPECT_FALSE(PromptBoxController::getController()->isExitWarnBlock());
    const MHomeLayer* home = goToMapAt(2);
    type();
    EXPECT_TRUE(home->isVisible());
    offer(1);
    type();
    EXPECT_TRUE(dialog());
    // A release without a press is enough, so the game acts when the key comes up.
    EventDispatcher::getInstance()->keyReleased(KeyCode::Menu);
    runFor(1);
    EXPECT_FALSE(dialog()) << "phones send this one";
}

TEST_F(WayIntoALevel, AnyPanelOverTheMapTakesTheKey) {
    const MHomeLayer* home = goToMapAt(3);
    const struct {
        const char* name;
        // Whether the key closes the panel. Where this is false, the panel stays open but must
        // still keep the key from reaching the map.
        bool closes;
        std::function<void()> open;
    } panels[] = {
        {"SaveSignIn", true, [] { screen::showSignIn(); }},
        {"SaveRestart", false, [] { SaveProgressModule::getInstance()->openRestartPanel(); }},
        {"WifiPrompt", false, [] { PromptBoxController::getController()->openWarnLayer("warning"); }},
        {"BackGameAd_0", false, [] { PromptBoxController::getController()->openLoadingAdsLayer(); }},
        {"Hlep_Us", false, [] { AdPromptController::getInstance()->open(); }},
        {"MLevelLayer", false,
         [] {
             offer(3);
             PromptBoxController::getController()->openLoadingAdsLayer(); // Over the level's dialog.
         }},
    };
    for (const auto& panel : panels) {
        panel.open();
        runFor(0.5f);
        EXPECT_TRUE(find(panel.name)) << panel.name;
        pressBack();
        runFor(0.5f);
        EXPECT_TRUE(home->isVisible()) << panel.name;
        EXPECT_EQ(!find(panel.name), panel.closes) << panel.name;
        // The loop runs over a copy of the list, since removing a node changes the scene's own.
        // Everything but the map goes, so that the next panel is the only thing over it.
        for (const auto nodes = screen::uiScene()->getChildren(); Node * node : nodes)
            if (node != home)
                node->removeFromParent();
    }
    // With no panel left the same key does leave the map, which shows that it was the panels that
    // held it back.
    pressBack();
    EXPECT_FALSE(home->isVisible());
}

TEST_F(WayIntoALevel, TheSpidersThatStayOnTheMapLeaveItTheKey) {
    VqPlantformController::getInstance()->setHertPowerType(6);
    const MHomeLayer* home = goToMapAt(0);
    returnFromLevel(0, 1);
    ASSERT_TRUE(runUntil(dialog));
    EXPECT_TRUE(find("zhizhujuntuan"));
    // The first key closes the dialog. The second has to reach the map although the spiders are
    // still children of the scene.
    pressBack();
    runFor(1);
    pressBack();
    runFor(1);
    EXPECT_FALSE(home->isVisible());
}

TEST_F(WayIntoALevel, AsksForARatingAfterTenLateLevelsUntilItGetsAnAnswer) {
    goToMapAt(19);
    SaveProgressModule::getInstance()->loginGoogle(); // Else level 50 would stop to invite that.
    EvaluateController* rating = EvaluateController::getInstance();
    std::vector<int> askedAfter;
    // Runs up to 49, where the next question would be due after those at 29 and 39. None comes,
    // because the second one got an answer while the first was merely closed.
    for (int level = 19; level < 50; ++level) {
        returnFromLevel(level, 1);
        ASSERT_TRUE(runUntil([&] { return dialog() || rating->isOpen(); })) << level;
        // Clears the dialog before the next return, so that the wait above cannot be satisfied by
        // an old one.
        MapLevelController::getInstance()->closeLevelLayerFinished();
        if (rating->isOpen()) {
            askedAfter.push_back(level);
            press(find("EvaluateLayer"), askedAfter.size() == 1 ? "onCloseClick" : "onUnlikeClick");
            runFor(1);
        }
    }
    EXPECT_THAT(askedAfter, testing::ElementsAre(29, 39));
    EXPECT_THAT(events(), testing::IsSupersetOf({"EvaluateOpenMap", "EvaluateClose_map", "EvaluateUnLike_Map"}));
    EXPECT_EQ(java.calls("ShowEvaluateGame").size(), 1u);
}

} // namespace
