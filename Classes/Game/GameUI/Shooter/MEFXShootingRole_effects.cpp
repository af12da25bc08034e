/*
 * Plays the shows around a shot: gains and losses on the shot label, and the intros of the items
 * that lengthen the aim line, bring the third bubble or add shots. The intros share one running
 * delay passed by reference. addAimLineEffect overwrites it with its own length, while
 * addThreeTurnEffect and addBubbleEffect start at the delay they are given and then add to it. A
 * chain of intros therefore keeps its timing if the aim line comes first. Bubbles are taken from
 * the launcher's queue at the moment they are needed, so empty places have to be tolerated.
 */
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/Role.h"
#include "Classes/Game/GameUI/Shooter/ShootLabelEffect.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kEffectZ = 10000;
constexpr int kLastShots = 10;
// In seconds. addThreeTurnEffect adds the same time to the running delay, so the flight has ended
// before the next show begins.
constexpr float kThirdBubbleFlight = 0.3f;

int extraShots() {
    return GamePowerController::getInstance()->getPowerNumForType(power::kExtraShots);
}

} // namespace

void MEFXShootingRole::updateBubbleStepNum(int count) {
    if (_shotLabel)
        _shotLabel->setLbStepSum(count);
    // With more than ten shots again, as after a gain, the "10qiu" animation gives way to the
    // default one. At exactly ten it goes on.
    if (count > kLastShots && screen::isPlaying(this, "10qiu"))
        iPlayAnim("Default Timeline");
}

Node* MEFXShootingRole::getLbStepNum() const {
    return _shotLabel ? _shotLabel->getLbStepSum() : nullptr;
}

Vec2 MEFXShootingRole::getLbStepNumPosition() const {
    return getLbStepNum() ? getLbStepNum()->getPosition() : Vec2();
}

void MEFXShootingRole::playCure(int count, float delay) {
    playOnLabel(&ShootLabelEffect::playCureAnim, format("+%d", count), delay);
}

void MEFXShootingRole::playPoisoning(int count) {
    playOnLabel(&ShootLabelEffect::playPoisionAnim, std::to_string(count), 1.1f);
}

void MEFXShootingRole::playOnLabel(void (ShootLabelEffect::*play)(), const std::string& number, float delay) {
    if (!_shotLabel)
        return;
    _shotLabel->setLbAnimNum(number);
    // The number is set at once, but the label's animation starts after the delay. The label is
    // read again when the action fires, so it has to outlast the delay.
    runAction(act::after(delay, [this, play] { (_shotLabel.get()->*play)(); }));
}

void MEFXShootingRole::grow(Node* bubble) {
    if (bubble)
        bubble->runAction(act::scaleTo(0.15f, 1));
}

void MEFXShootingRole::addAimLineEffect(float& delay) {
    if (!_arms)
        return;
    _arms->playAnim("huan");
    // Both bubbles are looked up when the callback runs, and grow() skips an empty place.
    _arms->setCallFuncCallback([this](Node*, int) {
        grow(_launcher->getPre1());
        grow(_launcher->getShootBubble());
    });
    delay = _arms->getAnimTime("huan");
}

void MEFXShootingRole::addThreeTurnEffect(float& delay) {
    MBubble* third = _launcher->getPre2();
    QCoreLayer* effect = third && stage::scene() ? QCoreLayer::Layer("ThreeTurnEffect") : nullptr;
    const float showTime = effect ? effect->getAnimTime("1") : 0;
    // The real bubble stays hidden during the show, and flyThirdBubbleIn reveals it at the end.
    // With nothing to play it is shown at once and the delay stays as it was.
    screen::setVisible(third, showTime == 0);
    if (showTime == 0)
        return;

    // A show time other than zero proves that both the effect and the third bubble exist, so
    // neither is checked again.
    for (const char* name : {"ball1", "ball2"})
        screen::setFrame(effect->getSbxVarByName<Sprite>(name), MBubble::frameNameOf(third->getID()));
    const auto handOver = [this, effect](Node*) {
        const Node* ball = effect->getSbxVarByName<Node>("ball2");
        const Node* from = ball ? ball : effect;
        // The start point must be read before the effect is removed, since the ball belongs to it.
        // The flight begins half the ball's height above its position.
        flyThirdBubbleIn(from->getWorldPosition() + Vec2(0, from->getContentSize().height / 2));
        effect->removeFromParent();
    };
    stage::scene()->addChild(effect, kEffectZ);
    effect->playAnimN("1", handOver, delay);
    // With a delay of 0.5 and a show of 2 seconds, the next effect starts at 0.5 + 2 + 0.3 = 2.8.
    delay += showTime + kThirdBubbleFlight;
}

void MEFXShootingRole::flyThirdBubbleIn(const Vec2& worldPoint) {
    // The reference, also held by the closing callback, keeps the bubble alive should the queue
    // drop it during the flight.
    const RefPtr<MBubble> third = _launcher->getPre2();
    MBubble* standIn = third ? MBubble::create(third->getID()) : nullptr;
    if (!standIn)
        return;
    standIn->toOtherLayer(_floor);
    standIn->setPosition(_floor->convertToNodeSpace(worldPoint));
    standIn->runAction(
        act::sequence({act::moveTo(kThirdBubbleFlight, _floor->convertToNodeSpace(third->getWorldPosition())),
                       act::call([third, standIn] {
                           // Both changes happen in one step, so the place is neither empty nor
                           // doubled on the screen.
                           third->setVisible(true);
                           standIn->removeFromParent();
                       })}));
}

void MEFXShootingRole::addBubbleEffect(float& delay) {
    constexpr int kLargestShow = 4;
    constexpr float kShowTime = 61.0f / 30;
    constexpr float kWaitForShow = 50.0f / 30;

    const int count = extraShots();
    auto* game = GameModelController::getInstance();
    // The model gains the shots immediately, while the label catches up later through playCureIn.
    game->setStepNum(game->getStepNum() + count);
    // Timelines go up to "4": three extra shots play "3", and seven play "4" with "+7" as the
    // text.
    const std::string timeline = std::to_string(std::min(count, kLargestShow));
    CreateBubbleItem* effect = stage::scene() ? CreateBubbleItem::LoadFromSBXI("AddBubbleEffect") : nullptr;
    if (effect && effect->getAnimTime(timeline) > 0) {
        stage::scene()->getGameWrapperLayer()->addChild(effect, kEffectZ);
        screen::setText(effect->getByName<Label>("font1"), format("+%d", count));
        effect->playAnim(timeline, {}, true, delay);
    }
    // Scheduled even without an effect, because the label must still be brought up to date. From a
    // delay of 1 it runs at about 3.03, while the delay handed on is about 2.67.
    runAction(act::after(delay + kShowTime, [this] { playCureIn(); }));
    delay += kWaitForShow;
}

void MEFXShootingRole::playCureIn() {
    playOnLabel(&ShootLabelEffect::PlayCureInAnim, format("+%d", extraShots()), 0);
    runAction(act::after(0.2f, [] { GameModelController::getInstance()->updateStepNum(); }));
}

void MEFXShootingRole::addAimLineSoundEffect() {
    Sound::Shared()->playSoundEffect("_SFX_Pet_Save.mp3");
}

void MEFXShootingRole::onAddThreeTurnEffect() {
    // initShootBubble leaves this bubble hidden, and here it becomes visible.
    screen::setVisible(_launcher->getPre2(), true);
    grow(_launcher->getPre2());
}
