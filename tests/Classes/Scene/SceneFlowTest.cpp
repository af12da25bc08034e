/*
 * Follows the player between title, map and levels, and checks what the changes of scene keep,
 * release and block. The scene manager starts a change, clouds close over the old scene, the
 * scenes are swapped behind them and the clouds open again; touches must be held back all the
 * while. Further tests cover loading screen, backdrops, lucky boxes, opening prompt, wide screens
 * and the reward for a watched video. Many checks depend on exact moments, which is why the
 * fixture supplies clouds of known length.
 */
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Loading/LoadingLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/GetText.h"
#include "engine/base/Device.h"
#include "engine/base/Strings.h"
#include "engine/input/EventListener.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/RunningGame.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using namespace support;

namespace {

struct SceneFlow : RunningGame {
    SceneFlow() {
        // Closing and opening take half a second each, so the swap comes at about 0.5 seconds and
        // the clouds are gone after about 1.
        putScene("OpenDance", R"(<scene><timeline name="in" length="0.5"/><timeline name="out" length="0.5"/>
                                 <Layer class="OpenDance"/></scene>)");
    }

    static Node* running() { return Director::getInstance()->getRunningScene(); }

    /// Whether a touch reaches what lies just below the clouds and the prompts.
    static bool touchesGetThrough() {
        bool touched = false;
        auto* listener = TouchListener::createBlocker();
        // The assignment is also the return value, so the probe claims the touch it has noted.
        listener->onBegan = [&](Touch*) { return touched = true; };
        auto* probe = Node::create();
        // The order of 9999 places the probe above the scene's content but beneath clouds and
        // prompts: if one of those takes the touch, the probe hears nothing.
        running()->addChild(probe, 9999);
        probe->addListener(listener);
        tap({1, 1});
        probe->removeFromParent();
        return touched;
    }

    static std::string textOf(const std::string& name) { return dynamic_cast<Label&>(*find(name)).getString(); }

    TzSceneMng& scenes = *TzSceneMng::getInstance();
    GameModelController& game = *GameModelController::getInstance();
};

} // namespace

TEST_F(SceneFlow, TheCloudsCarryThePlayerIntoALevelAndBack) {
    const WeakPtr<MHomeLayer> home = goToMap();
    bool homeActionRan = false;
    // The action needs one second of the map's own time. Only about half of that passes before the
    // swap, so it must still be waiting during the level and run after the return.
    home->scheduleOnce([&](float) { homeActionRan = true; }, 1, "waits out the level");
    game.newGameModel();
    game.setLevel(1);
    scenes.startScene(TzSceneMng::kTargetGame);
    // At 0.4 seconds the clouds are still closing over the map; at 0.7 the level is running behind
    // them; at 1.2 they have gone.
    runFor(0.4f);
    EXPECT_EQ(running(), scenes.getUIScene());
    EXPECT_FALSE(touchesGetThrough());
    runFor(0.3f);
    const WeakPtr<MNorGameScene> level = scenes.getGameScene();
    EXPECT_EQ(running(), level.get());
    EXPECT_FALSE(touchesGetThrough());
    runFor(0.5f);
    EXPECT_FALSE(find("OpenDance"));

    // Asking for the main game or returning to the foreground during a level must not replace that
    // level.
    scenes.startMainGame();
    app->applicationWillEnterForeground();
    EXPECT_EQ(scenes.getGameScene(), level.get());
    EXPECT_THAT(java.calls("SetIsGameMap"), ElementsAre(java::Arguments{false}));
    EXPECT_FALSE(homeActionRan);

    scenes.startScene(TzSceneMng::kTargetMap);
    runFor(1.2f);
    EXPECT_EQ(running(), scenes.getUIScene());
    EXPECT_EQ(scenes.getGameState(), TzSceneMng::kStateUI);
    // The weak pointer is empty only if nothing still holds the old level, whereas the map is the
    // same object as before.
    EXPECT_FALSE(level) << "a level leaves nothing behind";
    EXPECT_EQ(scenes.getUIScene()->getMHomeLayer(), home.get());
    EXPECT_TRUE(homeActionRan);
}

TEST_F(SceneFlow, NoTouchGetsThroughInAnyFrameOfTheCloudsButAllDoAfterwards) {
    goToMap();
    game.newGameModel();
    game.setLevel(1);
    for (const int target : {TzSceneMng::kTargetGame, TzSceneMng::kTargetMap}) {
        scenes.startScene(target);
        // Each frame is probed because a gap of a single frame, such as at the swap, would let a
        // touch through. The loop stops short of the clouds' end, and the time after it lets them
        // finish.
        for (int frame = 0; frame < 55; ++frame) {
            ASSERT_FALSE(touchesGetThrough()) << "frame " << frame;
            tick();
        }
        runFor(0.3f);
    }
    EXPECT_TRUE(touchesGetThrough());
}

TEST_F(SceneFlow, BrokenCloudsDoNotTrapThePlayer) {
    const LogCapture log;
    // These clouds have no timelines and so can never report that they have closed; the change of
    // scene must go ahead without them.
    putScene("OpenDance", R"(<Layer class="OpenDance"/>)");
    enterLevel(2);
    scenes.startScene(TzSceneMng::kTargetLevelDialog);
    tick();
    EXPECT_EQ(running(), scenes.getUIScene());
    EXPECT_FALSE(find("OpenDance"));
}

TEST_F(SceneFlow, EachCloudEffectHasItsOwnTipAndTheMiddleOneComesMostOften) {
    launch();
    for (const std::string file : {"CloudEffect2", "CloudEffect3", "CloudEffect4"})
        putScene(file, R"(<Layer class=")" + file + R"("><LabelTTF name="lb"/></Layer>)");
    std::map<std::string, int> shown;
    for (int draw = 0; draw < 200; ++draw) {
        const CreateBubbleItem* effect = scenes.randomAnim();
        ASSERT_TRUE(effect);
        // The key joins the effect's name with its tip, so a tip shown with the wrong effect adds
        // an entry and the comparison below fails.
        ++shown[effect->getName() + effect->getByName<Label>("lb")->getString()];
    }
    const auto* texts = GetText::Shared();
    // An even split of 200 draws would be about 67 each; the middle effect has to come out clearly
    // above that and the others not.
    EXPECT_THAT(shown, ElementsAre(Pair("CloudEffect2" + texts->getStr("1116"), Lt(70)),
                                   Pair("CloudEffect3" + texts->getStr("1118"), Gt(80)),
                                   Pair("CloudEffect4" + texts->getStr("1117"), Lt(70))));
}

TEST_F(SceneFlow, TheSharedLoadingScreenLastsUntilItIsDismissed) {
    goToTitle();
    const WeakPtr<LoadingLayer> screen = LoadingLayer::Show();
    // The screen has no parent yet, so surviving this frame shows that it is held elsewhere until
    // it is dismissed.
    tick();
    ASSERT_TRUE(screen);
    running()->addChild(LoadingLayer::Show());
    // The first pointer now runs in the scene, so the second call returned the same screen.
    EXPECT_TRUE(screen->isRunning());
    LoadingLayer::Dismiss();
    tick();
    EXPECT_FALSE(screen);
}

TEST_F(SceneFlow, BackdropPicturesAreStackedOnce) {
    MNorGameScene* scene = enterLevel(2);
    const int number = MapLevelController::getInstance()->getBgLevelType();
    overlay.write(format("_game_bg_%d_1.jpg", number), pictureOf({"g"}));
    overlay.write(format("_game_bg_%d.jpg", number), pictureOf({"b", "b"}));
    scene->updateBackgroundLayer();
    // Finds the layer by its child with tag 2, as nothing else identifies it here.
    const Node* pictures =
        *std::ranges::find_if(scene->getChildren(), [](Node* layer) { return layer->getChildByTag(2); });
    // A second update must not add the pictures again.
    scene->updateBackgroundLayer();
    ASSERT_EQ(pictures->getChildrenCount(), 2);
    // Each pixel of the tiny pictures covers 10 units. The one-pixel picture lies at the bottom,
    // the two-pixel one starts on its upper edge at 10, and both are centred on x = 320.
    EXPECT_EQ(pictures->getChildByTag(2)->getBoundingBox(), Rect(315, 0, 10, 10));
    EXPECT_EQ(pictures->getChildByTag(1)->getBoundingBox(), Rect(315, 10, 10, 20));
}

TEST_F(SceneFlow, TheTitleComesBackOverTheSameMap) {
    MHomeLayer* home = goToMap();
    MMainUsedScene* scene = scenes.getUIScene();
    EXPECT_FALSE(scene->getMainLayer());
    scene->returnLoadingLayer();
    EXPECT_TRUE(scene->getMainLayer() && !home->isVisible());

    scenes.startMainGame();
    tick();
    // Opening the map from the title removes the title and shows the same map layer that was
    // hidden.
    scenes.openUIIslandScene();
    EXPECT_TRUE(!scene->getMainLayer() && home->isVisible());
}

TEST_F(SceneFlow, LeavingALevelSettlesTheLuckyBoxesFromTheFortiethOn) {
    goToMap();
    auto& boxes = *GamePowerLuckController::getInstance();
    // Levels count from 0, so 39 is the fortieth. Leaving 38 adds nothing, and each leaving of 39
    // raises the count of ignored offers by one.
    for (const auto& [level, ignored] : {std::pair(38, 0), {39, 1}, {39, 2}}) {
        game.setLevel(level);
        scenes.openUIIslandScene();
        EXPECT_EQ(boxes.getNotKeepClick(), ignored);
    }
    boxes.setIsPlayerOpenBox(true);
    // Once the player has opened a box, the count returns to 0. The mark that says so stays while
    // boxes are left and is cleared when there are none.
    for (const int boxesLeft : {1, 0}) {
        boxes.addOpenBoxTime(boxesLeft);
        scenes.openUILevelScene(0);
        EXPECT_EQ(boxes.getNotKeepClick(), 0);
        EXPECT_EQ(boxes.getIsPlayerOpenBox(), boxesLeft > 0);
    }
}

TEST_F(SceneFlow, ALevelOpensWithItsGoalAndThenClearsTheWay) {
    enterLevel(2);
    const WeakPtr<Node> prompt = waitFor("lbDec");
    ASSERT_TRUE(prompt);
    EXPECT_THAT(textOf("lbDec"), AnyOf(GetText::Shared()->getStr("1119"), GetText::Shared()->getStr("1201")));
    EXPECT_GT(std::stoi(textOf("lbDiamond")), 0);
    // The opening prompt is still up, so the second one is refused with 0.
    EXPECT_EQ(scenes.getGameScene()->showReadyGo(), 0) << "one prompt at a time";
    EXPECT_TRUE(runUntil([&] { return !prompt; }, 5));
    EXPECT_TRUE(touchesGetThrough());
}

TEST_F(SceneFlow, AWideScreenGetsStripsAndShakesBackIntoPlace) {
    // The size has to be set before the level is built, since board and strips are laid out for
    // it.
    Device::current().displaySize = {640, 853};
    MNorGameScene* scene = enterLevel(2);
    const Rect board = scene->getGameWrapperLayer()->getBoundingBox();
    EXPECT_NEAR(board.minX(), 79.7, 0.1);
    // The strips, tagged 100 and 101, must meet the board's edges exactly, leaving neither gap nor
    // overlap.
    EXPECT_NEAR(scene->getChildByTag(100)->getBoundingBox().maxX(), board.minX(), 0.01);
    EXPECT_NEAR(scene->getChildByTag(101)->getBoundingBox().minX(), board.maxX(), 0.01);

    for (int shake = 0; shake < 2; ++shake) {
        scene->shakeScreen();
        runFor(0.1f);
        EXPECT_NE(scene->getGameWrapperLayer()->getBoundingBox(), board);
        // The second shake starts while the board is displaced. It must still come to rest at the
        // original place, and the repeated round shows that no offset adds up.
        scene->shakeScreen();
        runFor(0.25f);
        EXPECT_EQ(scene->getGameWrapperLayer()->getBoundingBox(), board);
    }
}

TEST_F(SceneFlow, AWatchedVideoPaysTenShotsAfterItsShow) {
    enterLevel(2);
    // Gives the opening prompt time to go, so that the blocked touches below are due to the
    // reward.
    runFor(8);
    const int shots = game.getStepNum();
    java::callNative("nativeOnVideoFinishCallBack", {""});
    const WeakPtr<Node> label = waitFor("font1", 0.5f);
    ASSERT_TRUE(label);
    EXPECT_EQ(textOf("font1"), "+10");
    EXPECT_FALSE(touchesGetThrough());
    // The shots are not credited while the show runs, only once its label has gone.
    EXPECT_EQ(game.getStepNum(), shots);

    ASSERT_TRUE(runUntil([&] { return !label; }, 5));
    EXPECT_EQ(game.getStepNum(), shots + 10);
    EXPECT_EQ(GameCenterController::getInstance()->getGameStatus(), GameCenterController::GameStatus::Resumed);
}

TEST_F(SceneFlow, AWatchedVideoPaysAlsoWithoutAShow) {
    const LogCapture log;
    // An empty node leaves nothing to play, so the shots have to be credited without waiting for a
    // show to end, on the map as well as in a level.
    putScene("AddBubbleEffect", "<Node/>");
    goToMap();
    for (const bool inLevel : {false, true}) {
        if (inLevel)
            enterLevel(2);
        const int shots = game.getStepNum();
        java::callNative("nativeOnVideoFinishCallBack", {""});
        runFor(0.2f);
        EXPECT_EQ(game.getStepNum(), shots + 10);
    }
}
