/*
 * Checks what the tracks of a timeline do to node properties, and the actions and timing functions
 * beneath them. Most tests describe one node and its keyframes as scene text, let the fixture play
 * it on the autoplay timeline t, advance a counted number of frames and read the property back.
 * The log is captured too, since a track that cannot be built is reported there while the rest of
 * the scene still plays. Later tests run actions taken from a player, from an animation file or
 * made directly, and the last ones call the Bezier solver alone.
 */
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/render/SpriteFrame.h"
#include "engine/ui/Control.h"
#include "nimbrel/nodes/DrulmFrameActionSprite.h"
#include "nimbrel/nodes/KivLabel.h"
#include "nimbrel/sbx/SBXTweens.h"
#include "nimbrel/timeline/EaseActions.h"
#include "nimbrel/timeline/InstantActions.h"
#include "nimbrel/timeline/LbNumberIncrease.h"
#include "nimbrel/timeline/NimbrelAnim.h"
#include "nimbrel/timeline/TrackTargets.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"
#include "tools/scene/NodeClasses.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace nimbrel;
using namespace support;
using testing::ElementsAre;

namespace {

struct Track : testing::Test, SceneFiles {
    /// Shows the node under the name "it" in a 200 x 100 parent, at the start of the timeline "t".
    void play(const std::string& element, const std::string& attributes, const std::string& children = {}) {
        // The element name serves as opening and closing tag, so it must be a bare tag name.
        // Attributes and children are pasted in as they are and must already be valid scene text.
        show(R"(<scene> <timeline name="t" length="1" autoplay="true"/> <Node size="200 100"> <)" + element +
             R"( name="it" )" + attributes + ">" + children + "</" + element + "> </Node> </scene>");
        // Brings the timeline to time 0, so frames counted after play() are time since its start:
        // 30 make 0.5 s.
        tick();
    }

    LogCapture log;
};

TEST_F(Track, EveryGlidingPropertyIsHalfWayAtHalfTimeAndEndsExactly) {
    // Half-time values follow from the keys. Measured from the right edge of the 200 wide parent,
    // 0% to 50% is x 200 to 100, so 150. The via point is passed through, not merely approached: y
    // reaches 80. Rotation from 350 to 10 runs back through 180 instead of taking the short way.
    // With 80 as the goal, quadIn gives 0.25 * 80 = 20, rateIn(3) gives 0.125 * 80 = 10, and
    // instant is there at once. Before a first key at 0.5 s its value, 40, already holds.
    const struct {
        const char* track;
        float (*read)(Node&);
        float half, end;
    } cases[] = {
        {R"(at="0% 0% topRight" at.t="0: 0% 0% topRight; 1: 50% 0% topRight")",
         [](Node& n) { return n.getPositionX(); }, 150, 100},
        {R"x(at.t="0: 0 0 via(50 80); 1: 100 0")x", [](Node& n) { return n.getPositionY(); }, 80, 0},
        {R"(scale.t="0: 1 1; 1: 1 3")", [](Node& n) { return n.getScaleY(); }, 2, 3},
        {R"(skew.t="0: 0 0; 1: 30 0")", [](Node& n) { return n.getSkewX(); }, 15, 30},
        {R"(rotation.t="0: 350; 1: 10")", [](Node& n) { return n.getRotation(); }, 180, 10},
        {R"(rotationX.t="0: 30; 1: 90")", [](Node& n) { return n.getRotationSkewX() + n.getRotationSkewY(); }, 60, 90},
        {R"(rotationY.t="0: 30; 1: 90")", [](Node& n) { return n.getRotationSkewY(); }, 60, 90},
        {R"(opacity.t="0: 200; 1: 100")", [](Node& n) -> float { return n.getOpacity(); }, 150, 100},
        {R"(color.t="0: #000; 1: #00c800")", [](Node& n) -> float { return n.getColor().g; }, 100, 200},
        {R"(rotation.t="0: 0 instant; 1: 80")", [](Node& n) { return n.getRotation(); }, 80, 80},
        {R"(rotation.t="0: 0 quadIn; 1: 80")", [](Node& n) { return n.getRotation(); }, 20, 80},
        {R"x(rotation.t="0: 0 rateIn(3); 1: 80")x", [](Node& n) { return n.getRotation(); }, 10, 80},
        {R"x(rotation.t="0: 0 bezier(0.25, 0.1, 0.25, 1); 1: 100")x", [](Node& n) { return n.getRotation(); }, 80.24f,
         100},
        {R"(rotation.t="0.5: 40; 1: 80")", [](Node& n) { return n.getRotation(); }, 40, 80},
    };
    for (const auto& [track, read, half, end] : cases) {
        play("Node", track);
        tick(30);
        EXPECT_NEAR(read(get("it")), half, 0.05) << track;
        // Makes 61 frames, one past the end, where the value must equal the last key without any
        // rounding error.
        tick(31);
        EXPECT_EQ(read(get("it")), end) << track;
    }
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

// An instant easing on the first key would bring a gliding property to its next value at once;
// here it must not bring the change forward.
TEST_F(Track, PropertiesThatCannotGlideChangeAtTheirKeyframeWhateverTheEasing) {
    addFrame("a.png");
    addFrame("b.png");
    const struct {
        const char* element;
        const char* track;
        bool (*changed)(Node&);
    } cases[] = {
        {"Node", R"(visible.t="0: true instant; 0.5: false")", [](Node& n) { return !n.isVisible(); }},
        {"Sprite", R"(frame="b" frame.t="0: a instant; 0.5: b")",
         [](Node& n) { return dynamic_cast<Sprite&>(n).getSpriteFrame()->getName() == "b.png"; }},
        {"Sprite", R"(useMaterial.t="0: false; 0.5: true")",
         [](Node& n) { return dynamic_cast<Sprite&>(n).getMaterialEnable(); }},
        {"ControlButton", R"(enabled.t="0: true; 0.5: false")",
         [](Node& n) { return !dynamic_cast<Control&>(n).isEnabled(); }},
        {"LabelTTF", R"(text="b" text.t="0: a; 0.5: b")",
         [](Node& n) { return dynamic_cast<Label&>(n).getString() == "b"; }},
        {"KivLabel", R"(text="b" text.t="0: a; 0.5: b")",
         [](Node& n) { return dynamic_cast<KivLabel&>(n).getString() == "b"; }},
    };
    for (const auto& [element, track, changed] : cases) {
        play(element, track);
        // Frame 28 is 0.47 s and frame 31 is 0.52 s, one on each side of the key at 0.5 s.
        tick(28);
        EXPECT_FALSE(changed(get("it"))) << track;
        tick(3);
        EXPECT_TRUE(changed(get("it"))) << track;
    }
}

TEST_F(Track, AKeyframeWithoutAFrameKeepsTheOldOne) {
    addFrame("a.png");
    play("Sprite", R"(frame.t="0: a instant; 0.5: ")");
    // The first round looks just after the empty key at 0.5 s, the second after the timeline has
    // ended.
    for (int half = 0; half < 2; ++half) {
        tick(31);
        EXPECT_EQ(get<Sprite>("it").getSpriteFrame()->getName(), "a.png");
    }
}

TEST_F(Track, FrameIndexShowsItsLastFrameOnlyAtTheEndAndKeepsTheOldOneForAGap) {
    addFrame("coin_3.png");
    addFrame("coin_5.png");
    addFrame("coin_7.png");
    play("DrulmFrameActionSprite", R"(frameNamePrefix="coin_" frameIndex.t="0: 3; 1: 7")");
    auto& coin = get<DrulmFrameActionSprite>("it");
    // 59 of 60 frames give 3 + 4 * 59 / 60 = 6.93, cut down to index 6. There is no coin_6, so the
    // sprite still shows coin_5.
    tick(59);
    EXPECT_EQ(coin.getFrameIndex(), 6);
    EXPECT_EQ(coin.getSpriteFrame()->getName(), "coin_5.png");
    tick(2);
    EXPECT_EQ(coin.getSpriteFrame()->getName(), "coin_7.png");
}

TEST_F(Track, ParticleSettingsGlideWithTheirVariance) {
    play("ParticleSystemQuad", R"(frame="a" life.t="0: 1 0; 1: 2 0.5" gravity.t="0: 0 10; 1: 40 30")");
    // Held as a reference and read after the frames have passed, so it has to show the live
    // settings of the emitter.
    const EmitterConfig& config = get<ParticleSystem>("it").config();
    tick(30);
    EXPECT_NEAR(config.life.value, 1.5, 1e-3);
    EXPECT_NEAR(config.life.variance, 0.25, 1e-3);
    EXPECT_NEAR(config.gravity.y, 20, 1e-3);
}

TEST_F(Track, AnEmbeddedFileWaitsOnItsFirstFrameUntilItsKeyframe) {
    addScene("Inner", R"(<scene> <timeline name="a"/> <timeline name="b" autoplay="true"/>
        <Node> <Node name="dot" rotation.a="0: 10; 0.25: 20" rotation.b="0: 50; 0.25: 60"/> </Node> </scene>)");
    // Id 0 picks the first timeline, a, and -2 the one marked autoplay, b. Their first keys, 10
    // and 50, tell which was chosen.
    for (const auto& [id, first] : {std::pair("0", 10), std::pair("-2", 50)}) {
        play("KIVFile", R"(file="Inner" animation.t="0.5: )" + std::string(id) + '"');
        tick(28);
        EXPECT_EQ(get("dot").getRotation(), first);
        // Frame 48 is 0.8 s: the inner timeline began at 0.5 s and its track of 0.25 s is over.
        tick(20);
        EXPECT_EQ(get("dot").getRotation(), first + 10);
    }
}

// Walks through the properties that the scene builder marks as animated, so one added there
// without support in the player fails here.
TEST_F(Track, EveryPropertyThatTheBuilderLetsMoveHasADecoderAndARule) {
    using enum PropertyType;
    // One valid key value per type. An animated property of a type without an entry stops the
    // test, so a new type needs a sample here.
    const std::map<PropertyType, std::string> samples{{Position, "1 2"},
                                                      {Point, "1 2"},
                                                      {ScaleLock, "1 2"},
                                                      {FloatXY, "1 2"},
                                                      {FloatVar, "1 2"},
                                                      {Degrees, "1"},
                                                      {Byte, "1"},
                                                      {AnimatedInteger, "0"},
                                                      {TimelineEvent, "1"},
                                                      {Check, "true"},
                                                      {Color3, "#fff"},
                                                      {SpriteFrame, "a"},
                                                      {Text, "text"},
                                                      {SpineSkin, "gold"},
                                                      {SkelFrame, "walk"},
                                                      {BakeAnimation, "walk"},
                                                      {PolygonVerts, "0 0, 9 0, 0 9"}};
    addFrame("a.png");
    for (const auto& [key, properties] : tools::nodeClasses()) {
        for (const tools::PropertySpec& spec : properties) {
            if (!spec.is(tools::PropertySpec::Animated))
                continue;
            ASSERT_TRUE(samples.contains(spec.type)) << key << " " << spec.name;
            const std::string& sample = samples.at(spec.type);
            // A plain Node is used whatever class the property belongs to. The check is the log:
            // an undecodable key or a property without a rule would leave a line there.
            play("Node", "",
                 format("<track in='t' property='%s' type='%d' keys='0: %s; 0.5: %s'/>", spec.name.c_str(),
                        static_cast<int>(spec.type), sample.c_str(), sample.c_str()));
            ASSERT_THAT(log.lines(), testing::IsEmpty()) << key;
        }
    }
}

TEST_F(Track, ReachesNodesOfOtherLayersThroughTheirInterfaces) {
    // A node class the player does not know, reachable only through the virtual methods it
    // overrides. Both polygon overloads record alike, so the test does not depend on which one is
    // called.
    struct Foreign : Node, PolygonTarget {
        void triggerNimbrelTimelineEvent(int event) override { events.push_back(event); }
        void setPolygonVerts(const std::vector<Vec2>& to) override { points = to; }
        void setPolygonVerts(const std::vector<Vec2>& to, bool, bool) override { points = to; }
        std::vector<int> events;
        std::vector<Vec2> points;
    };
    library->registerNodeLoader<LoaderOf<Foreign, NodeLoader>>("Foreign");
    play("Node", R"(class="Foreign")", R"(
        <track in="t" property="nimbrelTimelineEvent" type="TimelineEvent" keys="0: 1; 0.5: 3"/>
        <track in="t" property="polygonVerts" type="PolygonVerts" keys="0: 0 0, 9 0, 0 9, 5 5; 0.5: 2 2, 8 0, 0 8"/>
        <track in="t" property="mystery" type="Degrees" keys="0: 1; 0.5: 3"/>)");
    // Frame 40 is 0.67 s, past the last keys. The second polygon has three points against four in
    // the first, and the surplus point 5 5 stays where it was. The unknown property costs one log
    // line and leaves the other tracks working.
    tick(40);
    EXPECT_THAT(get<Foreign>("it").events, ElementsAre(1, 3));
    EXPECT_THAT(get<Foreign>("it").points, ElementsAre(Vec2(2, 2), Vec2(8, 0), Vec2(0, 8), Vec2(5, 5)));
    EXPECT_EQ(log.countOf("Failed to create animation for property: mystery"), 1);
}

TEST_F(Track, OneNodesTracksCanBeTakenOutAndMoved) {
    play("Node", R"(at.t="0: 0 0; 0.5: 40 0" opacity.t="0: 255; 0.5: 0")");
    player().stopAllNodeAction();
    // A node without tracks gives no action, and neither does an unknown timeline name.
    EXPECT_FALSE(player().getNodeAniByName("t", root, {}));
    EXPECT_FALSE(player().getNodeAniByName("other", &get("it"), {}));
    // The last argument shifts the position track: its end at 40 0 becomes 41 2 on the node that
    // runs it, here not the one it was written for.
    root->runAction(player().getNodeAniByName("t", &get("it"), {1, 2}));
    runFor(0.6f);
    EXPECT_EQ(root->getPosition(), Vec2(41, 2));
    EXPECT_EQ(root->getOpacity(), 0);
}

TEST_F(Track, AnAnimationFileIsStretchedAndTurnedOntoAnyStartAndEnd) {
    addScene("Fly.kivanim", R"x(<scene> <timeline name="t" length="1.5"/>
        <Node> <Node at.t="0: 0 0; 0.5: 50 20 via(75 20, 100 20); 1: 100.7 0" scale.t="0: 1; 1: 2.5"/> </Node> </scene>)x");
    // The file was added as Fly.kivanim; the extension asked for does not matter, and below the
    // name alone is used.
    NimbrelAnim* flight = NimbrelAnim::createFromAnimFile("Fly.json");
    ASSERT_TRUE(flight);
    // The path in the file runs 100 along x once 100.7 has lost its fraction; from 10 10 to 10 210
    // it is 200 straight up. So it is doubled and given a quarter turn to the left.
    flight->setStartPosition({10, 10});
    flight->setEndPosition({10, 210});
    Node* coin = show("<Node/>");
    EXPECT_FLOAT_EQ(coin->runAction(flight->getAction(true))->getDuration(), 1.5f);
    // The first frame is time 0, so this is the key at 0.5 s. Its point 50 20 doubles to 100 40,
    // turns to -40 100, and from the start at 10 10 lands on -30 110.
    tick(31);
    EXPECT_LT(coin->getPosition().distance({-30, 110}), 0.1);
    tick(5);
    EXPECT_NEAR(coin->getRotation(), -90, 0.1) << "flying straight up";
    tick(60);
    EXPECT_LT(coin->getPosition().distance({10, 210}), 0.1);
    EXPECT_EQ(coin->getScale(), 2) << "animation files lose their fractions";

    // An animation file without a position track yields null, just as one that does not exist.
    addScene("Still.kivanim", R"(<scene> <timeline name="t"/> <Node> <Node scale.t="0: 1; 1: 2"/> </Node> </scene>)");
    EXPECT_FALSE(NimbrelAnim::createFromAnimFile("Still"));
    EXPECT_FALSE(NimbrelAnim::createFromAnimFile("Missing"));
}

TEST_F(Track, ANumberRollsUpByFramesAndAlwaysEndsOnItsGoal) {
    using kivaction::LbNumberIncrease;
    auto& label = dynamic_cast<KivLabel&>(*show("<KivLabel/>"));
    label.runAction(LbNumberIncrease::create(1.0f, 0, 100));
    EXPECT_EQ(label.getString(), "0");
    // Ten of 60 frames make 16.67 of 100, shown without the fraction.
    tick(10);
    EXPECT_EQ(label.getString(), "16");
    // Stopping early jumps to the goal, so a cut-off roll never leaves a wrong number behind.
    label.stopAllActions();
    EXPECT_EQ(label.getString(), "100");
    // With no duration and a falling, negative goal, one frame must be enough to reach it.
    label.runAction(LbNumberIncrease::create(0.0f, 5, -8));
    tick();
    EXPECT_EQ(label.getString(), "-8");
}

TEST_F(Track, ACopyOfARunningActionStartsAnewAndOnlySwitchesHaveAReverse) {
    auto& button = dynamic_cast<Control&>(*show("<ControlButton/>"));
    auto* turn = EaseBezierByTimeAction::create(KIVRotateTo::create(1.0f, 100.0f));
    turn->setBezierParamer(0.25f, 0.1f, 0.25f, 1);
    button.runAction(turn);
    tick(20);
    // Copied 20 frames into the turn and held by a RefPtr until it is run below. The copy must
    // take over the curve but not the progress or the starting angle.
    const RefPtr<Action> copy = turn->clone();
    EXPECT_FALSE(turn->reverse());
    EXPECT_FALSE(SBXGravityTo::create(1.0f, Vec2())->reverse());
    button.stopAllActions();
    button.setRotation(200);
    button.runAction(copy);
    button.runAction(Enable::create()->reverse());
    tick(31);
    // The copy turns from 200 to 100. At half time the curve has covered 80.24 percent of those
    // 100 degrees, which leaves 119.76.
    EXPECT_NEAR(button.getRotation(), 200 - 80.24, 0.05);
    EXPECT_FALSE(button.isEnabled());
}

TEST(BezierTiming, MatchesKnownValues) {
    // cardano gives the curve parameter, not the progress: at 0.6996 a curve with both x controls
    // at 0.25 reaches x = 0.5. With y controls 0.1 and 1 that parameter yields the 0.8024 expected
    // in the tests above.
    EXPECT_NEAR(cardano(0.25f, 0.25f, 0.5f), 0.6996, 1e-4);
    EXPECT_NEAR(bezierByTime(0, 0, 1, 1, 0.25f), 0.24993, 1e-5);
    EXPECT_NEAR(bezierByTime(0.42f, 0, 0.58f, 1, 0.25f), 0.1292, 1e-4);
    // The root of a negative number must be real; std::pow with a fractional exponent would give
    // NaN.
    EXPECT_EQ(crt(-8), -2);
}

// With y the same curve as x, the progress must equal the time: whichever root is picked shows at once.
TEST(BezierTiming, SolvesEveryCurveToItsEndsEvenWhereItIsNoCubic) {
    // The cubic coefficient is 1 + 3 * p1 - 3 * p2, which vanishes when p2 - p1 is 1/3, eight of
    // these steps. Around that the equation is only quadratic, and for 1/3 and 2/3 it is linear,
    // so dividing by the coefficient would blow up.
    for (float p1 = 0; p1 <= 1; p1 += 1.0f / 24) {
        for (float p2 = 0; p2 <= 1; p2 += 1.0f / 24) {
            for (const float x : {0.0f, 1e-6f, 0.1f, 0.5f, 0.77f, 0.999999f, 1.0f})
                ASSERT_NEAR(bezierByTime(p1, p1, p2, p2, x), x, 1.1e-3) << p1 << ' ' << p2;
        }
    }
}

} // namespace
