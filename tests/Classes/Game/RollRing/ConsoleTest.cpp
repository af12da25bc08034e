/*
 * Types commands into the debug window and tests the ring bench that one of them opens. Keys and
 * touches go through the event dispatcher, as from a real device, and the results are read from
 * the rings. The window and the rings are shared objects, so what one command leaves behind is
 * still there for the next.
 */
#include "Classes/Game/RollRing/DebugWindow.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "engine/input/EventDispatcher.h"
#include "tests/Classes/Game/RollRing/Rings.h"
#include "tests/support/Classes/RunningGame.h"

using namespace engine;
using namespace support;

namespace {

class Console : public RunningGame {
protected:
    Console() {
        // The high order puts the window above the title screen, so that it gets the taps.
        goToTitle()->addChild(DebugWindow::getInstance(), 20000);
        box = dynamic_cast<EditBox*>(find("commandBox"));
    }

    static void press(KeyCode code) {
        EventDispatcher::getInstance()->keyPressed(code);
        EventDispatcher::getInstance()->keyReleased(code);
    }

    void submit(const std::string& line) {
        box->setText(line);
        press(KeyCode::Enter);
    }

    /// Fires straight up, with the rings stopped where they start.
    static void fire() {
        // The rings turn in their updates; without stopping them, the slot that the shot meets
        // would depend on the time.
        for (int ring = 0; ring < rings().getRingCnt(); ++ring)
            rings().getRing(ring)->unscheduleUpdate();
        tap(Vec2(320, 300));
        runFor(0.6f);
    }

    EditBox* box;
};

TEST_F(Console, KnowsOneCommandAndRemembersEveryLine) {
    // Case, whole word and content matter: none of these may start the rings. Below, blanks in
    // front and a second word do no harm.
    for (const char* line : {"CRING", "", "crin", "   ", "crings x"})
        submit(line);
    EXPECT_FALSE(rings().isRunning());
    submit("  cring  now");
    EXPECT_TRUE(rings().isRunning());
    EXPECT_EQ(box->getText(), "");

    // The history goes from the newest line to the oldest and stays there. Blank lines are left
    // out, while wrong commands are kept.
    for (const char* line : {"  cring  now", "crings x", "crin", "CRING", "CRING"}) {
        press(KeyCode::UpArrow);
        EXPECT_EQ(box->getText(), line);
    }
}

TEST_F(Console, OpensItsBenchFromTheKeyboardAndIsDetachedByASceneChange) {
    tap(box);
    EventDispatcher::getInstance()->textTyped("cring");
    press(KeyCode::Enter);
    ASSERT_TRUE(rings().isRunning());
    EXPECT_EQ(rings().getLevel(), 4);
    EXPECT_EQ(rings().getWorldPosition(), Vec2(320, 568));

    // The window was a child of the old scene; the object itself lives on without a parent.
    enterLevel(2);
    EXPECT_FALSE(DebugWindow::getInstance()->getParent());
}

TEST_F(Console, ClearsTheWholeRingThatATestShotReachesExceptBigMouths) {
    submit("cring");
    const std::string mouths = slotsOf(4);
    slot(4, 19)->createActor(RingActorId::kBigMouth, 19);
    const std::string closed = slotsOf(4);
    fire();
    // The big mouth takes the shot: no slot changes, nothing bursts and the bullet is back at its
    // start.
    EXPECT_EQ(slotsOf(4), closed);
    EXPECT_EQ(burstsPlaying(), 0);
    EXPECT_EQ(rings().getBulletPos(), Vec2(320, 0));

    // The next ring has a gap at its bottom.
    emptyRing(4);
    fire();
    // The shot slips through the gap in ring 3 and clears ring 2 completely, with one burst for
    // each of ten actors. Ring 1 behind it stays whole.
    EXPECT_EQ(rings().getRing(3)->countActors(), 14);
    EXPECT_EQ(rings().getRing(2)->countActors(), 0);
    EXPECT_EQ(burstsPlaying(), 10);
    EXPECT_EQ(rings().getRing(1)->countActors(), 8);

    // Repeating the command refills the rings but adds no second bench to the window.
    const int children = DebugWindow::getInstance()->getChildrenCount();
    submit("cring");
    EXPECT_EQ(slotsOf(4), mouths);
    EXPECT_EQ(DebugWindow::getInstance()->getChildrenCount(), children);
}

TEST_F(Console, LetsAShotThatMissesFlyUntilTheNextPress) {
    submit("cring");
    tap(Vec2(620, 10));
    tick(60);
    const Vec2 reached = rings().getBulletPos();
    EXPECT_NEAR(reached.distance({320, 0}), 800, 1);
    // The touch alone halts the bullet: ten more frames do not move it.
    EventDispatcher::getInstance()->touchBegan({320, 300});
    tick(10);
    EXPECT_EQ(rings().getBulletPos(), reached);
}

} // namespace
