/*
 * Handles a rainbow shot from landing to clean-up. `validate` collects the touching chains, and
 * `sendSparks` sets their members off one after another; the hook on a member launches its spark
 * and puts its burst off until the spark has arrived. The latest of these times, `end`, then
 * governs the rest: members are scored and leave the grid, the shot itself goes off, and the
 * arrival effects fade. Effects are held by weak pointers, because the effect layer owns them.
 */
#include "Classes/Game/Bubble/Blast/MRainbowBubble.h"

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/QCoreLayer.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/draw/ParticleSystem.h"

using namespace engine;

namespace {

constexpr const char* kPop = "_BubblePong-03.mp3";
constexpr PowerKind kKind{
    .look = {.item = "ball_110Item",
             .idle = "normal",
             .burst = {"NormalEffect110", "open", kPop},
             .burstsOnLanding = false},
    .scoresAsItem = true,
};
constexpr const char* kChangeTimeline = "bian";
constexpr float kSparkSpeed = 250;
/// Long enough for the last particles of an arrival effect to die.
constexpr float kAfterglow = 2;

/// A flight as an artist drew it; every spark flies it scaled to its own distance.
struct Curve {
    // The points are in the artist's own coordinates; only their position relative to start and
    // end matters.
    Vec2 start, end, control1, control2;
};
constexpr Curve kLeftwards{{324.08f, 458.32f}, {174.5f, 729.38f}, {326.4f, 545.18f}, {311.76f, 802.14f}};
constexpr Curve kRightwards{{317.6f, 487.33f}, {464.9f, 730.14f}, {293.99f, 610.42f}, {363.67f, 866.92f}};

// Bubbles of these two families get no spark, and `settle` leaves them on the grid.
bool burstsInPlace(const MBubble* bubble) {
    return MBubble::isColor3Bubble(bubble->getID()) || MBubble::isColor7Bubble(bubble->getID());
}

void flySpark(Node* layer, Vec2 from, Vec2 to, float delay, float seconds) {
    QCoreLayer* spark = QCoreLayer::Layer("NormalEffect110_particle");
    if (!spark)
        return;
    // Free particles stay where they were emitted, so they form a trail behind the moving carrier.
    if (auto* trail = spark->getSbxVarByName<ParticleSystem>("quad"))
        trail->setPositionType(ParticleSystem::PositionType::Free);
    spark->playAnim(kChangeTimeline);
    Node* carrier = Node::create();
    carrier->addChild(spark);
    carrier->setPosition(from);
    layer->addChild(carrier);

    // The side of the goal picks the curve; a goal straight above or below takes the rightward
    // one.
    const Curve& curve = to.x < from.x ? kLeftwards : kRightwards;
    const auto carriedOver = [&](Vec2 control) {
        return CoreFunc::getControlPoint(curve.start, curve.end, control, from, to);
    };
    Action* flight = act::bezierTo(seconds, carriedOver(curve.control1), carriedOver(curve.control2), to);
    // The spark doubles in size by the middle of the flight and is back to normal on arrival.
    Action* swell = act::sequence({act::scaleTo(seconds / 2, 2), act::scaleTo(seconds / 2, 1)});
    // Removing the carrier takes the spark with it, as its child.
    carrier->runAction(act::sequence({act::delay(delay), act::spawn({flight, swell}), act::removeSelf()}));
}

} // namespace

bool MRainbowBubble::init() {
    return initWithPower(BubbleId::Rainbow, kKind);
}

float MRainbowBubble::validate() {
    setShootComboState(BubbleComboState::Keep);
    setIsValid(true);
    setVisible(true);
    BubbleList members = MBubbleMng::getInstance()->getChainedBubbles(gridLocation());
    // The shot must not be its own target; it goes off separately at `end`. With no members left,
    // `end` is 0.
    std::erase(members, this);
    playItemAnim("change");

    const float end = sendSparks(members);
    for (MBubble* member : members)
        settle(member, end);
    showLater(end, [this] { fadeArrivalEffects(); });
    explode(end);

    playPopSound(static_cast<int>(members.size()));
    removeRelatedBubbleSnow();
    playToxinBubbleAnim();
    return end;
}

float MRainbowBubble::sendSparks(BubbleList targets) {
    constexpr float fullHaste = 0.075f;
    constexpr float smallestGap = 0.005f;
    // Sparks leave in the order of the cells, whatever order the search found them in.
    std::ranges::sort(targets, {}, &MBubble::getCellIndex);
    float start = 0;
    float haste = smallestGap;
    float end = 0;
    for (MBubble* target : targets) {
        // The hook must be set before `explode` is called below. It refers to this bubble, hence
        // the guard for the case that the bubble goes first.
        if (!burstsInPlace(target))
            target->setExplodeHook(
                whileAlive(this, [this](MBubble* hit, float& time) { handleAnim(hit, getRestingPosition(), time); }));
        // The gaps shrink by 0.005 s from one target to the next: 0.075, 0.07, 0.065 and so on,
        // which starts the first three at 0.075, 0.145 and 0.21. From about the fifteenth target
        // on, the gap stays at 0.005.
        start += haste > fullHaste ? smallestGap : fullHaste + smallestGap - haste;
        haste = haste > fullHaste ? fullHaste : haste + smallestGap;
        // A near target that starts late can finish before a far one that started early, so the
        // maximum is kept and not the last value.
        end = std::max(end, target->explode(start));
    }
    return end;
}

// `time` comes in as the start of the flight and goes out later by the flight and half of the
// change animation. At 250 units a second, a goal 500 units away adds 2 seconds for the flight
// alone.
void MRainbowBubble::handleAnim(MBubble* target, Vec2 start, float& time) {
    Node* layer = stage::gameLayer()->getBombEffectLayer();
    const Vec2 goal = target->getRestingPosition();
    const float flightTime = start.distance(goal) / kSparkSpeed;
    flySpark(layer, start, goal, time, flightTime);
    time += flightTime;

    if (CreateBubbleItem* arrival = CreateBubbleItem::LoadFromSBXI("NormalEffect110_1")) {
        arrival->setPosition(goal);
        layer->addChild(arrival);
        arrival->playAnim("open", {}, false, time);
        // Remembered so that `fadeArrivalEffects` can end them all together.
        _arrivalEffects.emplace_back(arrival);
    }
    if (QCoreLayer* change = QCoreLayer::Layer("NormalEffect110_change")) {
        target->addChild(change);
        change->playAnim(kChangeTimeline, {}, false, time);
        time += change->getAnimTime(kChangeTimeline) / 2;
    }
}

// Every member gets the same `time`, that of the last hit, so the chains go together however early
// their own sparks landed.
void MRainbowBubble::settle(MBubble* member, float time) {
    member->explodeScore(time + getExplodeEffectTime());
    Sound::Shared()->playSoundEffectForDelay(time, kPop, 100);
    if (burstsInPlace(member))
        return;
    member->leaveGrid(time);
    if (auto* buddy = dynamic_cast<MBuddyBubble*>(member))
        buddy->buddyDrop(time);
    member->vanish(Vanish::Linger, time);
}

void MRainbowBubble::fadeArrivalEffects() {
    // The list is emptied as it is read, so no effect is faded twice.
    for (const WeakPtr<CreateBubbleItem>& effect : std::exchange(_arrivalEffects, {})) {
        if (!effect)
            continue;
        // Stopping the emitter only ends new particles; those already out need the node for a
        // while longer, so it is removed later.
        if (auto* emitter = effect->getByName<ParticleSystem>("quad1"))
            emitter->stopSystem();
        showLater(kAfterglow, whileAlive(effect, [item = effect.get()] { item->removeFromParent(); }));
    }
}
