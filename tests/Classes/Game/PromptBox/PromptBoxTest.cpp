/*
 * Drives the prompts through real scenes and judges them by three traces: the node in the scene
 * tree, the controller's open flag and the calls that the fake Java side records. The table of
 * kinds feeds the first three tests, each of which opens a prompt, lets time pass and looks again,
 * because opening and closing finish only after some frames. The remaining tests take one prompt
 * or rule each. The controllers are singletons, so a test first sets the counts and flags that it
 * depends on.
 */
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/AdPromptController.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/PromptBox/MAlertBox.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Scene/TzSceneMng.h"
#include "engine/base/NotificationCenter.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "tests/support/Classes/MenuGame.h"

using namespace engine;
using namespace support;
using Prompts = PromptBoxController;

namespace {

// One row of the table. The name of the prompt's node serves as the key by which the tests count
// and find it, and the member pointers let one loop drive prompts that have differently named
// methods.
struct Kind {
    const char* file;
    std::function<void(Prompts&)> open;
    void (Prompts::*close)();
    bool (Prompts::*isOpen)() const;
    // Chooses the scene on which the prompt is looked for, and also whether its open flag has to
    // fall when the level is left.
    bool inLevel;
};

const Kind kKinds[] = {
    {"WifiPrompt", [](Prompts& p) { p.openWarnLayer("text"); }, &Prompts::closeWarnLayer, &Prompts::isWarnLayer, true},
    {"MAdsLayer", [](Prompts& p) { p.openAdsLayer(""); }, &Prompts::closeAdsLayer, &Prompts::isAdsLayer, true},
    {"BackGameAd_0", &Prompts::openLoadingAdsLayer, &Prompts::closeLoadingAdsLayer, &Prompts::isLoadingAdsLayer, true},
    {"FBNativeAd_0", [](Prompts& p) { p.openFbGameOverAds("GameFinish1"); }, &Prompts::closeFbGameOverAds,
     &Prompts::isFbGameOverAds, true},
    {"ExitWarnBlock", &Prompts::OpenExitWarnBlock, &Prompts::closeExitWarnBlock, &Prompts::isExitWarnBlock, false},
    {"OutGameAd_0", &Prompts::openGameExitAdsLayer, &Prompts::closeGameExitAdsLayer, &Prompts::isGameExitAdsLayer,
     false},
    {"HeartAdsTest2", &Prompts::openHeartAdsTest2, &Prompts::closeHeartAdsTest2, &Prompts::isHeartAdsTest2, false},
};

class PromptBoxes : public MenuGame {
protected:
    // Works through the map's prompts before the level's, so that the level is entered once and
    // the map scene is still current for the first group.
    void expectEachToOpenOnceAndClose() {
        goToMapAt(2);
        for (const bool inLevel : {false, true}) {
            // The comma expression enters the level before its scene is fetched; the other way
            // round, the pointer would name a scene from before the entry.
            Node* scene = inLevel ? (enterLevel(2), screen::gameScene()) : screen::uiScene();
            for (const Kind& kind : kKinds) {
                if (kind.inLevel != inLevel)
                    continue;
                // The second request comes while the first prompt is still there, and must not add
                // another child of the same name.
                kind.open(prompts);
                kind.open(prompts);
                EXPECT_EQ(std::ranges::count(scene->getChildren(), kind.file, &Node::getName), 1) << kind.file;
                (prompts.*kind.close)();
                // Closing may take some frames, so the flag and the node are checked after a wait,
                // and both must be gone.
                runFor(1);
                EXPECT_FALSE((prompts.*kind.isOpen)() || find(kind.file)) << kind.file;
            }
        }
    }

    Prompts& prompts = *Prompts::getController();
};

TEST_F(PromptBoxes, OpenOnceAndClose) {
    expectEachToOpenOnceAndClose();
}

TEST_F(PromptBoxes, OpenOnceAndCloseWithoutMembersAndTimelines) {
    // The bare scenes have to be in place before the first prompt is opened; the expectations then
    // stay the same as with the full ones.
    for (const Kind& kind : kKinds)
        putBareScene(kind.file);
    expectEachToOpenOnceAndClose();
}

TEST_F(PromptBoxes, AreForgottenWithTheLevelThatTheyWereOn) {
    enterLevel(2);
    // Here the kinds that belong outside a level are opened in it too, to show that their flags
    // outlive the change of scene.
    for (const Kind& kind : kKinds)
        kind.open(prompts);
    TzSceneMng::getInstance()->openUIIslandScene();
    tick(2);
    for (const Kind& kind : kKinds)
        EXPECT_EQ((prompts.*kind.isOpen)(), !kind.inLevel) << kind.file;
}

TEST_F(PromptBoxes, TheExitQuestionEndsTheApp) {
    goToTitle();
    pressBack();
    // The question needs time to appear before its button can be found and tapped.
    runFor(1);
    tap(find("okBtn"));
    EXPECT_TRUE(Director::getInstance()->isEnding());
}

TEST_F(PromptBoxes, MoveTheBannerOutOfTheirWay) {
    goToMapAt(2);
    EvaluateController* rating = EvaluateController::getInstance();
    const auto expectPosition = [&](const char* position, const std::function<void()>& open) {
        // Forgetting the earlier calls makes the check strict: exactly one call, with this
        // position as its one argument.
        java.forgetCalls();
        open();
        runFor(0.2f);
        EXPECT_THAT(java.calls("SetBannerOffsetForPosition"), testing::ElementsAre(java::Arguments{position}));
    };
    expectPosition("102", [] { MapLevelController::getInstance()->openLevelLayer(1); });
    expectPosition("105", [] { AdPromptController::getInstance()->open(); });
    expectPosition("105", [=] { rating->open(true); });
    // Holds just the calls since the rating was opened, since the helper forgot the older ones. A
    // missing event would be found at the end of the list and fail the comparison.
    const std::vector<std::string> called = java.calledMethods();
    EXPECT_LT(std::ranges::find(called, "onEvent"), std::ranges::find(called, "SetBannerOffsetForPosition"))
        << "the rating is reported before it is shown";

    // None of the openings put the banner back; each of the two closings then does so once, which
    // gives 2.
    EXPECT_THAT(java.calls("SetBannerOffsetForLastPosition"), testing::IsEmpty());
    rating->closeEvaluateFinish();
    AdPromptController::getInstance()->close();
    EXPECT_EQ(java.calls("SetBannerOffsetForLastPosition").size(), 2u);
}

TEST_F(PromptBoxes, TwoQuickRequestsForHelpLeaveOnePrompt) {
    goToMapAt(2);
    AdPromptController* help = AdPromptController::getInstance();
    help->adPromptCount(3);
    // If both requests had made a prompt, the single tap below would leave one of them standing.
    help->open();
    help->open();
    runFor(1);
    tap(find("btnCloseAd"));
    runFor(1);
    EXPECT_FALSE(find("Hlep_Us"));
    EXPECT_EQ(help->getAdPromptCount(), 0);
    EXPECT_EQ(java.calls("CloseCurrentDayAd").size(), 1u);
}

TEST_F(PromptBoxes, AnAlertWaitsForItsAnswerAndReportsIt) {
    goToMapAt(2);
    std::vector<std::string> answers;
    // Both names write into one list, so an answer posted twice under different names would show
    // up as an extra entry.
    for (const char* name : {"asked", "m_notify_retryGame"}) {
        NotificationCenter::getInstance()->addObserver(screen::uiScene(), name, [&](const Notification& answer) {
            answers.push_back(answer.value["returnType"].asString());
        });
    }
    // One life has to be gone after both answers together, the refusal and the consent.
    const int lives = MPlayerData::getInstance()->getLife();
    for (const char* button : {"btnClose", "btnOk"}) {
        screen::uiScene()->addChild(MAlertBox::Layer(MAlertBox::kRetry, "Again?", "asked"), Prompts::kBoxZ);
        // The long wait shows that the box does not close by itself; the assertion also guards the
        // search inside it.
        runFor(2);
        ASSERT_TRUE(find("MAlertBox"));
        tap(find("MAlertBox")->findDescendant(button));
        runFor(1);
        EXPECT_FALSE(find("MAlertBox"));
    }
    EXPECT_THAT(answers, testing::ElementsAre("m_notify_close", "asked"));
    EXPECT_EQ(MPlayerData::getInstance()->getLife(), lives - 1);
}

TEST_F(PromptBoxes, TheLaunchAdIsDueAtFirstAndThenEveryFifteenthPlayOfALateLevel) {
    goToMapAt(15);
    returnFromLevel(15, 0);
    // 29 is no multiple of 15, so the prompt is due here just because the first-show flag is not
    // set yet. With the flag set, 29 is refused and the next play, 30, is due.
    prompts.setPlayTimes(29);
    EXPECT_TRUE(prompts.isAdsLayerShow());
    prompts.setIsFirstShow(true);
    EXPECT_FALSE(prompts.isAdsLayerShow());
    prompts.addPlayTimes();
    EXPECT_TRUE(prompts.isAdsLayerShow());

    // Coming back from level 14 leaves the count at 30. Had the play counted, 31 would not be due.
    returnFromLevel(14, 0);
    prompts.addPlayTimes();
    EXPECT_TRUE(prompts.isAdsLayerShow()) << "an early level does not count";
    // This switch overrides the count, which still stands at 30.
    prompts.setIsIsAdsLayerShow(false);
    EXPECT_FALSE(prompts.isAdsLayerShow());
}

TEST_F(PromptBoxes, ARunHasThreeGameOverAds) {
    enterLevel(7);
    java.answer("getCurIntervalLoginDay", 5);
    java.answer("isFacebookNativeRandomAd", false);
    EXPECT_FALSE(prompts.playFbAd(0));
    java.answer("isFacebookNativeRandomAd", true);
    EXPECT_FALSE(prompts.playFbAd(0)) << "not loaded";
    // One of the two refused requests has used up a turn, so two of the three are left: the loop
    // below gets two ads and a refusal.
    EXPECT_EQ(prompts.getFbGameOverCount(), 1);

    java.answer("isFacebookNativeAdLoaded", true);
    for (const bool left : {true, true, false}) {
        EXPECT_EQ(prompts.playFbAd(0.5f), left);
        runFor(1);
        EXPECT_EQ(find("FBNativeAd_1") != nullptr, left);
        // The ad is removed before the next request, so that the search in the next pass cannot
        // find the old one.
        prompts.closeFbGameOverAdsFinish();
    }
}

} // namespace
