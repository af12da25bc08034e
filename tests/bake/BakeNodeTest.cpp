/*
 * Plays baked animations on nodes and checks the vertices they draw, the states and events they
 * tell and how they carry each other. drawAfter() advances and draws one node directly, whereas
 * tick() and runFor() drive the whole stage. A node's clock starts at frame 1 and gains 15 frames
 * a second at speed 1; the fixture's positions and "hand" point follow it, so expected numbers can
 * be worked out from the frames played. The last two tests cover the command pool and compare
 * baked playback with a live skeleton.
 */
#include "bake/file/KivSpineBakeManage.h"
#include "bake/node/CommandBuff.h"
#include "bake/node/KivMixAnimationBakeModel.h"
#include "engine/base/Random.h"
#include "engine/render/RenderPass.h"
#include "engine/scene/Director.h"
#include "runtimes/skeleton/Spine.h"
#include "tests/support/bake/BakeFiles.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/Gallery.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using testing::IsEmpty;
using enum RBN_STATE;

namespace {

constexpr float kFrame = 1.0f / 15;

/// Draws after so many baked frames, whatever the scheduler would do.
std::vector<Vertex> drawAfter(Node* node, float frames) {
    // The node is moved on and drawn in a render frame of its own, so nothing else on the stage
    // advances. It is drawn at (300, 300), which the loop below takes off again to give positions
    // relative to the node.
    node->update(frames * kFrame);
    Renderer& renderer = Director::getInstance()->getRenderer();
    renderer.beginFrame({640, 1136});
    node->visit(renderer, Mat4::translation({300, 300, 0}), Node::kTransformChanged);
    renderer.endFrame();
    std::vector<Vertex> vertices(drawnVertices().begin(), drawnVertices().end());
    for (Vertex& vertex : vertices) {
        vertex.x -= 300;
        vertex.y -= 300;
    }
    return vertices;
}

MATCHER_P2(IsAt, x, y, "") {
    *result_listener << "at " << arg.x << " " << arg.y;
    // Only x and y are compared, with a little room for float rounding.
    return Vec2(arg.x, arg.y).distance(Vec2(x, y)) < 0.01f;
}

struct BakeNode : testing::Test, BakeFiles {
    BakeNode() {
        // Each slot carries its key as u, which shows who was drawn first. "walk" swaps its two
        // slots in the frame after 4, "jump" has the same slots 100 higher, and "sit" lacks slot
        // 5, so "walk" and "sit" cannot fade into each other.
        AnimationChannels walk = slidingTriangles("walk", 10, {0, 5});
        walk.drawOrderArr.push_back({5, 0});
        walk.drawOrderArrIndex.push_back({4, 1});
        walk.eventArr = {{3, {"step", "dust"}}, {6, {"late"}}};
        addBake("cat", {walk, slidingTriangles("jump", 6, {0, 5}, 100), slidingTriangles("sit", 4, {0})});
        node = addNode("cat");
        node->setRBNListener([this](const std::string& name, RBN_STATE state) { heard.emplace_back(name, state); });
    }

    KivBakeNode* node;
    std::vector<std::pair<std::string, RBN_STATE>> heard;
};

TEST_F(BakeNode, PlaysOnceAndTellsEachTurn) {
    node->playAnimation("walk", false, 1);
    // x is ten times the clock: 1 + 1.25 = 2.25 gives 22.5.
    EXPECT_THAT(drawAfter(node, 1.25f)[0], IsAt(22.5, 0));
    node->pauseCurrentAnimation();
    EXPECT_THAT(drawAfter(node, 3)[0], IsAt(22.5, 0));
    node->resumeCurrentAnimation();
    // "walk" has 10 baked frames but plays for 8. The three paused frames do not count, so 1.25 +
    // 6.7 = 7.95 is just short of the end and 0.1 more passes it.
    drawAfter(node, 6.7f);
    EXPECT_FALSE(node->IscurrentAnimationFinished());
    drawAfter(node, 0.1f);
    EXPECT_FALSE(node->stopCurrentAnimation());

    node->playAnimation("sit", true, 2);
    // The duration takes the speed into account: 4 frames at 15 a second, played twice as fast.
    EXPECT_FLOAT_EQ(node->getAnimDuration("sit"), 4 / 30.0f);
    EXPECT_EQ(drawAfter(node, 0.1f).size(), 3u);
    // An unknown name is accepted: it stops "sit", and then nothing is drawn.
    EXPECT_TRUE(node->playAnimation("fly", true, 1));
    EXPECT_THAT(drawAfter(node, 1), IsEmpty());
    using Heard = std::pair<std::string, RBN_STATE>;
    EXPECT_THAT(heard, ElementsAre(Heard("walk", Paused), Heard("walk", Resumed), Heard("walk", Finished),
                                   Heard("sit", Stopped)));
}

TEST_F(BakeNode, AnEndTailLengthensThePlayAndAHiddenFrameDrawsNothing) {
    AnimationChannels blink = slidingTriangles("blink", 4);
    SlotChannels slot = blink.slotArr.at(0).getChannels();
    // Index 2 is frame 3, which is on show when 1.5 frames have passed and the clock stands at
    // 2.5.
    slot.frameChangeArr[2] |= SlotChannels::kHidden;
    blink.slotArr.at(0) = KivSlotBakeModel(slot);
    // The four baked frames play for 2, and this tail adds half a frame. After 1.5 + 0.9 = 2.4 the
    // animation still runs, and after 2.6 it is over.
    blink.lastDrawOverTime = 0.5f;
    addBake("eye", {blink});
    node->setBakeDataFile("eye.rb");
    node->playAnimation("blink", false, 1);
    EXPECT_THAT(drawAfter(node, 1.5f), IsEmpty());
    EXPECT_EQ(drawAfter(node, 0.9f).size(), 3u);
    EXPECT_FALSE(node->IscurrentAnimationFinished());
    drawAfter(node, 0.2f);
    EXPECT_TRUE(node->IscurrentAnimationFinished());
}

TEST_F(BakeNode, EveryRoundOfALoopHasItsDrawOrders) {
    node->playAnimation("walk", true, 1);
    // A pass takes 8.2 frames and a round of "walk" 8, so the second pass starts with the clock at
    // 1.2 and ends at 1.4. The swapped order must show after 3.1 frames in both, and a loop that
    // comes round tells no listener.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(drawAfter(node, 2.1f)[0].u, 0);
        EXPECT_EQ(drawAfter(node, 1)[0].u, 5);
        drawAfter(node, 5.1f);
    }
    EXPECT_NEAR(node->getRealCurrentBakeFrame(), 1.4, 1e-3);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(BakeNode, EventsComeAtTheirFramesButNotAfterASwitch) {
    std::vector<std::string> events;
    node->setEventCallBack([&](const std::string& name) { events.push_back(name); });
    node->playAnimation("walk", false, 1);
    // The events of frame 3 come between 2.5 and 3.5 frames of play, both names in their order.
    // "late" waits at frame 6 and is dropped by the switch to "sit", although a whole second
    // follows.
    runFor(2.5f * kFrame);
    EXPECT_THAT(events, IsEmpty());
    runFor(kFrame);
    node->playAnimation("sit", false, 1);
    runFor(1);
    EXPECT_THAT(events, ElementsAre("step", "dust"));
}

TEST_F(BakeNode, APoseStandsStillUnlessTheNodeComesFromAScene) {
    addPicture("cat.png", 2, 2);
    show(R"(<scene> <timeline name="t" length="1"/> <Node>
        <KivBakeNode name="it" texture="cat" bakeDataFile="cat.rb" bakeAnimation.t="0: walk loop"/> </Node> </scene>)");
    KivBakeNode& fromScene = get<KivBakeNode>("it");
    player().runAnimations("t");
    node->playAnimation("walk", true, 1);
    tick(9);
    // Nine ticks are 2.25 baked frames, so the clock is near 3.25, and the tolerance allows for a
    // tick or two less. If the timeline and the scheduler both moved the node, it would be near
    // 5.5.
    EXPECT_NEAR(fromScene.getRealCurrentBakeFrame(), 3, 0.26) << "one step of the clock a frame";

    for (KivBakeNode* each : {node, &fromScene})
        each->setBakeFrame({"walk", 0.1f, false});
    // Both poses start at 1 + 0.1 * 15 = 2.5. Four ticks are one baked frame, which moves the
    // scene's node to 3.5 and leaves the other where it was posed.
    tick(4);
    EXPECT_NEAR(node->getRealCurrentBakeFrame(), 2.5, 1e-3);
    EXPECT_NEAR(fromScene.getRealCurrentBakeFrame(), 3.5, 1e-3);

    // A looped pose wraps at the 10 baked frames, not at the 8 that playback lasts: 1 + 11.5 - 10
    // = 2.5, and the y of "hand" equals the clock.
    node->setBakeFrame({"walk", 11.5f * kFrame, true});
    tick();
    EXPECT_NEAR(node->getFatherBoneOffset("hand").y, 2.5, 1e-3) << "a pose beyond the end of a loop comes round";
}

TEST_F(BakeNode, CarriesAttachedNodesAtItsPointsAndOutlivesThem) {
    KivBakeNode* hat = addNode("cat");
    hat->playAnimation("sit", true, 1);
    hat->addFatherNodeBindMove("hand", node);
    hat->setDisPos({1000, 0});
    node->addAttachNodeBeforeSlot("slot5", hat);
    node->setFlipX(true);
    node->playAnimation("walk", true, 1);
    // Only the carrier is updated, yet the hat's clock moves with it: its own x of 15 plus 1000,
    // at the height of the hand, 1.5. The hat's three vertices come between those of the two
    // slots, and the carrier's flip does not turn them.
    const std::vector<Vertex> drawn = drawAfter(node, 0.5f);
    ASSERT_EQ(drawn.size(), 9u);
    EXPECT_THAT(drawn[0], IsAt(-15, 0));
    EXPECT_THAT(drawn[3], IsAt(1015, 1.5));
    // While it is carried, the hat is drawn by its carrier and not by its own visit.
    EXPECT_THAT(drawAfter(hat, 0), IsEmpty());

    // The father's points fade too, from (0, 2) plus the offset to (0, 1).
    node->playMixAnimation("jump", true, 4 * kFrame, {0, 40});
    // Detaching makes the hat draw itself again but keeps its bond to "hand", so it still follows
    // the father's fading point.
    node->removeAllAttachNode();
    drawAfter(node, 2.5f);
    EXPECT_NEAR(drawAfter(hat, 0)[0].y, 42 - 41 * 1.5 / 4, 0.01);

    node->addAttachNodeBeforeSlot("slot5", hat);
    node->playAnimation("walk", true, 1);
    // Once the hat has left the stage its carrier must no longer draw it: the six vertices are the
    // two triangles of "walk".
    hat->removeFromParent();
    tick(2);
    EXPECT_EQ(drawnVertices().size(), 6u);
}

TEST_F(BakeNode, NodesAreNotAttachedInARing) {
    KivBakeNode *hat = addNode("cat"), *feather = addNode("cat");
    node->addAttachNodeBeforeSlot("slot0", hat);
    hat->addAttachNodeBeforeSlot("slot0", feather);
    const LogCapture log;
    // The node already carries the feather by way of the hat, so this attachment would close a
    // ring. It is refused with a log line, and the three nodes still draw one triangle each.
    feather->addAttachNodeBeforeSlot("slot0", node);
    EXPECT_EQ(log.countOf("inside itself"), 1);
    for (KivBakeNode* each : {node, hat, feather})
        each->playAnimation("sit", true, 1);
    EXPECT_EQ(drawAfter(node, 0.5f).size(), 9u);
}

TEST_F(BakeNode, APassOverTheAttachedNodesEndsWhenAListenerDetachesOneAndPosesTheCarrier) {
    KivBakeNode *hat = addNode("cat"), *bag = addNode("cat");
    hat->playAnimation("sit", false, 1);
    bag->playAnimation("walk", false, 1);
    hat->setRBNListener([&](const std::string&, RBN_STATE) {
        node->removeAttachNode("slot0");
        node->setBakeFrame({"jump", 0, false});
    });
    node->addAttachNodeBeforeSlot("slot0", hat);
    node->addAttachNodeBeforeSlot("slot5", bag);
    node->playAnimation("walk", true, 1);
    // "sit" ends after 2 frames, so the hat's listener runs in the middle of this update. The bag
    // comes after the hat and is not advanced any more, and the carrier's own "walk" must not
    // overwrite the pose just set.
    node->update(2.5f * kFrame);
    EXPECT_EQ(node->getBakeFrame().animationName, "jump");
    EXPECT_EQ(bag->getRealCurrentBakeFrame(), 1);
}

TEST_F(BakeNode, MergesVerticesAtItsClock) {
    node->playAnimation("walk", true, 1);
    // The fraction of the clock is the weight of the goal. x goes a quarter of the way from 10 to
    // 30 and gets the offset of 100, which makes 115; red is 255 * 0.25 = 63.75, cut to 63.
    node->updateRealCurrentBakeFrame(2.25f);
    Vertex vertices[] = {{.x = 10, .color = {0, 0, 0, 255}}};
    const Vertex goals[] = {{.x = 30, .y = 4, .color = {255, 0, 0, 0}}};
    node->mergeTwoVert(vertices, goals, {100, 0});
    EXPECT_THAT(vertices[0], IsAt(115, 1));
    EXPECT_EQ(vertices[0].color, Color4B(63, 0, 0, 191));
}

TEST_F(BakeNode, ASkinChangesPictureAndCoordinatesAtOnce) {
    const SpriteFrame* hat = addFrame("hat.png");
    node->playAnimation("walk", true, 1);
    drawAfter(node, 0.5f);
    // Slot 5 has u = 5, which becomes 0.25 + 5 * 1 / 10 = 0.75. The clock does not move before the
    // next drawing, so picture and coordinates have to change without it. The other texture splits
    // the drawing into two calls.
    node->changeSlotTex("slot5", {{0.25f, 0}, {}, {1, 1}, {10, 10}, "hat.png"});
    EXPECT_FLOAT_EQ(drawAfter(node, 0)[3].u, 0.75f);
    const auto& calls = Director::getInstance()->getRenderer().getLastFrame().calls;
    ASSERT_EQ(calls.size(), 2u);
    EXPECT_EQ(calls[1].texture, hat->getTexture());
}

TEST_F(BakeNode, FadesFromWhatItDrewIntoTheNextAnimationOrCutsToIt) {
    KivBakeNode* father = addNode("cat");
    // "sit" stays at frame 1, so the father's hand adds 1 to each y expected below.
    father->switchAnimation("sit", false);
    node->addFatherNodeBindMove("hand", father);
    node->playAnimation("walk", true, 1);
    EXPECT_THAT(drawAfter(node, 2.5f)[0], IsAt(35, 1));
    EXPECT_TRUE(node->playMixAnimation("jump", false, 0.25f));
    // A running fade refuses another one and goes on as it was.
    EXPECT_FALSE(node->playMixAnimation("walk", false, 0.25f));
    EXPECT_THAT(drawAfter(node, 0)[0], IsAt(35, 1));
    // The quarter second is 3.75 frames and counts as 4. Halfway, x is between 35 and the first 10
    // of "jump", at 22.5, and y is between 1 and 101, at 51.
    EXPECT_THAT(drawAfter(node, 2)[0], IsAt(22.5, 51));
    drawAfter(node, 1.1f);
    EXPECT_THAT(heard, ElementsAre(std::pair("", MixFinished)));
    // "jump" starts at frame 1 when the fade ends and takes over no surplus time, so half a frame
    // later x is 15.
    EXPECT_THAT(drawAfter(node, 0.5f)[0], IsAt(15, 101));

    // A fade of no length cuts straight to the new animation.
    node->playMixAnimation("walk", true, 0);
    EXPECT_THAT(drawAfter(node, 0.5f)[0], IsAt(15, 1));
    EXPECT_TRUE(KivMixAnimationBakeModel::animationCanbeMix("walk", "jump", "cat"));
    EXPECT_FALSE(KivMixAnimationBakeModel::animationCanbeMix("walk", "sit", "cat"));
    // These two cannot be mixed, so the node cuts to "sit" despite the second asked for, and one
    // triangle is left.
    node->playMixAnimation("sit", true, 1);
    EXPECT_EQ(drawAfter(node, 0.5f).size(), 3u);

    // The slots match those of "sit", but the missing "hand" point also rules out a fade.
    AnimationChannels handless = slidingTriangles("handless", 4);
    handless.boneAttachs.clear();
    addBake("dog", {handless, slidingTriangles("sit", 4)});
    node->setBakeDataFile("dog.rb");
    EXPECT_FALSE(KivMixAnimationBakeModel::animationCanbeMix("sit", "handless", "dog"));
}

TEST_F(BakeNode, TellsNothingWhileItIsDrawn) {
    addBake("blink", {slidingTriangles("once", 1)});
    node->setBakeDataFile("blink.rb");
    node->playAnimation("once", false, 1);
    node->stopAutoDraw();
    tick();
    EXPECT_EQ(drawnVertices().size(), 3u);
    EXPECT_THAT(heard, IsEmpty());
    // The single frame is drawn before anyone hears of its end; an update of zero length is enough
    // to tell it.
    node->update(0);
    EXPECT_THAT(heard, ElementsAre(std::pair("once", Finished)));
}

TEST_F(BakeNode, SurvivesExtremeCallsAndListenersThatMeddle) {
    const float extremes[] = {0, -1, 0.1f, 0.1f, 1, 1e30f, -1e30f, INFINITY, NAN};
    const char* const names[] = {"walk", "jump", "walk", "jump", "sit", "fly", ""};
    Random random(5);
    const auto number = [&] { return extremes[random.below(std::size(extremes))]; };
    const auto name = [&] { return names[random.below(std::size(names))]; };
    // The calls below may take a node off the stage and destroy it, also from inside its own
    // listener, so it is held weakly and checked before use.
    WeakPtr<KivBakeNode> nodes[2];
    int depth = 0;
    const std::function<void()> meddle = [&] {
        KivBakeNode* any = nodes[random.below(2)];
        if (!any || depth > 2)
            return;
        // Listeners call meddle() again from within the calls made here. The depth stops that
        // after three levels, as otherwise the recursion could go on without end.
        ++depth;
        switch (random.below(9)) {
        case 0: any->playAnimation(name(), random.below(2), number()); break;
        case 1: any->playAnimation(name(), random.below(2), 4); break;
        case 2: any->playMixAnimation(name(), random.below(2), number()); break;
        case 3: any->setBakeFrame({name(), number(), bool(random.below(2))}); break;
        case 4: any->updateRealCurrentBakeFrame(number()); break;
        case 5: any->stopCurrentAnimation(); break;
        case 6: any->removeAllAttachNode(); break;
        case 7: any->removeFromParent(); break;
        // Takes the file away while nodes may be playing from it, then has this node load it
        // again.
        default: KivSpineBakeManage::getInstance()->releaseAimationFile("cat"); any->setBakeDataFile("cat.rb");
        }
        --depth;
    };
    size_t drawn = 0;
    for (int run = longRun(4000, 100'000); run > 0; --run) {
        for (WeakPtr<KivBakeNode>& each : nodes) {
            if (each)
                continue;
            each = addNode("cat");
            each->setRBNListener([&](const std::string&, RBN_STATE) { meddle(); });
            each->setEventCallBack([&](const std::string&) { meddle(); });
        }
        // The loop above has replaced whatever was lost, so both nodes exist. One carries the
        // other and is also the father it follows.
        nodes[0]->addAttachNodeBeforeSlot("slot5", nodes[1]);
        nodes[1]->addFatherNodeBindMove("hand", nodes[0]);
        meddle();
        tick(2);
        drawn += drawnVertices().size();
    }
    // Guards against a run in which the nodes survive only because they draw nothing.
    EXPECT_GT(drawn, 1000u);
}

TEST(CommandBuff, GrowsWithoutMovingItsCommandsAndStartsAgainAfterAFrame) {
    freshStage();
    CommandBuff* pool = CommandBuff::getInstance();
    // The address is kept to show two things: no later command of the frame shares it, and it is
    // handed out again after the tick, so growth has not moved it.
    TriangleCommand* first = pool->nextFreeCommand();
    for (int i = 0; i < 10'000; ++i)
        ASSERT_NE(pool->nextFreeCommand(), first);
    tick();
    EXPECT_EQ(pool->nextFreeCommand(), first);
    // The stage has to get through a frame with the pool gone.
    CommandBuff::destroyInstance();
    tick();
}

TEST(BakedSkeleton, AgreesWithTheLiveOneWithinTheFilesRounding) {
    // A live quad is top left, bottom left, top right, bottom right; a baked one two triangles.
    constexpr int kBakedCorner[] = {2, 1, 4, 0};
    BakeFiles files;
    addGallery(files);
    KivBakeNode* baked = files.addNode("robot");
    auto* live = create<spine::SkeletonAnimation>("robot.skel", "robot.atlas");
    for (const char* name : {"wave", "doze"}) {
        for (int frame = 1; frame <= 15; ++frame) {
            SCOPED_TRACE(name + std::to_string(frame));
            // Just before the frame: that is where the clock shows all of its values.
            const float frames = frame - 0.001f;
            // Both sides start again for every frame, so an error cannot build up from one
            // comparison to the next.
            live->play({name, 0, true});
            baked->playAnimation(name, true, 1);
            const std::vector<Vertex> wanted = drawAfter(live, frames), got = drawAfter(baked, frames);
            ASSERT_EQ(wanted.size(), 6 * 4u);
            ASSERT_EQ(got.size(), 6 * 6u);
            for (size_t i = 0; i < wanted.size(); ++i) {
                // Four live vertices correspond to six baked ones. Vertex 6 is corner 2 of the
                // second quad, so its partner is 1 * 6 + 4 = 10.
                const Vertex &a = wanted[i], &b = got[i / 4 * 6 + kBakedCorner[i % 4]];
                EXPECT_LT(std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)), 0.52f);
                EXPECT_EQ(Vec2(a.u, a.v), Vec2(b.u, b.v));
                EXPECT_NEAR(a.color.a, b.color.a, 1);
                EXPECT_NEAR(a.color.r, b.color.r, 1);
            }
            // A baked point holds the offset from the setup pose, where the head is at (0, 40), so
            // that is taken off the live position.
            const Vec2 fromSetupPose = live->getSkeleton()->findBone("head")->world.origin - Vec2(0, 40);
            EXPECT_LT(baked->getFatherBoneOffset("head").distance(fromSetupPose), 0.02f);
        }
        EXPECT_GT(baked->getRealCurrentBakeFrame(), 15);
        // The clock stands at 15.999; 0.501 more is 16.5, and a round of 15 brings it back to 1.5.
        drawAfter(baked, 0.501f);
        EXPECT_NEAR(baked->getRealCurrentBakeFrame(), 1.5, 0.01) << "a round lasts as long as the animation";
    }
}

} // namespace
