/*
 * Flies a freed character to the counter of the top bar, updates the counter on arrival and then
 * removes itself. Both flights are a single action sequence on this node: wait hidden, appear with
 * sound, travel, report, remove. The target is worked out when the flight is started, so the node
 * must already have its parent and position.
 */
#include "Classes/Game/Bubble/Buddy/BlueBlue.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float kSwing = 200;
constexpr Vec2 kLandingOffset{0, 50};
constexpr float kJumpHeight = 120;

// The order decides when a level has several traits: rotation wins over colour, and colour over
// buddies.
const char* fileForLevel() {
    const MMapData* level = MMapData::getInstance();
    if (level->getIsRotateLevel())
        return "BlueFlower";
    if (level->getIsColorLevel())
        return "BlueFruit";
    return level->getIsHaveBuddyLevel() ? "BlueBlue" : "BlueDiamond";
}

} // namespace

// A missing scene file is no failure: the invisible node still flies, so the counter is still
// updated.
bool BlueBlue::init() {
    _item = CreateBubbleItem::LoadFromSBXI(fileForLevel());
    if (_item)
        addChild(_item);
    return true;
}

// Actions move a node in its parent's space, so the counter's world position is converted. Without
// a parent it stays in world coordinates.
Vec2 BlueBlue::getCounterPosition() const {
    const Vec2 counter = stage::topBar() ? stage::topBar()->getFriendWorldPositon() : Vec2{};
    return getParent() ? getParent()->convertToNodeSpace(counter) : counter;
}

void BlueBlue::buddyWrapFly(float delay, Vec2) {
    Random& random = Random::effects();
    const Vec2 start = getPosition();
    const Vec2 target = getCounterPosition();
    // The first control point lies below the start: from (300, 600) it falls at x 100 to 500 and y
    // 200 to 400. The second lies anywhere across the window, at a height between start and
    // target.
    const Vec2 dip = start + Vec2{random.range(-kSwing, kSwing), -random.range(kSwing, 2 * kSwing)};
    const Vec2 rise{random.range(0, screen::windowSize().width), random.range(start.y, target.y)};

    // Hidden until the delay has passed, when `buddyWrapShow` reveals it.
    setVisible(false);
    runAction(act::sequence({act::after(delay, [this] { buddyWrapShow(); }), act::scaleTo(0.3f, 1),
                             act::bezierTo(1, dip, rise, target), act::call(buddyWrapWalk),
                             act::call([this] { buddyWrapFlyFinished(); })}));
}

// `color` counts from 0 but the frames count from 1, so colour 0 shows "b_1.png" and reports the
// id `BubbleId::Buddy` itself.
void BlueBlue::buddyNormalWrapFly(float delay, int color) {
    if (Sprite* body = _item ? _item->getByName<Sprite>("sp") : nullptr)
        body->setSpriteFrame(format("b_%d.png", color + 1));

    setVisible(false);
    runAction(act::sequence({act::after(delay, [this] { buddyWrapShow(); }),
                             act::delay(_item ? _item->getAnimTime("fly") : 0),
                             act::jumpTo(0.5f, getCounterPosition() + kLandingOffset, kJumpHeight, 1),
                             act::call([=] { buddyNormalWrapWalk(BubbleId::Buddy + color); }),
                             act::call([this] { buddyWrapFlyFinished(); })}));
}

void BlueBlue::buddyWrapShow() {
    setVisible(true);
    flyAnim();
    Sound::Shared()->playSoundEffect("_SFX_Pet_Save.mp3", 900);
}

void BlueBlue::buddyWrapWalk() {
    if (MGameTopBar* topBar = stage::topBar())
        topBar->setTargetFriendString(true);
}

void BlueBlue::buddyNormalWrapWalk(int id) {
    if (MGameTopBar* topBar = stage::topBar())
        topBar->setTargetFriendStringWithID(id);
}

void BlueBlue::flyAnim() {
    play("fly");
    Sound::Shared()->playSoundEffectForDelay(2.0f / 30, "girl_wow.mp3", 100);
}

void BlueBlue::cheerAnim() {
    play(std::to_string(Random::effects().between(1, 3)));
}

void BlueBlue::play(const std::string& timeline) {
    if (_item)
        _item->playAnim(timeline);
}
