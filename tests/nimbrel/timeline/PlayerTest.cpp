/*
 * Checks the timeline player of a loaded scene: which sequence runs, what happens when one
 * replaces or chains to another, and who is told about it. The shared fixture loads a small scene
 * with a recording delegate; a test starts sequences through player(), moves the clock with tick
 * or runFor, then compares the lines heard and the node properties. heard() hands out what has
 * come in since it was last asked, so a second check sees only new lines. Several tests start
 * sequences or remove the scene from inside a report, while the player is still busy with its own
 * work.
 */
#include "engine/action/Actions.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Vibrator.h"
#include "engine/input/EventDispatcher.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/RecordingAudio.h"
#include "tests/support/nimbrel/RecordingOwner.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace nimbrel;
using namespace support;
using testing::ElementsAre;
using testing::IsEmpty;
using enum AnimationCompleteType;

namespace {

// The box rests at 7 7 with opacity 200, values found in none of its tracks, so a reset can be
// told from a leftover. The node other has a track in loop alone.
struct Player : testing::Test, SceneFiles {
    // Ids follow the order in which the scene below declares its timelines; keep the two in step.
    enum Id { kSlide, kFade, kIntro, kLoop };

    Player() {
        show(R"(<scene>
            <timeline name="slide" length="1"> <callback at="0.5" name="owner:half"/> </timeline>
            <timeline name="fade" length="1"/>
            <timeline name="intro" length="0.5" next="fade"/>
            <timeline name="loop" length="0.5" loop="true"/>
            <Node>
                <Node name="box" at="7 7" opacity="200" at.slide="0: 0 0; 1: 100 0" opacity.fade="0: 100; 1: 0"/>
                <Node name="other" rotation.loop="0: 0; 0.5: 90"/>
            </Node>
        </scene>)",
             owner);
        player().setDelegate(owner);
        tick();
    }

    KIVAnimationManager::CompletionCallback noteEnds() {
        return [this](Node*, AnimationCompleteType type) { ends.push_back(type); };
    }

    RefPtr<RecordingOwner> owner = create<RecordingOwner>();
    RefPtr<RecordingOwner> listener = create<RecordingOwner>();
    std::vector<AnimationCompleteType> ends;
};

// Fade has no position track, so its start must put the box back to 7 7, while opacity takes
// fade's first key, 100. Callback and listener came with slide and hear only of its stop.
TEST_F(Player, StartingASequenceStopsTheLastAndResetsWhatItDoesNotAnimate) {
    player().runAnimationsForSequenceIdTweenDuration(kSlide, 0, noteEnds(), listener);
    EXPECT_EQ(get("box").getPosition(), Vec2(0, 0));
    runFor(0.3f);
    get("other").runAction(act::after(0.1f, [] { ADD_FAILURE() << "foreign actions of animated nodes stop too"; }));

    // The action just added is due in 0.1 s. Slide and fade do not animate other, but loop does,
    // and that is enough for this start to cancel it.
    player().runAnimations("fade");
    EXPECT_EQ(get("box").getPosition(), Vec2(7, 7));
    EXPECT_EQ(get("box").getOpacity(), 100);
    runFor(1.1f);
    EXPECT_EQ(get("box").getOpacity(), 0);
    EXPECT_THAT(ends, ElementsAre(Stopped));
    EXPECT_THAT(owner->heard(), ElementsAre("stop slide", "end fade"));
    EXPECT_THAT(listener->heard(), ElementsAre("stop slide"));
    EXPECT_EQ(player().getRunningSequenceName(), nullptr);
    EXPECT_EQ(player().getLastCompletedSequenceName(), "fade");
}

// Intro's 0.5 s and fade's 1 s fit into 1.6 s. The callback passes on to fade and is called a
// second time at its end; the listener is dropped after intro.
TEST_F(Player, AChainKeepsItsCallbackButNotItsListener) {
    player().runAnimationsForSequenceIdTweenDuration(kIntro, 0, noteEnds(), listener);
    runFor(1.6f);
    EXPECT_THAT(ends, ElementsAre(Chained, Finished));
    EXPECT_THAT(owner->heard(), ElementsAre("chain intro", "end intro", "end fade"));
    EXPECT_THAT(listener->heard(), ElementsAre("chain intro", "end intro"));
}

TEST_F(Player, ALoopMovesOnInEveryFrameAndItsRoundsLastTheirLength) {
    player().runAnimations("loop");
    // Only brings the loop to time 0. From there 90 degrees in 30 frames make 3 a frame: frame 29
    // shows 87, frame 30 is back at 0, frame 31 shows 3.
    tick();
    for (int frame = 1; frame <= 100; ++frame) {
        tick();
        ASSERT_NEAR(get("other").getRotation(), frame % 30 * 3, 0.01) << "frame " << frame;
    }
    EXPECT_EQ(std::ranges::count(owner->heard(), "end loop"), 3);
}

TEST_F(Player, AChainedSequenceMayEndItselfAtItsVeryStart) {
    show(R"(<scene> <timeline name="a" length="0.1" next="b" autoplay="true"/>
        <timeline name="b"> <callback at="0" name="owner:first"/> <callback at="0.01" name="owner:second"/> </timeline>
        <Node/> </scene>)",
         owner);
    // No delegate is set for this scene, so the owner hears callbacks but no chain or end reports.
    // The first callback of b removes the scene, and the one due 0.01 s later must stay silent.
    owner->react = [this](const std::string&) { root->removeFromParent(); };
    runFor(0.3f);
    EXPECT_THAT(owner->heard(), ElementsAre("first"));
}

// Fade is stopped under its own tag 1. The fade that follows intro at 0.5 s inherits tag 2, as its
// stop at 0.6 s shows.
TEST_F(Player, ReportsCarryTheTagThatTheSequenceWasStartedWith) {
    player().runAnimationsWithTag(kFade, 1);
    player().runAnimationsWithTag(kIntro, 2);
    runFor(0.6f);
    player().stopAllNodeAction();
    const uint8_t opacity = get("box").getOpacity();
    runFor(1);
    EXPECT_THAT(owner->heard(), ElementsAre("stop fade #1", "chain intro #2", "end intro #2", "stop fade #2"));
    EXPECT_EQ(get("box").getOpacity(), opacity);
}

TEST_F(Player, UnknownNamesAndIdsLeaveTheRunningSequenceAlone) {
    player().runAnimations("fade");
    player().runAnimations("nothing");
    player().runAnimations(77, 0);
    EXPECT_STREQ(player().getRunningSequenceName(), "fade");
    EXPECT_EQ(player().getSequenceDuration("nothing"), 0);
}

TEST_F(Player, ANodeKeepsItsTimelinesWhereTheOneMovedToItHasNone) {
    // Gives the root a base value but no timeline; moving from it must not wipe out the sequences
    // of the box.
    player().setBaseValue(Value(), root, "rotation");
    player().moveAnimationsFromNode(root, &get("box"));
    EXPECT_TRUE(player().getNodeSequences(&get("box"))->contains(kSlide));
}

// The 0.75 s tween holds back the track but not the callback at 0.5 s. After 1.25 s the track is
// 0.5 s in, so x is near 50, and the end comes at 1.75 s.
TEST_F(Player, ATweenDelaysTracksAndCompletionButNotChannels) {
    player().runAnimations("slide", 0.75f);
    runFor(0.6f);
    EXPECT_EQ(get("box").getPosition(), Vec2(7, 7));
    EXPECT_THAT(owner->heard(), ElementsAre("half"));
    runFor(0.65f);
    EXPECT_NEAR(get("box").getPositionX(), 50, 4);
    EXPECT_THAT(owner->heard(), IsEmpty());
    runFor(0.6f);
    EXPECT_THAT(owner->heard(), ElementsAre("end slide"));
}

// At double speed the track is done after 0.5 s, yet the sequence still counts its full second and
// is running at 0.6 s.
TEST_F(Player, SpeedChangesTracksButNotTheCompletion) {
    player().runAnimations("slide");
    player().updateSpeed(2);
    runFor(0.6f);
    EXPECT_EQ(get("box").getPositionX(), 100);
    EXPECT_STREQ(player().getRunningSequenceName(), "slide");
}

TEST_F(Player, MayBeRestartedFromTheReportOfAnEndOrAStop) {
    owner->react = [this](const std::string& line) {
        if (line == "stop slide" || line == "end fade")
            player().runAnimations("fade");
    };
    player().runAnimations("slide");
    player().stopAllNodeAction();
    // Long enough for two rounds of fade, the first begun by the stop of slide and the second by
    // the end of the first. A third is then running, hence the "stop fade" heard next.
    runFor(2.1f);
    EXPECT_THAT(owner->heard(), ElementsAre("stop slide", "end fade", "end fade"));

    player().runAnimations("slide");
    // Reports the stop of slide, and the reaction starts fade before this call returns. Fade wins,
    // and loop is reported as stopped.
    player().runAnimations("loop");
    runFor(1.1f);
    EXPECT_THAT(owner->heard(), ElementsAre("stop fade", "stop slide", "stop loop", "end fade"));
    EXPECT_EQ(get("other").getRotation(), 0) << "the wish made inside the report is the later one";
}

TEST_F(Player, AListenerHearsOfTheStopWhenAReportPlaysSomethingElseInItsPlace) {
    owner->react = [this](const std::string& line) {
        if (line == "stop slide")
            player().runAnimations("fade");
    };
    player().runAnimations("slide");
    player().runAnimationsWithListen(kLoop, listener);
    runFor(1.1f);
    EXPECT_THAT(listener->heard(), ElementsAre("stop loop"));
}

struct RemovedFromReport : Player, testing::WithParamInterface<const char*> {};

TEST_P(RemovedFromReport, TheSceneGoesWithoutHarm) {
    owner->react = [this](const std::string& line) {
        if (line == GetParam())
            root->removeFromParent();
    };
    for (const char* name : {"slide", "loop", "fade"}) {
        // root turns false once the scene is gone. The clock still runs on for each name, so that
        // anything left pending would come due.
        if (root)
            player().runAnimations(name);
        runFor(0.7f);
    }
    EXPECT_FALSE(root);
    // Only the fixture's own reference may remain; a higher count would mean that the dead scene
    // still holds its owner.
    EXPECT_EQ(owner->getReferenceCount(), 1u);
}

INSTANTIATE_TEST_SUITE_P(Reports, RemovedFromReport, testing::Values("half", "stop slide", "chain loop", "end loop"));

TEST_F(Player, SkipsNodesThatHaveDiedAndTellsAWaitingListenerOfItsOwnDeath) {
    get("box").removeFromParent();
    // Slide animates the box that was just removed, so the start has to cope with a track whose
    // node is gone.
    player().runAnimationsWithListen(kSlide, listener);
    tick(2);
    root->removeFromParent();
    tick();
    EXPECT_THAT(listener->heard(), ElementsAre("released"));
}

TEST_F(Player, ARootThatIsADelegateIsToldInsteadAndDiesThoughItsCallbacksArePending) {
    library->registerNodeLoader<LoaderOf<RecordingOwner>>("Owner");
    const char* xml =
        R"(<scene> <timeline name="t" length="0.1" autoplay="true"> <callback at="0.05" name="cue"/> </timeline>
                         <Layer class="Owner"/> </scene>)";
    // The cast to a reference throws if the loader did not build the registered class.
    auto& screen = dynamic_cast<RecordingOwner&>(*show(xml));
    player().setDelegate(owner);
    runFor(0.2f);
    EXPECT_THAT(screen.heard(), ElementsAre("loaded Owner", "cue", "end t"));
    EXPECT_THAT(owner->heard(), IsEmpty());

    // Read again but not shown: one frame later the scene must be gone, although its cue at 0.05 s
    // is still pending.
    read(xml);
    tick();
    EXPECT_FALSE(root);
}

TEST_F(Player, ChannelsFireInOrderAtTheirTimes) {
    const auto audio = RecordingAudio::install();
    std::vector<std::string> events;
    // Listeners have to be in place before show, because the autoplay timeline sends its first
    // event at time 0.
    EventDispatcher::getInstance()->addCustomListener(
        "KIVAnimationManager_ActionForCallbackChannel_KivWiseEvent",
        [&](const CustomEvent& event) { events.push_back(*static_cast<std::string*>(event.userData)); });
    EventDispatcher::getInstance()->addCustomListener("__CallFuncSelector__late",
                                                      [&](const CustomEvent&) { events.push_back("late"); });
    Vibrator::getInstance()->setEnable(true);
    Vibrator::getInstance()->setMotor({[&](int a, int b) { events.push_back(format("shake %d %d", a, b)); }});
    show(R"(<scene> <timeline name="t" length="1" autoplay="true">
        <callback at="0" name="event:first"/> <callback at="0.2" name="owner:unknown"/> <callback at="0.5" name="owner:late"/>
        <sound at="0.1" file="fx/a.b.ogg"/> <sound at="0.5" file="muted.ogg"/>
        <soundEvent at="0.2" value="bank boom flag pitch=0.5"/> <shake at="0.3" value="40 2"/>
    </timeline> <Node/> </scene>)",
         owner);

    runFor(0.45f);
    EXPECT_THAT(owner->heard(), IsEmpty());
    // Falls between the sounds at 0.1 s and 0.5 s, so the first is played and muted.ogg is not.
    EngineConfig::setSBXAudioEnable(false);
    runFor(0.1f);
    EXPECT_THAT(owner->heard(), ElementsAre("late"));
    EXPECT_THAT(events, ElementsAre("first", "shake 40 2", "late"));
    // Only the last extension is cut off: fx/a.b.ogg is played as fx/a.b.
    EXPECT_THAT(audio->played, ElementsAre("fx/a.b", "bank boom flag pitch=0.5/0"));
}

} // namespace
