#include "Classes/Game/Controller/GameModelController.h"
#include "Classes/Game/Controller/MPlayerData.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/MainLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/VqPlantformController.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/GorvanUserData.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace support;

namespace {

class WayIntoALevel : public MenuGame {
protected:
    static MLevelLayer* dialog() { return MapLevelController::getInstance()->getMLevelLayer(); }
    static MLevelLayer* offer(int level) {
        MapLevelController::getInstance()->openLevelLayer(level);
        return dialog();
    }
    static int clouds() { return std::ranges::count(screen::uiScene()->getChildren(), "OpenDance", &Node::getName); }

    /// Whether a new player in story mode gets from the title into level 0, and from there to the next level's dialog.
    void expectTheWholeWayOpen() {
        VqPlantformController::getInstance()->setHertPowerType(6);
        press(goToTitle()->getMainLayer(), "onStartClick");
        ASSERT_TRUE(runUntil(screen::gameScene));
        runFor(3);
        EXPECT_FALSE(screen::uiScene()->getChildByTag(128));
        TzSceneMng::getInstance()->openUIIslandScene();
        tick();
        returnFromLevel(0, 1);
        ASSERT_TRUE(runUntil(dialog));
        EXPECT_FALSE(screen::uiScene()->getChildByTag(1119));
        pressBack();
        EXPECT_TRUE(runUntil([] { return !dialog(); }));
    }
};

TEST_F(WayIntoALevel, IsOpenWithScreensThatLackEveryMemberAndTimeline) {
    for (const char* file : {"MainLayer", "OpenDance", "Story_0", "Story_0_1", "CloudEffect1", "MHomeLayer",
                             "MapItemLayer", "FlowerShow", "Map_UnLockAnim", "CurLevelEffect", "MLevelLayer"})
        putBareScene(file);
    expectTheWholeWayOpen();
}

TEST_F(WayIntoALevel, IsOpenWithoutTheFilesOfItsShows) {
    for (const std::string file : {"OpenDance", "Story_0", "Story_0_1", "CloudEffect", "CloudEffect1", "FlowerShow",
                                   "Map_UnLockAnim", "CurLevelEffect", "zhizhujuntuan", "Level01"})
        overlay.write(file + ".nimbrel", "\xff damaged");
    expectTheWholeWayOpen();
}

TEST_F(WayIntoALevel, DependsOnLivesNetworkAndMode) {
    goToMapAt(3);
    offer(3);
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
    VqPlantformController::getInstance()->setHertPowerType(6);
    press(dialog(), "onStartClick");
    press(dialog(), "onStartClick");
    EXPECT_EQ(clouds(), 1);
}

TEST_F(WayIntoALevel, IsClosedInPlaybackWithoutARecord) {
    goToMapAt(3);
    ScreenRecordController::getInstance()->setScreenRecordState(ScreenRecordState::Playback);
    EXPECT_TRUE(offer(3)->findDescendant("nodeScreenRecord")->isVisible());
    press(dialog(), "onStartClick");
    EXPECT_EQ(clouds(), 0);
    ScreenRecordController::getInstance()->setScreenRecordState(ScreenRecordState::Record);
    press(dialog(), "onStartClick");
    EXPECT_EQ(clouds(), 1);
}

TEST_F(WayIntoALevel, OffersTheLastLevelInPlaceOfOneBeyondIt) {
    goToMapAt(kLevels);
    EXPECT_EQ(textOf(offer(kLevels), "lbLevel"), "500");
    EXPECT_EQ(GorvanUserData::getInstance()->getCurLevel(), kLevels);
    EXPECT_EQ(textOf(offer(2), "lbLevel"), "500") << "one dialog at a time";
    EXPECT_EQ(GameModelController::getInstance()->getGameLevel(), kLevels - 1);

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
    for (const bool asking : {true, false}) {
        afterKey();
        EXPECT_EQ(PromptBoxController::getController()->isExitWarnBlock(), asking);
    }
}

TEST_F(WayIntoALevel, AsksForARatingAfterTenLateLevelsUntilItGetsAnAnswer) {
    goToMapAt(19);
    EvaluateController* rating = EvaluateController::getInstance();
    std::vector<int> askedAfter;
    for (int level = 19; level < 50; ++level) {
        returnFromLevel(level, 1);
        ASSERT_TRUE(runUntil([&] { return dialog() || rating->isOpen(); })) << level;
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

TEST_F(WayIntoALevel, OpensEveryLevelForTheConfiguredCornerCode) {
    overlay.write("TitleScreen.plist", "<plist><dict><key>developerCode</key><string>3124</string></dict></plist>");
    Node* title = goToTitle()->getMainLayer();
    const auto enter = [&](std::initializer_list<std::string> corners) {
        for (const std::string& corner : corners)
            press(title, "onSecretClick" + corner);
        return GameApplication::getIsLevelAllOpen();
    };
    EXPECT_FALSE(enter({"LeftBottom", "LeftTop", "LeftBottom", "RightTop", "RightBottom"}));
    EXPECT_TRUE(enter({"LeftTop", "LeftBottom", "RightTop", "RightBottom"}));
    EXPECT_TRUE(Settings::getInstance()->getBool("vexel_log_key"));
    EXPECT_TRUE(goToMap()->findDescendant("editLayer")->isVisible());
}

} // namespace
