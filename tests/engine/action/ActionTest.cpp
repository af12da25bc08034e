/*
 * Checks that actions run in the right frame and order, end on exact values and keep time over
 * many rounds, and that the easing curves are sound. The fixture puts a fresh node on the stage,
 * and its actions write letters into a diary. A dot is added after each frame, so the diary shows
 * which letters fell into the same frame.
 */
#include "engine/action/Actions.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace support;

namespace {

struct ActionTest : testing::Test {
    Node* node = nullptr;
    std::string diary;

    ActionTest() {
        Scene* scene = freshStage();
        scene->addChild(node = Node::create());
    }
    // Takes the node off the stage while the diary that its actions write to still exists.
    ~ActionTest() override { node->removeFromParent(); }
    Action* write(char letter) {
        return act::call([=, this] { diary += letter; });
    }
    void tickAndMark(int frames) {
        for (; frames > 0; --frames, diary += '.')
            tick();
    }
};

TEST_F(ActionTest, EverythingDueInAFrameRunsInThatFrameInOrder) {
    node->runAction(act::sequence(
        {write('a'), act::delay(0.05f), write('b'), act::sequence({}), nullptr, act::delay(0.01f),
         act::spawn({write('c'), act::sequence({act::delay(0.02f), write('e')}), write('d')}), write('f')}));
    EXPECT_EQ(diary, "");
    tickAndMark(7);
    // With frames of a sixtieth, the first frame starts at time 0, b falls due at 0.05 in the
    // fourth, c and d at 0.06 in the fifth. The time left over is carried on, so e is due at 0.08
    // and makes the sixth frame, not the seventh. The empty sequence and the null entry take no
    // time.
    EXPECT_EQ(diary, "a...b.cd.ef..");
    EXPECT_EQ(node->getNumberOfRunningActions(), 0);
}

TEST_F(ActionTest, ToActionsStartWhereTheLastEndedAndEndExactly) {
    node->setScale(0.3f);
    node->setRotation(350);
    node->runAction(act::sequence({act::moveBy(0.1f, {10, 0}), act::moveTo(1, {30, 0.1})}));
    node->runAction(act::easeBackOut(act::scaleTo(0.37f, 1)));
    node->runAction(act::rotateTo(1.2f, 10));
    // The first frame only starts the actions, so the times below count from it.
    tick();
    runFor(0.6f);
    // After 0.1 seconds moveBy has reached 10, and half of the one-second move to 30 gives 20. The
    // turn from 350 to 10 takes the short way, so halfway it stands at 360.
    EXPECT_NEAR(node->getPositionX(), 20, 1e-3);
    EXPECT_NEAR(node->getRotation(), 360, 1e-3);
    runFor(1);
    // Compared exactly, because rounding along the way must not remain. The scale overshoots
    // before it settles, and the rotation ends at 10 rather than 370.
    EXPECT_EQ(node->getPosition(), Vec2(30, 0.1));
    EXPECT_EQ(node->getScale(), 1.0f);
    EXPECT_EQ(node->getRotation(), 10.0f);
}

TEST_F(ActionTest, AStoppedSequenceRunsNothingMoreAndWhatItStartsWaitsAFrame) {
    node->runAction(act::sequence({act::call([this] {
                                       node->stopAllActions();
                                       node->runAction(write('n'));
                                   }),
                                   write('x')}));
    node->runAction(write('y'));
    tickAndMark(3);
    // Stopping takes effect at once, so neither x nor the y already due in that frame is written,
    // and n appears one frame later.
    EXPECT_EQ(diary, ".n..");
}

TEST_F(ActionTest, EndlessRoundsDoNotDriftAndFollowTheirSpeed) {
    Speed* speed = act::speed(act::repeatForever(act::sequence({act::delay(0.125f), write('r')})), 1);
    node->runAction(speed);
    tick();
    runFor(10.01f);
    // 10.01 seconds hold 80 rounds of 0.125. A round is 7.5 frames of a sixtieth, so rounding each
    // up to 8 would give only 75.
    EXPECT_EQ(diary.size(), 80u);
    speed->setSpeed(2.5f);
    runFor(2.02f);
    // At 2.5 times the speed, 2.02 seconds count as 5.05, which adds 40 rounds.
    EXPECT_EQ(diary.size(), 120u);
}

TEST(Easing, CurvesHaveExactEndsTheirKnownValuesAndNoGaps) {
    for (int code = 2; code <= 34; ++code) {
        for (const float option : {0.0f, 0.3f, 3.0f}) {
            EXPECT_EQ(eased(Easing(code), 0, option), 0) << code;
            EXPECT_EQ(eased(Easing(code), 1, option), 1) << code;
            for (float t = 0.01f; t < 1; t += 0.01f)
                ASSERT_TRUE(std::isfinite(eased(Easing(code), t, option))) << code;
        }
    }
    // Each entry holds the curve, its option, the time and the expected value. For example,
    // RateOut with 3 takes the cube root of 0.125, which is 0.5.
    const std::tuple<Easing, float, float, float> known[] = {
        {Easing::RateOut, 3, 0.125f, 0.5f},        {Easing::RateInOut, 2, 0.75f, 0.875f},
        {Easing::SineOut, 0, 1 / 3.0f, 0.5f},      {Easing::BackOut, 0, 0.5f, 1.0877f},
        {Easing::BounceOut, 0, 0.5f, 0.7656f},     {Easing::ExponentialIn, 0, 0.9f, 0.5f},
        {Easing::ElasticOut, 0, 0.15f, 1.3536f},   {Easing::CircleOut, 0, 0.4f, 0.8f},
        {Easing::QuinticInOut, 0, 0.25f, 0.0156f},
    };
    for (const auto& [easing, option, t, value] : known)
        EXPECT_NEAR(eased(easing, t, option), value, 1e-3) << static_cast<int>(easing);
}

} // namespace
