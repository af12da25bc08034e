/*
 * Runs the roll-ring module inside a started game and compares its geometry, turning, hits,
 * colours, runs and rays with known level tables. The fixture puts the shared module on a fresh
 * stage at a fixed centre and registers itself as the bullet delegate, so that each reported hit
 * lands in one list. Tests then load a level by number, place the shot by hand and read the slots
 * back through the support helpers. Expected values depend on the contents of levels 0 to 3, so a
 * change to those tables changes the numbers here.
 */
#include "tests/Classes/Game/RollRing/Rings.h"

#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/RollRing/RollRingConfig.h"
#include "Classes/Game/RollRing/RollRingDef.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Scene.h"
#include "tests/support/Classes/RunningGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Ring 0 has radius zero, so its single slot lies exactly on this point, and rays and world
// positions can be reckoned from it.
constexpr Vec2 kCentre{320, 600};

class Rings : public RunningGame, public RollRingBulletDelegate {
protected:
    Rings() {
        goToTitle();
        rings().attachTo(freshStage(), 0, this);
        rings().setPosition(kCentre);
        RollRingFxPlayer::getInstance()->attachTo(&rings(), 10);
    }

    // Keeps order and repeats, so a slot that is reported twice shows up twice.
    void onBulletCollition(RingItem* item) override { hits.push_back(item); }

    /// Tests the point against the rings as they stand.
    static void probe(Vec2 point) {
        // A step of zero time runs the collision check without turning the rings, so slot
        // positions read beforehand still hold.
        rings().setBulletPos(point);
        rings().update(0);
    }

    static std::set<int> reachable() {
        std::set<int> ids;
        rings().staticsCanExitsBubIds(ids);
        return ids;
    }

    // The cast is to a reference: a node of another kind throws and fails the test instead of
    // being read as an animation.
    static bool plays(const Node* item, const char* timeline) {
        return screen::isPlaying(&dynamic_cast<const CreateBubbleItem&>(*item), timeline);
    }

    std::vector<RingItem*> hits;
};

TEST(RingTable, FillsEverySlotItCountsAndNothingBeyond) {
    const RollRingConfig* table = RollRingConfig::getInstance();
    EXPECT_FALSE(table->getData(-1));
    ASSERT_TRUE(table->getData(0));
    // The loop ends at the first number without data; the assertion on level 0 above keeps it from
    // passing without having looked at a level.
    for (int number = 0; const RollRingMapData* level = table->getData(number); ++number) {
        ASSERT_EQ(level->rings.size(), 5u);
        EXPECT_FALSE(level->getRing(-1) || level->getRing(5));
        EXPECT_THAT(level->getRing(0)->ids, ElementsAre(RingActorId::kWindmill));
        for (const RollRingData& ring : level->rings) {
            EXPECT_EQ(std::ssize(ring.ids), ring.itemCount) << "level " << number;
            // Valid indices run from 0 to itemCount - 1, so these two lie just outside either end.
            EXPECT_EQ(ring.getBubbleId(-1), RingActorId::kNone);
            EXPECT_EQ(ring.getBubbleId(ring.itemCount), RingActorId::kNone);
        }
    }
}

TEST_F(Rings, AreAsWideAsTheirTouchingSlotsNeed) {
    rings().loadLevel(0);
    // Neighbouring centres are 62 apart, which gives a radius of 31 / sin(180° / slots): 8 slots
    // need 31 / 0.3827 = 81.007 and 20 slots need 31 / 0.1564 = 198.17. The innermost ring has one
    // slot and no radius.
    for (int index = 0; const float radius : {0.0f, 81.007f, 139.31f, 198.17f, 257.18f})
        EXPECT_NEAR(rings().getRing(index++)->getRadius(), radius, 0.01);
    // Slots 19 and 0 are the two ends of a ring of 20, so the same distance between them shows
    // that the circle closes.
    EXPECT_NEAR(slot(3, 19)->getPosition().distance(slot(3, 0)->getPosition()), 62, 0.01);
    EXPECT_GT(slot(3, 1)->getPositionY(), 0);

    // With only three slots, setup places nothing and the item list stays empty.
    const RollRingData tooFew{3, 31, 1, 40, {0, 1, 2}, 0};
    auto* ring = create<RollRing>();
    ring->setup(&tooFew);
    EXPECT_THAT(ring->getItems(), IsEmpty());
}

TEST_F(Rings, TurnAtTheirSpeedOnScreenWhateverTheScale) {
    for (const float scale : {1.0f, 0.5f}) {
        rings().setScale(scale);
        rings().loadLevel(0);
        tick(60);
        // At scale 1 the angle is -360 / 10.82 = -33.3 degrees; at half scale it doubles to -66.5,
        // because a ring half as wide must turn twice as far to cover the same distance on screen.
        // Ring 4 turns the other way.
        EXPECT_NEAR(toDegrees(slot(1, 0)->getPosition().angle()), -360 / 10.82 / scale, 0.1);
        EXPECT_NEAR(toDegrees(slot(4, 0)->getPosition().angle()), 360 / 16.16 / scale, 0.1);
        EXPECT_EQ(slot(0, 0)->getWorldPosition(), kCentre);
    }
}

TEST_F(Rings, ReportTheNearestActorOnceUntilTheShotMovesOn) {
    rings().setScale(0.5f);
    rings().loadLevel(1);
    const Vec2 first = slot(4, 0)->getWorldPosition();
    const Vec2 second = slot(4, 1)->getWorldPosition();

    // At half scale, 17 units from the centre is just out of reach and 16, tried below, is just
    // within it.
    probe(first + Vec2(17, 0));
    probe(slot(4, 5)->getWorldPosition());
    EXPECT_THAT(hits, IsEmpty()) << "out of reach, and a gap";

    probe(first + Vec2(16, 0));
    // The wider bullet is tried between two neighbours. At 0.45 of the way the first slot is still
    // the nearer one and has already been reported, so the list does not grow.
    rings().setBulletRadius(31);
    probe(lerp(first, second, 0.45f));
    EXPECT_THAT(hits, ElementsAre(slot(4, 0)));

    // Past the middle the second slot is nearer and is reported; going back to the first then
    // counts as a new entry.
    probe(lerp(first, second, 0.55f));
    probe(first);
    EXPECT_THAT(hits, ElementsAre(slot(4, 0), slot(4, 1), slot(4, 0)));

    // The pointer is taken first because the slot gives its actor up in the next step, while the
    // actor itself goes on running.
    RollRingActor* actor = slot(4, 0)->getActor();
    slot(4, 0)->moveActor2Wastebin();
    probe(first);
    EXPECT_FALSE(slot(4, 0)->isBulletInside());
    EXPECT_TRUE(actor->isRunning());
}

TEST_F(Rings, OfferTheQueueAndThenTheColoursDownToTheFirstClosedRing) {
    rings().loadLevel(0);
    // The queue holds four shots; once it is used up, each further call gives -1.
    for (const int id : {3, 2, 1, 0, -1, -1})
        EXPECT_EQ(rings().getNextShootBubId(), id);
    EXPECT_THAT(reachable(), ElementsAre(3));
    rings().loadLevel(2);
    EXPECT_THAT(reachable(), ElementsAre(2));
    // One gap is enough to open the ring, so the colour behind it joins the set.
    slot(3, 7)->deleteActor();
    EXPECT_THAT(reachable(), ElementsAre(2, 3));

    rings().loadLevel(1);
    std::set<int> drawn;
    // If the four colours are equally likely, 100 draws miss one of them with a chance of about 4
    // * 0.75^100, roughly 1e-12.
    for (int i = 0; i < 100; ++i)
        drawn.insert(rings().getRandomShootBubId());
    EXPECT_THAT(drawn, ElementsAre(0, 1, 2, 3));
}

TEST_F(Rings, AreClearedWithTheInnermostAndNeverWithoutALevel) {
    rings().loadLevel(3);
    // The check comes before each deletion, so even the last of the eight actors keeps the game
    // going. The outer rings are left filled and do not matter.
    for (int index = 0; index < 8; ++index) {
        EXPECT_FALSE(rings().validateIsGameOver());
        slot(1, index)->deleteActor();
    }
    EXPECT_TRUE(rings().validateIsGameOver());

    // A number without data leaves no rings at all, which must not be mistaken for a cleared
    // board.
    rings().loadLevel(-1);
    tick();
    EXPECT_EQ(rings().getRingCnt(), 0);
    EXPECT_FALSE(rings().validateIsGameOver());
    EXPECT_EQ(rings().getNextShootBubId(), -1);
    EXPECT_EQ(rings().getRandomShootBubId(), -1);
}

TEST_F(Rings, JoinARunAcrossSlotZeroButNotAcrossGapsOrColours) {
    rings().loadLevel(3);
    ASSERT_EQ(slotsOf(3), "111-22222---3333--11");
    const auto runAt = [](int ring, int index) {
        // A multiset ignores the order of the search but keeps duplicates, so a slot collected
        // from both sides would be noticed.
        std::multiset<int> indices;
        for (const RingItem* item : rings().getRing(ring)->findRun(index))
            indices.insert(item->getActor()->getIndexInRing());
        return indices;
    };
    EXPECT_THAT(runAt(3, 0), ElementsAre(0, 1, 2, 18, 19));
    EXPECT_THAT(runAt(3, 19), ElementsAre(0, 1, 2, 18, 19));
    // Here the whole ring has one colour: the search has to stop after one round and list each
    // slot once.
    EXPECT_THAT(runAt(1, 3), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
    EXPECT_THAT(runAt(3, 3), IsEmpty());
    // Slot 6 lies in the middle of the run 4 to 8. Another colour there leaves a run of one and
    // cuts 7 and 8 off from 4 and 5.
    slot(3, 6)->createActor(0, 6);
    EXPECT_THAT(runAt(3, 6), ElementsAre(6));
    EXPECT_THAT(runAt(3, 8), ElementsAre(7, 8));
}

TEST_F(Rings, ListWhatLiesAheadOnARay) {
    rings().loadLevel(0);
    std::vector<RingItem*> items;
    // The start at 220 lies between the centres of ring 3 (198) and ring 4 (257), so slot 0 of
    // ring 4 is behind the ray. Beyond the centre the ray meets the opposite slots, at half of
    // each count: 8 / 2 = 4, 14 / 2 = 7, 20 / 2 = 10 and 26 / 2 = 13.
    EXPECT_TRUE(rings().raycast(kCentre + Vec2(220, 0), {-5, 0}, items, true));
    EXPECT_THAT(items, ElementsAre(slot(3, 0), slot(2, 0), slot(1, 0), slot(0, 0), slot(1, 4), slot(2, 7), slot(3, 10),
                                   slot(4, 13)));
    items.clear();
    // The outermost slots end at about 257 + 31 = 288, so a ray that starts at 300 and points
    // outwards meets nothing.
    EXPECT_FALSE(rings().raycast(kCentre + Vec2(300, 0), {1, 0}, items, false));
}

TEST_F(Rings, ShowEachKindOfActorAndItsBurst) {
    rings().loadLevel(2);
    const auto lookOf = [](const RingItem* item) -> Node* { return item->getActor()->getChildren().at(0); };
    const SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName("bubbles_ball_2.png");
    ASSERT_TRUE(frame);
    EXPECT_EQ(dynamic_cast<Sprite&>(*lookOf(slot(3, 4))).getSpriteFrame(), frame);
    EXPECT_TRUE(plays(lookOf(slot(0, 0)), "normal"));
    EXPECT_TRUE(plays(lookOf(slot(4, 0)), "1"));
    probe(slot(4, 0)->getWorldPosition());
    // The origin is far outside the rings, so this moves the shot out of the slot again.
    probe({});
    EXPECT_TRUE(plays(lookOf(slot(4, 0)), "1_1"));
    // Ids without an actor yield null.
    for (const int id : {-1, 7, 111})
        EXPECT_FALSE(RollRingDef::getInstance()->createActor(id, RollRingActor::kLoose));

    for (const RingItem* item : {slot(0, 0), slot(3, 4), slot(4, 0)})
        item->getActor()->playExplodeFx();
    const auto& bursts = RollRingFxPlayer::getInstance()->getChildren();
    ASSERT_EQ(bursts.size(), 2u) << "the windmill has none";
    EXPECT_TRUE(plays(bursts[0], "2"));
    EXPECT_LT(bursts[0]->getWorldPosition().distance(slot(3, 4)->getWorldPosition()), 0.01);
    EXPECT_TRUE(plays(bursts[1], "open"));
    // Bursts remove themselves when their animation has ended.
    runFor(1.1f);
    EXPECT_EQ(burstsPlaying(), 0);
}

} // namespace
