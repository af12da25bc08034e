#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleFactory.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/RollRing/RollRingModule.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

/// A bubble shrinks at its place and grows in the hand, each in this time.
constexpr float kPopTime = 0.15f;
constexpr float kSlideTime = 0.1f;
constexpr float kSwapTime = 0.2f;
/// Steps of the queue that wait on the launcher itself, where laying the bubbles out cannot stop them.
constexpr int kQueueTag = 20;

MBubble* drawBubble() {
    return MBubbleFactory::getInstance()->getBubble();
}

bool isPlayingBack() {
    return ScreenRecordController::getInstance()->isPlayingBack();
}

bool hasSwapItem() {
    return screen::game()->isUsedPower(power::kSwap);
}

void putAt(MBubble* bubble, Node* parent, const Vec2& place) {
    if (!bubble)
        return;
    if (bubble->getParent() != parent)
        bubble->toOtherLayer(parent);
    bubble->stopAllActions();
    bubble->setPosition(place);
    bubble->setRotation(0);
    bubble->setScale(1);
}

/// A bubble of the board's last colour, so that the first shot has something to hit.
MBubble* matchLowestBubble() {
    const MBubLoader* loader = GameCenterController::getInstance()->getBubbleLoader();
    const MMapData* level = MMapData::getInstance();
    if (!loader || loader->getBubbleMap().empty() || level->getLevelType() == MMapData::kTypeFreeFirstBubble ||
        level->isShootBubbleVector() || GameCenterController::getInstance()->getGameplayModelRing())
        return nullptr;
    const int id = (*loader->getBubbleMap().descending().begin()).second->getID();
    return MBubble::isNormalBubble(id) ? MBubble::create(id) : nullptr;
}

} // namespace

MBubble* MShooterLayer::getShootBubble() const {
    return _current;
}

MBubble* MShooterLayer::getPre1() const {
    return _pre1;
}

MBubble* MShooterLayer::getPre2() const {
    return _pre2;
}

std::array<MBubble*, 3> MShooterLayer::getAllShootBubble() const {
    return {_current, _pre1, _pre2};
}

int MShooterLayer::getBubbleID() const {
    return !isFlying() && !MBubble::isSpecialBubble(loadedId()) ? loadedId() : BubbleId::None;
}

Vec2 MShooterLayer::handPointIn(const Node* space) const {
    const Node* pivot = _role->getNodeTouch();
    return space->convertToNodeSpace(pivot->convertToWorldSpace(pivot->getContentSize().center()));
}

void MShooterLayer::updateBubblesStatus() {
    layOutWaiting();
    Node* pivot = _role->getNodeTouch();
    putAt(_current, pivot, pivot->getContentSize().center());
}

void MShooterLayer::layOutWaiting() {
    putAt(_pre1, _role->getSpShooter(), _role->getBubble1Position());
    putAt(_pre2, _role->getSpShooter(), _role->getBubble2Position());
}

void MShooterLayer::initShootBubble() {
    clearQueue();
    _refillAllowed = true;
    if (isPlayingBack()) {
        loadRecordedQueue();
        return;
    }

    _current = matchLowestBubble();
    if (!_current)
        _current = drawBubble();
    _pre1 = drawBubble();
    if (hasSwapItem() && screen::game()->getStepNum() >= 3) {
        // The item's intro shows it.
        _pre2 = drawBubble();
        screen::setVisible(_pre2, false);
    }
    updateBubblesStatus();
}

void MShooterLayer::loadRecordedQueue() {
    const ScreenRecordController* recorder = ScreenRecordController::getInstance();
    int position = 0;
    for (RefPtr<MBubble>* slot : {&_current, &_pre1, &_pre2}) {
        const int id = recorder->getStepDataShootBubbleId(position++);
        if (MBubble* recorded = id == StepData::kNoBubble ? nullptr : MBubLoader::matchBubble(id)) {
            discard(*slot);
            *slot = recorded;
        }
    }
    if (!_current && recorder->hasCurrentStep())
        _current = drawBubble();
    _threeAimLine = loadedId() == BubbleId::Bomb2;
    updateBubblesStatus();
}

void MShooterLayer::usePre1AsShoot() {
    if (screen::game()->getGameWinFlag() || _current || !_refillAllowed || !stage::scene())
        return;
    if (isPlayingBack()) {
        loadRecordedQueue();
        return;
    }

    const int steps = screen::game()->getStepNum();
    if (!_pre1) {
        _current = drawBubble();
        _pre1 = steps >= 2 ? drawBubble() : nullptr;
        updateBubblesStatus();
        return;
    }

    _refillAllowed = false;
    layOutWaiting();
    if (_pre2 && steps > 2)
        moveUpThree();
    else if (_pre2)
        moveUpLastTwo();
    else if (steps > 1)
        moveUpTwo();
    else
        popIntoHand(_pre1, kPopTime, true, [this] { finishMoveUp(); });
}

void MShooterLayer::moveUpThree() {
    const float reload = drawJoining();
    popIntoHand(_pre1, kPopTime, true);
    _pre2->runAction(act::sequence({act::delay(0.6f * reload), act::moveTo(kSlideTime, _role->getBubble1Position())}));
    bringInJoining(reload, _role->getBubble2Position(), [this] {
        shiftWaiting(std::exchange(_joining, nullptr));
        finishMoveUp();
    });
}

void MShooterLayer::moveUpLastTwo() {
    popIntoHand(_pre1, 0, true);
    _pre2->runAction(act::moveTo(kSlideTime, _role->getBubble1Position()));
    runAction(act::tagged(kQueueTag, act::after(kSlideTime, [this] {
                              shiftWaiting(nullptr);
                              finishMoveUp();
                          })));
}

void MShooterLayer::moveUpTwo() {
    const float reload = drawJoining();
    popIntoHand(_pre1, kPopTime, false);
    bringInJoining(reload, _role->getBubble1Position(), [this] {
        pre1WithoutPre2CallBack(std::exchange(_joining, nullptr));
        finishMoveUp();
    });
}

/// Answers how long the character takes to bring the new bubble: never so short that its place is still taken.
float MShooterLayer::drawJoining() {
    _joining = drawBubble();
    return std::max(_role->playShootBoxAnim(_joining->getID()), 2 * kPopTime);
}

void MShooterLayer::bringInJoining(float wait, const Vec2& place, std::function<void()> done) {
    putAt(_joining, _role->getSpShooter(), _role->getBubble2Position());
    _joining->setRotation(-110);
    _joining->setOpacity(100);
    _joining->setVisible(false);
    _joining->runAction(act::sequence(
        {act::delay(wait), act::show(),
         act::spawn({act::moveTo(kSlideTime, place), act::rotateTo(kSlideTime, 0), act::fadeIn(kSlideTime)}),
         act::call(std::move(done))}));
}

void MShooterLayer::popIntoHand(MBubble* bubble, float seconds, bool anticipate, std::function<void()> done) {
    const auto snapToHand = [this, bubble] {
        bubble->setPosition(handPointIn(bubble->getParent()));
        bubble->setRotation(_role->getNodeTouch()->getRotation());
    };
    const auto becomeCurrent = [this, done = std::move(done)] {
        _current = std::exchange(_pre1, nullptr);
        Node* pivot = _role->getNodeTouch();
        putAt(_current, pivot, pivot->getContentSize().center());
        if (done)
            done();
    };
    Action* shrink = act::scaleTo(seconds, 0);
    bubble->runAction(
        act::sequence({anticipate ? act::easeBackIn(shrink) : act::easeBackOut(shrink), act::call(snapToHand),
                       act::easeBackOut(act::scaleTo(seconds, 1)), act::call(becomeCurrent)}));
}

void MShooterLayer::shiftWaiting(MBubble* joining) {
    _pre1 = std::exchange(_pre2, joining);
    layOutWaiting();
}

void MShooterLayer::finishMoveUp() {
    _refillAllowed = true;
    // A quick player has shot again meanwhile. While that shot flies, its landing will ask.
    if (isReady() && screen::game()->getStepNum() > 0)
        usePre1AsShoot();
}

void MShooterLayer::pre1WithoutPre2CallBack(MBubble* joining) {
    _pre1 = joining;
    if (screen::game()->getGameWinFlag()) {
        discard(_pre1);
        return;
    }
    layOutWaiting();
    showBubbleLight();
    MBubbleMng::getInstance()->renewShootBubbles();
}

void MShooterLayer::pre1WithPre2CallBack(MBubble* joining) {
    discard(_current);
    _current = _pre1;
    shiftWaiting(joining);
    updateBubblesStatus();
    showBubbleLight();
}

void MShooterLayer::getpre2BubbleNoStep() {
    if (!_pre2)
        _pre2 = drawBubble();
    updateBubblesStatus();
}

void MShooterLayer::refreshShootBubble() {
    if (!_refillAllowed)
        return;
    if (isPlayingBack()) {
        if (isReady())
            usePre1AsShoot();
        return;
    }

    const int steps = screen::game()->getStepNum();
    if (steps >= 2 && !_current)
        _current = drawBubble();
    if (steps > 2 && !_pre1)
        _pre1 = drawBubble();
    if (steps > 3 && !_pre2 && hasSwapItem())
        _pre2 = drawBubble();
    updateBubblesStatus();
}

void MShooterLayer::swithBubble() {
    if (!_current || !_pre1 || (hasSwapItem() && !_pre2) || (_pre2 ? _pre2 : _pre1)->getScale() != 1)
        return;
    setIsReady(false);
    Sound::Shared()->playSoundEffect("_ba_swap.mp3");

    Node* figure = _role->getSpShooter();
    const Vec2 hand = handPointIn(figure);
    const Vec2 lastPlace = _pre2 ? _role->getBubble2Position() : _role->getBubble1Position();
    const Vec2 dip(0, static_cast<int>(_current->getContentSize().height / 2));
    constexpr float kHalf = kSwapTime / 2;

    layOutWaiting();
    putAt(_current, figure, hand);
    _current->runAction(act::spawn({act::sequence({act::moveTo(kHalf, hand - dip), act::moveTo(0, lastPlace - dip),
                                                   act::moveTo(kHalf, lastPlace)}),
                                    act::sequence({act::scaleTo(kHalf, 0), act::scaleTo(kHalf, 1)})}));
    _pre1->runAction(act::jumpTo(kSwapTime, hand, 56, 1));
    std::swap(_current, _pre1);
    if (_pre2) {
        _pre2->runAction(act::jumpTo(kSwapTime, _role->getBubble1Position(), 32, 1));
        std::swap(_pre1, _pre2);
    }
    runAction(act::tagged(kQueueTag, act::after(kSwapTime, [this] { ballChangeOverCallBack(); })));
}

void MShooterLayer::ballChangeOverCallBack() {
    setIsReady(true);
    if (_current)
        _current->setIsValid(true);
    updateBubblesStatus();
}

void MShooterLayer::renewBubbles() {
    // A record holds the colours as they were at each shot.
    if (isPlayingBack())
        return;
    if (GameCenterController::getInstance()->getGameplayModelRing())
        return renewForRings();
    for (MBubble* bubble : getAllShootBubble()) {
        if (bubble && !bubble->isSpecial())
            bubble->setID(std::max(MBubbleFactory::getInstance()->getBubbleID(), 0));
    }
}

void MShooterLayer::renewForRings() {
    const RollRingModule* rings = RollRingModule::getInstance();
    std::set<int> reachable;
    rings->staticsCanExitsBubIds(reachable);
    if (reachable.empty() || reachable.contains(loadedId()))
        return;
    for (MBubble* bubble : getAllShootBubble()) {
        if (bubble && !bubble->isSpecial() && !reachable.contains(bubble->getID()))
            bubble->setID(rings->getRandomShootBubId());
    }
}

void MShooterLayer::setShootBubble(MBubble* bubble) {
    RefPtr<MBubble> offered = bubble;
    if (!offered || !_current) {
        discard(offered);
        return;
    }
    _savedId = MBubble::isNormalBubble(loadedId()) ? std::optional(loadedId()) : std::nullopt;
    discard(_current);
    _current = offered;
    updateBubblesStatus();
}

void MShooterLayer::recoverShootBubble() {
    if (!_savedId)
        return;
    setShootBubble(MBubLoader::matchBubble(*_savedId));
    _savedId.reset();
}

void MShooterLayer::setShootRoleState(int state) {
    if (state == kUnchanged)
        return;
    if (state != kLevelOver && state != kLevelLost) {
        GameCenterController::getInstance()->efx_roleBreathe();
        return;
    }
    cancelAim();
    clearQueue();
    if (state == kLevelLost)
        GameCenterController::getInstance()->efx_roleLose();
}

/// The queue stays empty until the next level entry.
void MShooterLayer::clearQueue() {
    stopAllActionsByTag(kQueueTag);
    for (RefPtr<MBubble>* slot : {&_current, &_pre1, &_pre2, &_joining})
        discard(*slot);
    _savedId.reset();
    _refillAllowed = false;
}
