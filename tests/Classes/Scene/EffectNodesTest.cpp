/*
 * Checks four visual nodes on a bare stage, without the game: a gradient fade, a motion streak, a
 * particle system with random pictures and a progress bar. Each test creates its node with
 * generated frames, lets frames or seconds pass and reads the node's state. They share nothing but
 * the scene-file support, which supplies the stage and the pictures.
 */
#include "Classes/Effects/CustomMotionStreak.h"
#include "Classes/Effects/CustomParticle_RandomTexture.h"
#include "Classes/Effects/GradFadeIn.h"
#include "Classes/Scene/ProgressBar.h"
#include "engine/draw/LayerGradient.h"
#include "engine/render/SpriteFrame.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

TEST(EffectNodes, AGradientsStartFadesAway) {
    const SceneFiles files;
    auto* gradient = create<LayerGradient>();
    files.stage->addChild(gradient);
    // A copy is run instead of the action itself, so the test also shows that cloning keeps the
    // duration.
    gradient->runAction(GradFadeIn::create(2)->clone());
    tick();
    EXPECT_EQ(gradient->getStartOpacity(), 100);
    runFor(1);
    // Half of the two seconds has passed, so half of the starting 100 is left. The end colour's
    // opacity stays at 255 throughout.
    EXPECT_NEAR(gradient->getStartOpacity(), 50, 1);
    runFor(1.1f);
    EXPECT_EQ(gradient->getStartOpacity(), 0);
    EXPECT_EQ(gradient->getEndOpacity(), 255);
}

TEST(EffectNodes, AFinishedStreakFadesOutWhileItMoves) {
    const SceneFiles files;
    auto* streak = CustomMotionStreak::create(0.5f, 1, 4, Color3B::white(), files.addFrame("dot.png")->getTexture());
    files.stage->addChild(streak);
    float x = 0;
    // Moves the streak 5 units a frame for 40 frames, 200 in all, and returns how many points it
    // then has. x lives outside, so later calls carry on from where the last one stopped.
    const auto pointsAfterMoving = [&] {
        for (int frame = 0; frame < 40; ++frame, tick())
            streak->setPosition(x += 5, 0);
        return streak->getPointCount();
    };
    EXPECT_GT(pointsAfterMoving(), 20u);
    streak->setIsFinish(true);
    // A finished streak takes no new points although it still moves, and the old ones fade until
    // none is left.
    EXPECT_EQ(pointsAfterMoving(), 0u);
    streak->reset();
    EXPECT_GT(pointsAfterMoving(), 20u);
}

TEST(EffectNodes, BubbleParticlesReuseTheirSpritesUnfaded) {
    const SceneFiles files;
    for (int color = 0; color < 7; ++color)
        files.addFrame("_ball_" + std::to_string(color) + ".png");
    auto* system = CustomParticle_RandomTexture::create();
    // Every particle lives exactly one second. Emitting 200 a second for 0.2 seconds gives about
    // 40, all still alive at 0.5 seconds and all gone at 1.5, when the next burst begins.
    system->config().life = {1, 0};
    system->config().duration = 0.2f;
    system->config().emissionRate = 200;
    files.stage->addChild(system);

    for (int burst = 0; burst < 2; ++burst) {
        system->resetSystem();
        runFor(0.5f);
        int shown = 0;
        std::set<std::string> frames;
        for (Node* child : system->getChildren()) {
            // Only visible sprites at full opacity count. In the second burst this fails if a
            // reused sprite keeps the faded look it died with.
            shown += child->isVisible() && child->getOpacity() == 255;
            frames.insert(dynamic_cast<Sprite&>(*child).getSpriteFrame()->getName());
        }
        EXPECT_GT(shown, 30);
        EXPECT_EQ(shown, system->getParticleCount());
        EXPECT_EQ(frames.size(), 7u);
        runFor(1);
    }
    // Two bursts have not added sprites beyond the fixed pool.
    EXPECT_EQ(system->getChildrenCount(), ParticleSystem::kDefaultTotalParticles);
}

TEST(EffectNodes, ABarsThumbRidesOnTheEndOfItsFill) {
    const SceneFiles files;
    files.addFrame("a.png", 200, 80);
    // A quarter of the 200 by 80 picture is 50 by 80 lying and 200 by 20 standing. The thumb sits
    // in the middle of the fill's moving edge: (50, 40) and (100, 20).
    for (const auto& [orientation, fill, thumb] : {std::tuple(ProgressBar::kLandscape, Size(50, 80), Vec2(50, 40)),
                                                   {ProgressBar::kPortrait, Size(200, 20), Vec2(100, 20)}}) {
        auto* bar = ProgressBar::create("a.png", "a.png", "a.png", orientation);
        bar->setPercentage(25);
        EXPECT_EQ(bar->getChildren()[1]->getBoundingBox(), Rect({}, fill));
        EXPECT_EQ(bar->getChildren()[2]->getPosition(), thumb);
    }
}
