/*
 * Flies copies of a heart from this layer to the life counter in the top bar, then credits the
 * lives. setContent plays "open", after which playAddHeartAnim starts the flights and sets two
 * timers, one for the closing animation and one for the finish. The timers depend on the number of
 * hearts and not on the flights, so the lives are credited even when there is no counter to fly
 * to.
 */
#include "Classes/Game/HertSytem/AddHeartEffect.h"

#include "Classes/Game/Home/LifeValueNode.h"
#include "Classes/Game/Home/Map/MTopBar.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float kStagger = 0.2f;

float flightSeconds(int hearts) {
    return hearts == 1 ? 0.35f : hearts == 2 ? 0.25f : 13.0f / 30;
}

Node* counterHeart() {
    const LifeValueNode* counter = screen::topBar() ? screen::topBar()->getLifeValueNode() : nullptr;
    return counter ? counter->getCurNut() : nullptr;
}

} // namespace

AddHeartEffect::AddHeartEffect() {
    bindMember("heart", _heart);
}

AddHeartEffect* AddHeartEffect::Layer() {
    return SceneFile("AddHeartEffect").read<AddHeartEffect>();
}

// The bound is the number of missing lives, so the player must be below the maximum when this is
// called.
int AddHeartEffect::drawCount() {
    return 1 + Random::shared().below(MPlayerData::kMaxLife - MPlayerData::getInstance()->getLife());
}

void AddHeartEffect::setContent() {
    CoreFunc::swallowTouches(this);
    screen::play(this, "open", [this] { playAddHeartAnim(); });
}

void AddHeartEffect::playAddHeartAnim() {
    const float flight = flightSeconds(_count);
    if (const Node* target = counterHeart(); target && _heart) {
        // The scene's own heart serves as a hidden template for the copies.
        _heart->setVisible(false);
        for (int i = 0; i < _count; ++i)
            flyHeart(target, static_cast<float>(i) * kStagger, flight);
    }
    // Closing begins as the last heart takes off, and the finish comes when it lands. Three hearts
    // start at 0, 0.2 and 0.4 seconds and fly for about 0.43, so the layer closes at 0.4 and
    // finishes at about 0.83.
    const float lastStart = static_cast<float>(_count - 1) * kStagger;
    CoreFunc::DelayFunction([this] { playAnimClose(); }, this, lastStart);
    CoreFunc::DelayFunction([this] { playAddHeartAnimFinish(); }, this, lastStart + flight);
}

void AddHeartEffect::flyHeart(const Node* target, float delay, float seconds) {
    Node* parent = _heart->getParent();
    auto* heart = engine::create<Sprite>(_heart->getSpriteFrame());
    heart->setPosition(_heart->getPosition());
    heart->setScale(_heart->getScale());
    parent->addChild(heart);

    // The counter belongs to another part of the node tree, so its world position is converted
    // into the space in which the copy moves.
    const Vec2 goal = parent->convertToNodeSpace(target->getWorldPosition());
    // Fading in no time hides the copy on landing; it stays a child until the layer goes.
    heart->runAction(act::sequence({act::delay(delay),
                                    act::spawn({act::moveTo(seconds, goal), act::scaleTo(seconds, target->getScale())}),
                                    act::call(playSound), act::fadeOut(0)}));
}

void AddHeartEffect::playAnimClose() {
    screen::play(this, "close");
    screen::setVisible(_heart, false);
}

void AddHeartEffect::playSound() {
    Sound::Shared()->playSoundEffect("_SFX_Pet_Save.mp3");
}

void AddHeartEffect::playAddHeartAnimFinish() {
    screen::remove(this);
    if (MTopBar* bar = screen::topBar())
        bar->playAddAnim();
    playAddLifeAnim();
}

// The player's data changes here and not at the start, so the number rises after the hearts have
// arrived.
void AddHeartEffect::playAddLifeAnim() const {
    MPlayerData::getInstance()->addLife(_count);
}
