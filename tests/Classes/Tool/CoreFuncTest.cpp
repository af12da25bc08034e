#include "Classes/Tool/CoreFunc.h"

#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventListener.h"
#include "engine/render/ProgramCache.h"
#include "engine/render/ProgramState.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/View.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>

#include <climits>
#include <cstring>

using namespace engine;
using namespace testing;
using namespace support;

TEST(CoreFunc, DrawsInProportionToTheWeights) {
    Random::fixSeed(1);
    std::map<int, int> drawn;
    for (int draw = 0; draw < 4000; ++draw)
        ++drawn[CoreFunc::GetRandomIndexForRatioArray1({0, 3, 0, 1}, 99)];
    EXPECT_THAT(drawn, ElementsAre(Pair(1, AllOf(Gt(2880), Lt(3120))), Pair(3, _)));
    EXPECT_EQ(CoreFunc::GetRandomIndexForRatioArray1({0, 0, 5}, 2), -1);
    EXPECT_EQ(CoreFunc::GetRandomIndexForRatioArray(nullptr, 0), -1);
}

TEST(CoreFunc, MeasuresDirectionsClockwiseFromUp) {
    const std::pair<Vec2, float> cases[] = {{{10, 10}, 45}, {{10, -10}, 135}, {{-10, -10}, -135}, {{-10, 10}, -45},
                                            {{0, -5}, 180}, {{0, 0}, 0},      {{5, 0}, 0}};
    for (const auto& [to, degrees] : cases)
        EXPECT_FLOAT_EQ(CoreFunc::getAngleForPiont({}, to), degrees);
    EXPECT_NEAR(CoreFunc::GetAngleForLine({0, 0}, {1, 1}), 45.0228, 1e-4);
    EXPECT_NEAR(CoreFunc::RotateKForAngle(1, -90), -1, 1e-6);
}

TEST(CoreFunc, LinesAndCurvesBearLevelUprightAndTinyOnes) {
    EXPECT_EQ(CoreFunc::GetPointForLine({0, 5}, {10, 5}, 0.5f), Vec2(5, 5));
    EXPECT_EQ(CoreFunc::GetLinePointArray({0, 5}, {25, 5}, 10), PointArray({{10, 5}, {20, 5}}));
    EXPECT_EQ(CoreFunc::GetLinePointForPositionX({3, 0}, {3, 9}, 4), 3);
    EXPECT_EQ(CoreFunc::GetLinePointForPositionX({0, 0}, {2, 4}, 8), 4);
    EXPECT_EQ(CoreFunc::GetLinePointForPositionY({0, 0}, {2, 4}, 3), 6);
    EXPECT_EQ(CoreFunc::GetPointForTwoLine({0, 0}, {4, 4}, {0, 4}, {4, 0}), Vec2(2, 2));
    EXPECT_EQ(CoreFunc::getControlPoint({0, 0}, {10, 0}, {5, 5}, {1, 1}, {1, 21}), Vec2(11, 11));

    EXPECT_EQ(CoreFunc::GetBezierPointArray({1, 1}, {1.5f, 1}), PointArray({Vec2(1, 1)}));
    const PointArray curve = CoreFunc::GetBezierPointArray({0, 0}, {0, 300});
    EXPECT_EQ(curve.count(), 10);
    EXPECT_EQ(curve.at(5).x, -250);
}

TEST(CoreFunc, WritesAndReadsBase62) {
    const std::tuple<int, int, const char*> cases[] = {
        {0, 0, ""},     {0, 3, "000"},    {35, 2, "0Z"},         {61, 1, "z"},
        {62, 3, "010"}, {3844, 2, "100"}, {INT_MAX, 1, "2LKcb1"}};
    for (const auto& [value, width, text] : cases) {
        EXPECT_EQ(CoreFunc::convert10To62(value, width), text);
        EXPECT_EQ(CoreFunc::convert62To10(text), value);
    }
    EXPECT_EQ(CoreFunc::convert10To62(-70, 2), "00");
    EXPECT_EQ(CoreFunc::convert62To10("zzzzzzzzzzzzzzzzzzzz"), INT_MAX);
    EXPECT_EQ(CoreFunc::convert62To10("1#\xE4~"), 62 * 62 * 62) << "strangers keep their place";
}

TEST(CoreFunc, PacksRunsOfZeros) {
    const char* packed[] = {"", "0", "^", "#", "$", "%", "&", "_", "*", "*0", "*^"};
    for (std::size_t zeros = 0; zeros < std::size(packed); ++zeros) {
        const std::string text = "1" + std::string(zeros, '0') + "A";
        EXPECT_EQ(CoreFunc::compressZeros(text), std::string("1") + packed[zeros] + "A");
        EXPECT_EQ(CoreFunc::expandZeros(CoreFunc::compressZeros(text)), text);
    }
}

TEST(CoreFunc, ReplacingEndsAndStaysInItsBuffer) {
    EXPECT_STREQ(CoreFunc::replaceAll("aaabbb", "ab", ""), "");
    EXPECT_STREQ(CoreFunc::replaceAll("a-a", "a", "aa"), "aa-aa");
    EXPECT_STREQ(CoreFunc::replaceAll("text", "", "x"), "text");
    EXPECT_STREQ(CoreFunc::replace_str(CoreFunc::replace_str("a a a", "a", "b"), "a", "c"), "b c a");
    EXPECT_EQ(std::strlen(CoreFunc::replaceAll("aabb", "ab", "bbaa")), 40959u) << "grows without end";
}

TEST(CoreFunc, GroupsThousandsAndNamesColours) {
    for (const auto& [number, text] : {std::pair(999, "999"),
                                       {1005, "1,005"},
                                       {7054321, "7,054,321"},
                                       {-5000, "-5000"},
                                       {1'000'000'000, "1000000000"}})
        EXPECT_EQ(CoreFunc::intConvertChar(number), text);
    EXPECT_EQ(CoreFunc::GetColorValue(1022), (Color3B{255, 255, 0}));
    for (const int id : {150, 8, -1})
        EXPECT_EQ(CoreFunc::GetColorValue(id), (Color3B{255, 255, 156}));
}

TEST(CoreFunc, LocksKeepTouchesFromWhatLiesBelow) {
    Scene* scene = freshStage();
    int touches = 0;
    auto* listener = TouchListener::create();
    listener->onBegan = [&](Touch*) { return ++touches; };
    auto* screen = Layer::create();
    scene->addChild(screen);
    screen->addListener(listener);
    const auto reaches = [&] {
        tap({100, 100});
        return std::exchange(touches, 0) > 0;
    };

    CoreFunc::LockScreenForSec(0.5f);
    runFor(0.45f);
    EXPECT_FALSE(reaches());
    runFor(0.1f);
    EXPECT_TRUE(reaches());

    screen->setLocalZOrder(10001);
    CoreFunc::LockScreenByTag(5);
    CoreFunc::unLockScreenByTag(6);
    EXPECT_FALSE(reaches());
    CoreFunc::unLockScreenByTag(5);
    EXPECT_TRUE(reaches());
}

TEST(CoreFunc, ADelayedCallHoldsItsTargetButGoesWithItsScene) {
    Scene* scene = freshStage();
    const WeakPtr<Node> target = Node::create();
    std::string heard;
    CoreFunc::DelayFunction([&] { heard += target ? "held " : "dead "; }, target, 0.5f);
    CoreFunc::DelayFunction([&] { heard += "lost "; }, nullptr, 2);
    CoreFunc::DelaySchedule([&](float) { heard += "timer"; }, nullptr, 2);
    runFor(1);
    EXPECT_FALSE(target);
    EXPECT_EQ(scene->getChildrenCount(), 1);
    freshStage();
    runFor(3);
    EXPECT_EQ(heard, "held timer");
}

TEST(CoreFunc, CountsDownAndThrottles) {
    freshStage();
    EXPECT_TRUE(CoreFunc::IsCountDownFinished("gift", 6000));
    CoreFunc::ResetCountDown("gift");
    Clock::advance(55);
    EXPECT_EQ(CoreFunc::GetCountDownString("gift", 6060), "100:05");

    EXPECT_TRUE(CoreFunc::IsIntervalTimeFinished("a", 100));
    Clock::advance(0.06);
    EXPECT_FALSE(CoreFunc::IsIntervalTimeFinished("a", 100));
    EXPECT_TRUE(CoreFunc::IsIntervalTimeFinished("b", 100));
    Clock::advance(0.06);
    EXPECT_TRUE(CoreFunc::IsIntervalTimeFinished("a", 100)) << "a refusal does not start the wait again";
}

TEST(CoreFunc, FitsTheDesignToTheScreensShape) {
    auto* view = View::create("test");
    view->setDesignResolutionSize({640, 1136});
    Director::getInstance()->setView(view);
    const struct {
        float height, layerScale, nodeScale, backdropScale;
    } cases[] = {{852, 0.75f, 0.75f, 1}, {994, 1, 0.875f, 1}, {1136, 1, 1, 1}, {1420, 1, 1, 1.25f}};
    for (const auto& screen : cases) {
        Device::current().displaySize = {640, screen.height};
        Node *layer = Layer::create(), *node = Node::create(), *backdrop = Node::create();
        CoreFunc::SmartScaleHeight(layer);
        CoreFunc::SmartScaleHeightNoContentSize(node);
        CoreFunc::adaptBackGroudByWinSize(backdrop);
        EXPECT_FLOAT_EQ(layer->getScale(), screen.layerScale);
        EXPECT_FLOAT_EQ(layer->getBoundingBox().size.height, screen.height);
        EXPECT_FLOAT_EQ(node->getScale(), screen.nodeScale);
        EXPECT_FLOAT_EQ(backdrop->getScale(), screen.backdropScale);
    }
}

TEST(CoreFunc, ANewAnchorLeavesTheNodeWhereItIs) {
    auto* node = Node::create();
    node->setContentSize({100, 40});
    node->setScale(2, 3);
    const Rect before = node->getBoundingBox();
    CoreFunc::setSafeAnchor(node, 0.5f, 1);
    EXPECT_EQ(node->getBoundingBox(), before);
}

TEST(CoreFunc, GreysAWholeTreeAndTintsWhatHasNoTag) {
    auto *root = create<Sprite>(), *tagged = create<Sprite>();
    auto* between = Node::create();
    root->addChild(between);
    between->addChild(tagged, 0, 3);
    CoreFunc::AddAllColorGray(root);
    CoreFunc::addColorOverlay(root, {1, 2, 3});

    const auto* programs = ProgramCache::getInstance();
    ASSERT_TRUE(programs->getProgram("gray") && programs->getProgram("overlay"));
    EXPECT_EQ(tagged->getProgramState()->getProgram(), programs->getProgram("gray"));
    EXPECT_EQ(root->getProgramState()->getProgram(), programs->getProgram("overlay"));
    EXPECT_EQ(root->getColor(), (Color3B{1, 2, 3}));
}
