/*
 * Loads a small robot skeleton from files written for the test and checks where its bones stand,
 * which picture it shows and which animations run. The fixture writes the files first, then
 * showRobot puts a node of the wanted type on a fresh stage. Time moves through the node's own
 * update or through the stage, and the pose is read back with placeOf and pictureOf.
 */
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Scene.h"
#include "runtimes/skeleton/Atlas.h"
#include "runtimes/skeleton/Spine.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/runtimes/SkeletonFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using skeleton::SkeletonNode;

namespace {

struct Skeleton : testing::Test {
    Skeleton() { writeRobot(folder); }

    template <class T = spine4::SkeletonAnimation>
    T& showRobot(float scale = 1) {
        T* robot = create<T>("robot.skel", "robot.atlas", scale);
        stage->addChild(robot);
        return *robot;
    }

    AssetFolder folder;
    Node* stage = freshStage();
};

// World places come from float arithmetic, so they are rounded before an exact comparison. The
// bone must exist.
Vec2 placeOf(SkeletonNode& robot, const std::string& bone) {
    const Vec2 place = robot.getSkeleton()->findBone(bone)->world.origin;
    return {std::round(place.x), std::round(place.y)};
}

Size pictureOf(SkeletonNode& robot) {
    const skeleton::Skeleton& pose = *robot.getSkeleton();
    return pose.getAttachment(pose.getDrawOrder()[0])->frame->getOriginalSize();
}

TEST_F(Skeleton, BonesFollowTheirParentsAndHigherTracksLieOverLowerOnes) {
    SkeletonNode& robot = showRobot(2);
    EXPECT_EQ(placeOf(robot, "hand"), Vec2(100, 0));
    robot.setAnimation(0, "wave", false);
    // Wave lasts 1 second and doesn't loop, so at 1.5 it holds its last pose.
    runFor(1.5f);
    EXPECT_EQ(placeOf(robot, "hand"), Vec2(20, 120));
    EXPECT_EQ(robot.getSkeleton()->getDrawOrder()[0].opacity, 55);

    robot.setAnimation(1, "punch", false);
    // An update of 0 applies the new track without moving time, so punch is seen at its very
    // start.
    robot.update(0);
    EXPECT_EQ(placeOf(robot, "hand"), Vec2(20, 40));
    EXPECT_EQ(pictureOf(robot), Size(40, 20));
    robot.update(0.5f);
    EXPECT_EQ(pictureOf(robot), Size(20, 20));
}

TEST_F(Skeleton, AClearedTrackLeavesItsPoseAndAnEmptyAnimationFadesItOut) {
    SkeletonNode& robot = showRobot();
    robot.setAnimation(0, "wave", false)->setTrackTime(1);
    robot.setEmptyAnimation(0, 1);
    // At time 1 wave holds the arm at 100. A quarter of the 1 second fade takes away a quarter of
    // that: 100 * (1 - 0.25) = 75.
    robot.update(0.25f);
    EXPECT_EQ(placeOf(robot, "arm"), Vec2(10, 75));
    robot.clearTracks();
    EXPECT_FALSE(robot.setAnimation(0, "unknown", true));
    robot.update(1);
    EXPECT_EQ(placeOf(robot, "arm"), Vec2(10, 75));
    robot.showSetupPose();
    EXPECT_EQ(placeOf(robot, "arm"), Vec2(10, 0));
}

TEST_F(Skeleton, IsBuiltOnceBothFilesAreKnownAndSurvivesBadOnesWhilePlaying) {
    auto* robot = create<spine::SkeletonAnimation>();
    stage->addChild(robot);
    robot->setAtlasFile("robot.atlas");
    EXPECT_FALSE(robot->getSkeleton());
    for (const char* bad :
         {"{", R"({"bones": [{"name": "a", "parent": "a"}]})",
          R"({"bones": [], "slots": [{"name": "s", "bone": "b"}]})",
          R"({"bones": [{"name": "b"}], "slots": [{"name": "s", "bone": "b"}], "skins": {"k": {"s": {"p": {}}}}})"}) {
        // The good file comes back in every round, so that the bad one replaces a skeleton that is
        // playing.
        robot->setDataFile("robot.skel");
        ASSERT_TRUE(robot->setAnimation(0, "wave", true));
        const LogCapture log;
        folder.write("bad.skel", bad);
        robot->setDataFile("bad.skel");
        tick();
        EXPECT_FALSE(robot->getSkeleton());
        EXPECT_EQ(log.countOf("bad.skel"), 1);
    }
}

TEST_F(Skeleton, ThePlayActionKeepsToItsOwnGeneration) {
    SkeletonNode& robot = showRobot();
    // showRobot makes a spine4 node unless told otherwise, so the spine action must start nothing
    // on it.
    robot.runAction(spine::SpineActionInstant::create({"wave"}));
    tick();
    EXPECT_FALSE(robot.getCurrent(0));
    robot.runAction(spine4::SpineActionInstant::create({"wave"}));
    tick();
    EXPECT_TRUE(robot.getCurrent(0));
}

TEST_F(Skeleton, APreviewStandsStillAtAnyTimeUntilItsActionPlaysIt) {
    auto& preview = showRobot<spine::EditorSkeletonAnimation>();
    EXPECT_THAT(preview.getSkinNames(), testing::ElementsAre("default", "gold"));
    EXPECT_EQ(preview.getDuration("wave"), 1);
    // Wave lifts the arm from 0 to 100 in 1 second. Looping, 2.5 wraps to 0.5 and gives 50;
    // without a loop it stops at the end, 100. An unknown name or a time before the start gives 0.
    for (const auto& [frame, height] : {std::pair<spine::SkeletonFrame, int>{{"wave", 2.5f, true}, 50},
                                        {{"wave", 2.5f, false}, 100},
                                        {{"unknown", 1}, 0},
                                        {{"wave", -1}, 0}}) {
        preview.setFrame(frame);
        tick(5);
        EXPECT_EQ(placeOf(preview, "arm").y, height);
    }

    preview.runAction(spine::SpineAction::create(0.5f, {"wave", 0.25f}));
    // The action starts at 0.25 and 15 ticks add as much again, so wave stands at 0.5, height 50.
    // After 20 more the action's half second is over.
    tick(15);
    EXPECT_EQ(placeOf(preview, "arm").y, 50);
    tick(20);
    EXPECT_EQ(placeOf(preview, "arm").y, 0);
}

TEST_F(Skeleton, AtlasRegionsBecomeCachedFrames) {
    spine::createSpriteFrame(*skeleton::Atlas::load("robot.atlas"));
    const SpriteFrame* arm = SpriteFrameCache::getInstance()->getSpriteFrameByName("arm.png");
    ASSERT_TRUE(arm);
    EXPECT_EQ(arm->getRect(), Rect(10, 4, 40, 20));
    EXPECT_TRUE(arm->isRotated());
}

} // namespace
