/*
 * Checks how a scene preloads the resources recorded for it: how its bar advances, when it reports
 * completion and what happens if it is gone by then. A derived scene notes each percentage the bar
 * really shows and counts completions. Files load on the task pool, but the scene hears of them
 * only in a later frame, so the tests first wait for the pool and then tick.
 */
#include "Classes/Game/Loading/LoadingLayer.h"
#include "Classes/Scene/MNorUIScene.h"
#include "engine/base/TaskPool.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Director.h"
#include "tests/support/Classes/RunningGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using namespace support;

namespace {

struct LoadingScene : MNorUIScene {
    void updateTimerProcess(const char* text, float percent) override {
        // The base class moves the bar first; only then is its percentage worth reading.
        MNorUIScene::updateTimerProcess(text, percent);
        auto* place = _loadingLayer->getSbxVarByName("loading_position");
        // The bar is the last child but one of its holder, so a change to the order of children
        // there breaks this reading.
        shown.push_back(dynamic_cast<ProgressTimer&>(*place->getChildren().rbegin()[1]).getPercentage());
    }
    // Counts the call and also returns true, since the count is never zero after the increment.
    bool initConfig() override { return ++completions; }

    std::vector<float> shown;
    int completions = 0;
};

struct Preloading : RunningGame {
    Preloading() { Director::getInstance()->replaceScene(scene); }

    static void finishLoads() {
        TaskPool::getInstance()->waitUntilIdle();
        tick(2);
    }

    // A weak pointer, so that the director alone keeps the scene alive and a test can see it go.
    WeakPtr<LoadingScene> scene = create<LoadingScene>();
};

} // namespace

TEST_F(Preloading, TheBarStepsOnceForEachNameWhetherItLoadsOrNot) {
    overlay.write("one.png", pictureOf({"r"}));
    scene->recordPlist("ui");
    // The name "ui" is recorded twice but counts once. Six records thus make five names, and each
    // moves the bar by 100 / 5 = 20, the two missing files included.
    scene->recordEffect("ui");
    scene->recordTexture("one.png");
    scene->recordEffect("cao.mp3");
    scene->recordBackgroundMusic("missing.mp3");
    scene->recordPlist("missing");
    scene->startLoading();
    EXPECT_THAT(scene->shown, IsEmpty());

    finishLoads();
    EXPECT_THAT(scene->shown, ElementsAre(20, 40, 60, 80, 100));
    EXPECT_EQ(scene->completions, 1);
    EXPECT_TRUE(SpriteFrameCache::getInstance()->isSpriteFramesWithFileLoaded("ui.plist"));
    EXPECT_TRUE(TextureCache::getInstance()->getTextureForKey("one.png"));

    scene->recordPlist("ui");
    scene->removeAllTexture();
    EXPECT_FALSE(SpriteFrameCache::getInstance()->isSpriteFramesWithFileLoaded("ui.plist"));
}

TEST_F(Preloading, WithNothingToLoadItEndsInTheNextFrame) {
    // Completion is not reported from within the call, even when there is nothing to wait for.
    scene->startLoading();
    EXPECT_EQ(scene->completions, 0);
    tick();
    EXPECT_EQ(scene->completions, 1);
}

TEST_F(Preloading, ASceneMayGoBeforeItsLoadsHaveFinished) {
    tick();
    scene->recordPlist("ui");
    scene->recordEffect("cao.mp3");
    scene->startLoading();
    // The loads are done but no frame has passed, so their reports are still waiting when the new
    // stage replaces the scene.
    TaskPool::getInstance()->waitUntilIdle();
    freshStage();
    EXPECT_FALSE(scene) << "nothing holds it, and the reports that have just come found it gone";
}
