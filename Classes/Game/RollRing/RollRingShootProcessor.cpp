/*
 * Carries a shot from the launcher to the rings and settles what it does there. hostLevel puts the
 * rings, their effects and this node on the board; then update copies the bound bubble's position
 * to the rings each frame. When the rings report a hit, onBulletCollition takes the shot from the
 * launcher and has it swallowed, burst a run or bounce off. It then renews the launcher's bubbles
 * and asks for the end test after a delay, which is longer when the centre's actor has to fly to
 * the top bar first.
 */
#include "Classes/Game/RollRing/RollRingShootProcessor.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/RollRing/RollRingDef.h"
#include "Classes/Game/RollRing/RollRingFxPlayer.h"
#include "Classes/Game/RollRing/RollRingModule.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int kRingsZ = 2000;
constexpr int kEffectsZ = 2001;
/// The height of the centre, as a share of the window's.
constexpr float kCentreHeight = 0.5f + 100 / CoreFunc::kDesignHeight;
/// The corner of the screen, which no ring passes.
constexpr Vec2 kNoBullet{0, 0};
constexpr float kPauseAfterHit = 0.5f;

RollRingModule& rings() {
    return *RollRingModule::getInstance();
}

/// Null for an id that no actor has, such as that of a power bubble.
RollRingActor* addLooseActor(int id, Node* parent, const Vec2& worldPoint, int z = 0) {
    RollRingActor* actor = RollRingDef::getInstance()->createActor(id, RollRingActor::kLoose);
    if (actor) {
        actor->setPosition(parent->convertToNodeSpace(worldPoint));
        parent->addChild(actor, z);
    }
    return actor;
}

// The copy of the shot is a child of the slot, so it moves along with the slot while it shrinks.
void swallow(int shotId, RingItem* mouth) {
    constexpr float kSeconds = 0.3f;
    if (RollRingActor* shot = addLooseActor(shotId, mouth, mouth->getWorldPosition()))
        shot->runAction(act::sequence({act::scaleTo(kSeconds, 0), act::removeSelf()}));
}

void burstRun(const RingItem* hit) {
    // The whole run is collected before the first actor goes, so deleting cannot cut it short. In
    // level 3 a hit on slot 0 of ring 2 takes six actors at the start: slots 0 and 1 and, round
    // the end, 10 to 13.
    for (RingItem* item : hit->getRing()->findRun(hit->getActor()->getIndexInRing())) {
        // Must come before the deletion, since the burst takes its place from the actor.
        item->getActor()->playExplodeFx();
        item->deleteActor();
    }
}

// The actor that was hit stays; only a copy of the shot falls away.
void bounce(int shotId, const RingItem* hit) {
    constexpr float kSeconds = 1;
    constexpr float kDrift = 50;
    constexpr float kEndY = -850;
    constexpr float kHeight = 250;
    if (RollRingActor* shot = addLooseActor(shotId, &rings(), hit->getWorldPosition(), kEffectsZ)) {
        // In the space of the rings: a copy that starts at x 100 lands at x 150, and the final
        // height does not depend on where it started.
        const Vec2 end(shot->getPositionX() + kDrift, kEndY);
        shot->runAction(act::sequence({act::jumpTo(kSeconds, end, kHeight, 1), act::removeSelf()}));
    }
}

/// A curve that dips first and then swings across the screen, differently each time.
Action* swoop(float seconds, const Vec2& start, const Vec2& target) {
    constexpr float kDip = 200;
    Random& chance = Random::effects();
    // The first control point is relative to the start, 200 to 400 below it and up to 200 to
    // either side. The second is a point in the parent's space, at a height between start and
    // target.
    const Vec2 dip{chance.range(-kDip, kDip), -chance.range(kDip, 2 * kDip)};
    const Vec2 swing{chance.range(0, screen::windowSize().width), chance.range(start.y, target.y)};
    return act::bezierTo(seconds, start + dip, swing, target);
}

void welcomeCentreActor(MGameTopBar* topBar) {
    topBar->setTargetFriendString(false);
    if (CreateBubbleItem* icon = topBar->getTargetFriend())
        icon->playAnim("2");
    Sound::Shared()->playSoundEffect("_SFX_Pet_Save.mp3");
}

} // namespace

RollRingShootProcessor* RollRingShootProcessor::getInstance() {
    static auto* instance = new RollRingShootProcessor;
    return instance;
}

RollRingShootProcessor::RollRingShootProcessor() {
    setName("RollRingShootProcessor");
    rings().setBulletDelegate(this);
    scheduleUpdate();
}

void RollRingShootProcessor::hostLevel(Node* battleLayer, int level) {
    const Size window = screen::windowSize();
    rings().attachTo(battleLayer, kRingsZ, this);
    rings().setPosition(battleLayer->convertToNodeSpace({window.width / 2, window.height * kCentreHeight}));
    rings().loadLevel(level);
    // Has to follow the rings' attachTo, which removes all their children and would take the
    // effects with it. The height in the order puts bursts above the rings, which use 0 to 4.
    RollRingFxPlayer::getInstance()->attachTo(&rings(), kEffectsZ);

    removeFromParent();
    battleLayer->addChild(this);
    scheduleUpdate();
    if (MGameTopBar* topBar = stage::topBar())
        topBar->setTargetFriendString(false);
}

void RollRingShootProcessor::bindBulletToNode(Node* bullet) {
    // The rings must not run into the place where a shot has ended.
    if (_bullet)
        rings().setBulletPos(kNoBullet);
    _bullet = bullet;
}

// Without a bubble the last position stays in force, which is why the other methods reset it to
// the corner.
void RollRingShootProcessor::update(float) {
    if (_bullet)
        rings().setBulletPos(_bullet->getWorldPosition());
}

void RollRingShootProcessor::onBulletCollition(RingItem* item) {
    // If the bubble flies on, the next update puts its real position back.
    rings().setBulletPos(kNoBullet);
    // Read now, because burstRun deletes the actor.
    const int hitId = item->getActor()->getID();
    if (hitId == RingActorId::kWindmill || !stage::launcher())
        return;
    // Asked only after the centre is ruled out, so a shot that passes the centre is left with the
    // launcher. An empty answer leaves the rings as they are.
    const std::optional<int> shotId = stage::launcher()->interceptShot();
    if (!shotId)
        return;

    // A big mouth takes a shot of any id. Otherwise a 3 that hits a 3 bursts the run, and a 2 that
    // hits a 3 bounces. A shot whose id has no actor vanishes without a copy.
    if (hitId == RingActorId::kBigMouth)
        swallow(*shotId, item);
    else if (hitId == shotId)
        burstRun(item);
    else
        bounce(*shotId, item);

    MBubbleMng::getInstance()->renewShootBubbles();
    // Tested after the burst, which may have emptied the ring round the centre.
    const float delay = rings().validateIsGameOver() ? centrActorFlyTo(kPauseAfterHit) : kPauseAfterHit;
    GameCenterController::getInstance()->checkRollRingLevelOver(delay);
}

float RollRingShootProcessor::centrActorFlyTo(float delay) {
    constexpr float kShrinkTime = 0.3f;
    constexpr float kFlyingScale = 0.7f;
    constexpr float kFlightTime = 1;
    MGameTopBar* topBar = stage::topBar();
    RollRingActor* centre = rings().getRingCnt() > 0 ? rings().getRing(0)->getItems().at(0)->getActor() : nullptr;
    if (!topBar || !centre)
        return delay;

    // Not null, since the id comes from an actor that exists. The copy lies over the original
    // until the delay is over.
    RollRingActor* flyer = addLooseActor(centre->getID(), topBar, centre->getWorldPosition());
    const Vec2 target = topBar->convertToNodeSpace(topBar->getFriendWorldPositon());
    // The centre may be gone by the time this runs, hence the weak pointer.
    const auto takeOff = [centre = WeakPtr(centre)] {
        if (centre)
            centre->setVisible(false);
        Sound::Shared()->playSoundEffect("star_01.mp3");
    };
    flyer->runAction(act::sequence({act::after(delay, takeOff), act::scaleTo(kShrinkTime, kFlyingScale),
                                    swoop(kFlightTime, flyer->getPosition(), target),
                                    act::call([topBar] { welcomeCentreActor(topBar); }), act::removeSelf()}));
    // After a hit this makes 0.5 + 0.3 + 1 = 1.8 seconds, in step with the sequence above.
    return delay + kShrinkTime + kFlightTime;
}
