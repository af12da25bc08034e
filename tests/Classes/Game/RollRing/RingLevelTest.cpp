/*
 * Plays the ring levels through the normal launcher, on top of a small board that must stay
 * untouched. A test starts a level, usually stops the rings with a chosen slot above the launcher,
 * fires and reads the slots as text, where a dash is an empty one. What becomes of a shot or a
 * freed buddy is told from the parent of its loose actor: the rings when it bounces, a slot when
 * it is swallowed, the top bar when it flies there.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/base/Strings.h"
#include "engine/text/Label.h"
#include "tests/Classes/Game/RollRing/Rings.h"
#include "tests/support/Classes/PlayedLevel.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Gameplay = GameCenterController::Gameplay;

constexpr Vec2 kStraightUp{320, 600};

class RingLevel : public PlayedLevel {
protected:
    /// The board under the rings holds two buddies, in a corner.
    void playRings(int level, int steps = 20) {
        // The first level begins with a hint, which only `restart` taps away.
        play(format("steps %d\n 15 16", steps), {.number = std::max(level + 1, 2)});
        // The level is set after the board has started, and the restart then builds its rings.
        // Ring level 0 thus starts from board level 2.
        game()->setLevel(level);
        restart(Gameplay::Rings);
    }

    static void restart(Gameplay gameplay) {
        GameCenterController::getInstance()->restart(gameplay);
        ASSERT_TRUE(runUntil([] {
            // Checked in every pass, because the hint appears some time after the restart and
            // keeps the launcher paused until it is tapped.
            if (find("Level01"))
                tap(kStraightUp);
            return !launcher()->areListenersPaused();
        }));
    }

    /// Stops the rings with that slot of that ring straight above the launcher.
    static void face(int ring, int index) {
        // All rings are stopped, not just the chosen one, so that the inner ones do not move on
        // during the shot.
        for (int i = 0; i < rings().getRingCnt(); ++i)
            rings().getRing(i)->unscheduleUpdate();
        const auto isLowest = [&] {
            return std::abs(slot(ring, index)->getPosition().angle() + toRadians(90)) < 0.01f;
        };
        // Turns the ring by its own update. The steps are small because a larger one could jump
        // over the window of 0.01, and the loop has no other way out.
        while (!isLowest())
            rings().getRing(ring)->update(0.005f);
    }

    // Replaces the loaded bubble just before firing, so the colour does not depend on the queue.
    static void shoot(int id) {
        launcher()->setShootBubble(MBubLoader::matchBubble(id));
        release(kStraightUp);
        land();
    }

    // Looks at direct children only, so an actor that sits in a slot of the rings is not mistaken
    // for one that has bounced.
    static RollRingActor* looseActorIn(const Node* parent) {
        for (Node* child : parent->getChildren()) {
            auto* actor = dynamic_cast<RollRingActor*>(child);
            if (actor && actor->getIndexInRing() == RollRingActor::kLoose)
                return actor;
        }
        return nullptr;
    }

    static std::string rescued() { return stage::topBar()->getSbxVarByName<Label>("lbCurrentFriend")->getString(); }
};

TEST_F(RingLevel, IsWonRingByRingWithItsQueueOnTheVeryLastShot) {
    playRings(0, 4);
    EXPECT_THAT(queueIds(), ElementsAre(3, 2));
    EXPECT_EQ(stage::topBar()->getTargetFriend()->getName(), "Buddyfengche");
    const std::map<int, int> board = boardIds();

    // From the outside in, each shot empties one ring, and the next must still be without a gap.
    // Three shots are spent here and the fourth hits the innermost ring.
    for (const int ring : {4, 3, 2}) {
        face(ring, 0);
        shootAt(kStraightUp);
        EXPECT_EQ(rings().getRing(ring)->countActors(), 0);
        EXPECT_EQ(slotsOf(ring - 1).find('-'), std::string::npos);
        EXPECT_EQ(boardIds(), board);
    }
    face(1, 0);
    release(kStraightUp);
    land();
    EXPECT_TRUE(game()->getGameWinFlag());

    // The weak pointer turns null when the actor is removed, so its lifetime can be watched
    // without prolonging it.
    const WeakPtr<RollRingActor> flyer = looseActorIn(stage::topBar());
    ASSERT_TRUE(flyer);
    runFor(1.75f);
    ASSERT_TRUE(flyer);
    // The buddy in the middle is hidden while its copy flies, and the counter rises only when the
    // copy has arrived, between 1.75 and 1.85.
    EXPECT_FALSE(slot(0, 0)->getActor()->isVisible());
    EXPECT_LT(flyer->getWorldPosition().distance(stage::topBar()->getFriendWorldPositon()), 120);
    EXPECT_EQ(rescued(), "0");
    runFor(0.1f);
    EXPECT_FALSE(flyer);
    EXPECT_EQ(rescued(), "1");

    EXPECT_TRUE(waitFor("MGameOverWinLayer"));
    EXPECT_FALSE(find("MGameOverFailLayer"));
}

TEST_F(RingLevel, CanBeWonWhileItsRingsTurn) {
    // True when the first thing straight above the launcher has the colour that is loaded.
    const auto colourIsAhead = [] {
        std::vector<RingItem*> ahead;
        return rings().raycast(GameCenterController::Origin, {0, 1}, ahead, true) &&
               ahead.front()->getActor()->getID() == launcher()->getBubbleID();
    };
    // A short run plays level 4 alone, a long one levels 0 to 4.
    for (int level = 5 - longRun(1, 5); level < 5; ++level) {
        playRings(level, 60);
        while (launcher()->canShoot()) {
            // The result is ignored on purpose: after 4 without a match the shot is fired anyway,
            // so that the loop comes to an end.
            runUntil(colourIsAhead, 4);
            release(kStraightUp);
            land();
            settle(0.45f);
        }
        EXPECT_TRUE(game()->getGameWinFlag()) << "level " << level;
    }
}

TEST_F(RingLevel, BouncesAnotherColourOffAndIsLostWithTheLastShot) {
    playRings(1, 2);
    face(4, 12);
    const std::string before = slotsOf(4);
    shoot(0);
    const WeakPtr<RollRingActor> bounced = looseActorIn(&rings());
    ASSERT_TRUE(bounced);
    EXPECT_EQ(bounced->getID(), 0);
    // The bounced actor starts where the shot met the ring and then falls. It is removed shortly
    // after it has left the screen at the bottom.
    EXPECT_LT(bounced->getWorldPosition().distance(slot(4, 12)->getWorldPosition()), 1);
    runFor(0.95f);
    EXPECT_LT(bounced->getWorldPosition().y, 0);
    settle(0.1f);
    EXPECT_FALSE(bounced);

    // No actor looks like a power bubble.
    shoot(BubbleId::Bomb);
    // The power bubble changes nothing in the ring either, and as the second of two shots it loses
    // the game.
    EXPECT_EQ(slotsOf(4), before);
    EXPECT_TRUE(waitFor("MGameOverFailLayer"));
}

TEST_F(RingLevel, LosesAShotToABigMouth) {
    playRings(2);
    face(4, 6);
    shoot(2);
    const WeakPtr<RollRingActor> swallowed = looseActorIn(slot(4, 6));
    ASSERT_TRUE(swallowed);
    EXPECT_EQ(swallowed->getID(), 2);
    EXPECT_FALSE(looseActorIn(&rings()));
    runFor(0.35f);
    EXPECT_FALSE(swallowed);
    // The mouth itself stays in its slot, and the ring behind it keeps its 20 actors.
    EXPECT_EQ(slotsOf(4)[6], 'M');
    EXPECT_EQ(rings().getRing(3)->countActors(), 20);
}

TEST_F(RingLevel, BurstsOnlyTheRunThatIsHitAndRecoloursWhatHasNoTargetLeft) {
    playRings(1);
    face(4, 0);
    shoot(3);
    // Ring 4 has two runs of nine with gaps between them. The run around slot 0 goes from 21 over
    // the end to 3 and bursts; the one from 8 to 16 stays.
    EXPECT_EQ(slotsOf(4), "--------333333333---------");
    EXPECT_EQ(burstsPlaying(), 9);
    settle();

    emptyRing(3);
    emptyRing(2);
    face(4, 12);
    // The waiting bubble gets the colour whose last targets are about to burst. With just the
    // innermost ring left, it must change to 1.
    launcher()->getPre1()->setID(3);
    shoot(3);
    settle();
    EXPECT_EQ(queueIds().front(), 1);
}

TEST_F(RingLevel, LetsAShotPassTheWindmillAndKeepsItOffTheBoard) {
    playRings(1, 5);
    for (const int ring : {4, 3, 2})
        emptyRing(ring);
    // Slot 2 and its neighbours are emptied, which opens a way to the middle; the actors in slots
    // 0 and 4 remain.
    face(1, 2);
    for (const int index : {1, 2, 3, 5, 6, 7})
        slot(1, index)->deleteActor();
    const std::map<int, int> board = boardIds();

    release(kStraightUp);
    EXPECT_TRUE(runUntil([] { return slot(0, 0)->isBulletInside(); }, 1));
    // While the shot is inside the windmill, the launcher must not accept another.
    EXPECT_FALSE(launcher()->isReady());
    land();
    settle();
    EXPECT_EQ(slotsOf(0) + slotsOf(1), "W1---1---");
    EXPECT_EQ(boardIds(), board);
    // The bullet is back at zero and one of the five shots is used up, so the game can go on.
    EXPECT_EQ(rings().getBulletPos(), Vec2());
    EXPECT_EQ(game()->getStepNum(), 4);
    EXPECT_TRUE(launcher()->canShoot());
}

TEST_F(RingLevel, LeavesNothingBehindForTheNextEntry) {
    playRings(1);
    face(4, 12);
    shoot(0);
    // Leaves a falling shot and a running burst behind, which the restart has to clear away.
    slot(4, 0)->getActor()->playExplodeFx();
    restart(Gameplay::Rings);
    EXPECT_FALSE(looseActorIn(&rings()));
    EXPECT_EQ(burstsPlaying(), 0);
    face(4, 12);
    shoot(3);
    // The run from 8 to 16 bursts this time and the one around slot 0 is there again, so the ring
    // was refilled.
    EXPECT_EQ(slotsOf(4), "3333-----------------33333");

    restart(Gameplay::Board);
    EXPECT_FALSE(rings().isRunning());
    EXPECT_EQ(MBubbleMng::getInstance()->getNumOfMaxBuddyBubbles(), 2);
    const size_t bubbles = boardIds().size();
    // Without rings the shot reaches the board and sticks there, which adds one bubble.
    shoot(0);
    EXPECT_EQ(boardIds().size(), bubbles + 1);
}

} // namespace
