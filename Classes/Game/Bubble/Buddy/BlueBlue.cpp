#include "Classes/Game/Bubble/Buddy/BlueBlue.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Controller/MMapData.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float Swing = 200;
constexpr Vec2 LandingOffset{0, 50};
constexpr float JumpHeight = 120;

const char* fileForLevel() {
    const MMapData* level = MMapData::getInstance();
    if (level->getIsRotateLevel())
        return "BlueFlower";
    if (level->getIsColorLevel())
        return "BlueFruit";
    return level->getIsHaveBuddyLevel() ? "BlueBlue" : "BlueDiamond";
}

Action* tellTopBar(std::function<void(MGameTopBar&)> message) {
    return act::call([message = std::move(message)] {
        if (MGameTopBar* topBar = stage::topBar())
            message(*topBar);
    });
}

} // namespace

bool BlueBlue::init() {
    _item = CreateBubbleItem::LoadFromSBXI(fileForLevel());
    if (_item)
        addChild(_item);
    return true;
}

Vec2 BlueBlue::getCounterPosition() const {
    const Vec2 counter = stage::topBar() ? stage::topBar()->getFriendWorldPositon() : Vec2{};
    return getParent() ? getParent()->convertToNodeSpace(counter) : counter;
}

void BlueBlue::buddyWrapFly(float delay, Vec2) {
    Random& random = Random::effects();
    const Vec2 start = getPosition();
    const Vec2 target = getCounterPosition();
    const Vec2 dip = start + Vec2{random.range(-Swing, Swing), -random.range(Swing, 2 * Swing)};
    const Vec2 rise{random.range(0, stage::windowSize().width), random.range(start.y, target.y)};

    setVisible(false);
    runAction(act::sequence(
        {act::after(delay, [this] { buddyWrapShow(); }), act::scaleTo(0.3f, 1), act::bezierTo(1, dip, rise, target),
         tellTopBar([](MGameTopBar& bar) { bar.setTargetFriendString(true); }), act::removeSelf()}));
}

void BlueBlue::buddyNormalWrapFly(float delay, int color) {
    if (Sprite* body = _item ? _item->getByName<Sprite>("sp") : nullptr)
        body->setSpriteFrame(format("b_%d.png", color + 1));

    setVisible(false);
    runAction(act::sequence(
        {act::after(delay, [this] { buddyWrapShow(); }), act::delay(_item ? _item->getAnimTime("fly") : 0),
         act::jumpTo(0.5f, getCounterPosition() + LandingOffset, JumpHeight, 1),
         tellTopBar([=](MGameTopBar& bar) { bar.setTargetFriendStringWithID(BubbleId::Buddy + color); }),
         act::removeSelf()}));
}

void BlueBlue::buddyWrapShow() {
    setVisible(true);
    flyAnim();
    Sound::Shared()->playSoundEffect("_SFX_Pet_Save.mp3", 900);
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
