/*
 * Keeps the hand and up to two waiting bubbles loaded and animates the moves between them. When
 * the hand is empty, usePre1AsShoot moves the queue up and draws new bubbles, and showMoveUp steps
 * _loading from ToHand through Waiting to Done. finishMoveUp then asks refreshShootBubble whether
 * the hand has been emptied again meanwhile. The queue's data changes at once while the pictures
 * follow, so the final layout is what brings both together. During playback the bubbles come from
 * the record instead, and clearQueue closes the queue until initShootBubble.
 */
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
/// The places of the bubbles that wait.
constexpr size_t kFirst = 1;
constexpr size_t kSecond = 2;

MBubble* drawBubble() {
    return MBubbleFactory::getInstance()->getBubble();
}

bool isPlayingBack() {
    return ScreenRecordController::getInstance()->isPlayingBack();
}

bool hasSwapItem() {
    return screen::game()->isUsedPower(power::kSwap);
}

/// Also ends whatever the bubble was doing, as on its way into the queue.
void putAt(MBubble* bubble, Node* parent, const Vec2& place) {
    if (!bubble)
        return;
    // The parent changes first, because the place is given in the new parent's coordinates.
    if (bubble->getParent() != parent)
        bubble->toOtherLayer(parent);
    bubble->stopAllActions();
    bubble->setPosition(place);
    bubble->setRotation(0);
    bubble->setScale(1);
    bubble->setOpacity(255);
    bubble->setVisible(true);
}

/// A bubble of the board's last colour, so that the first shot has something to hit.
MBubble* matchLowestBubble() {
    const MBubLoader* loader = GameCenterController::getInstance()->getBubbleLoader();
    const MMapData* level = MMapData::getInstance();
    if (!loader || loader->getBubbleMap().empty() || level->getLevelType() == MMapData::kTypeFreeFirstBubble ||
        level->isShootBubbleVector() || GameCenterController::getInstance()->getGameplayModelRing())
        return nullptr;
    // Takes the bubble with the highest key in the loader's map. If it is not a normal one, the
    // hand is left to fillQueue.
    const int id = (*loader->getBubbleMap().descending().begin()).second->getID();
    return MBubble::isNormalBubble(id) ? MBubble::create(id) : nullptr;
}

} // namespace

MBubble* MShooterLayer::getShootBubble() const {
    // A bubble on its way is already in the queue but is withheld here, so it can be neither aimed
    // nor swapped. Code that has to move it reads the queue directly.
    return _loading == Loading::ToHand ? nullptr : _queue.at(BubbleQueue::kHand);
}

MBubble* MShooterLayer::getPre1() const {
    return _queue.at(kFirst);
}

MBubble* MShooterLayer::getPre2() const {
    return _queue.at(kSecond);
}

std::array<MBubble*, 3> MShooterLayer::getAllShootBubble() const {
    // Unlike getShootBubble, this includes a bubble still on its way into the hand.
    return _queue.all();
}

int MShooterLayer::getBubbleID() const {
    return !isFlying() && !MBubble::isSpecialBubble(loadedId()) ? loadedId() : BubbleId::None;
}

Vec2 MShooterLayer::handPointIn(const Node* space) const {
    // Goes through world space, so the result fits whichever node the bubble currently hangs on.
    const Node* pivot = _role->getNodeTouch();
    return space->convertToNodeSpace(pivot->convertToWorldSpace(pivot->getContentSize().center()));
}

void MShooterLayer::updateBubblesStatus() {
    layOutWaiting();
    layOutHand();
}

void MShooterLayer::layOutWaiting() {
    putAt(getPre1(), _role->getSpShooter(), _role->getBubble1Position());
    putAt(getPre2(), _role->getSpShooter(), _role->getBubble2Position());
}

void MShooterLayer::layOutHand() {
    Node* pivot = _role->getNodeTouch();
    putAt(_queue.at(BubbleQueue::kHand), pivot, pivot->getContentSize().center());
}

void MShooterLayer::initShootBubble() {
    clearQueue();
    // Has to follow clearQueue, which leaves the queue closed.
    _loading = Loading::Done;
    if (isPlayingBack()) {
        loadRecordedQueue();
        return;
    }

    // Placed before the queue is filled, so that a matching first bubble is not preceded by a
    // random one.
    _queue.put(BubbleQueue::kHand, matchLowestBubble());
    fillQueue();
    updateBubblesStatus();
    // The item's intro shows it.
    screen::setVisible(getPre2(), false);
}

/// As many bubbles are loaded as shots are left, up to the three that the swap item turns.
void MShooterLayer::fillQueue() {
    // With the swap item, five shots left ask for three bubbles and one shot left for one. Without
    // it the most is two.
    const int most = hasSwapItem() ? 3 : 2;
    _queue.fill(std::min(screen::game()->getStepNum(), most), drawBubble);
}

void MShooterLayer::loadRecordedQueue() {
    const ScreenRecordController* recorder = ScreenRecordController::getInstance();
    for (size_t place = 0; place < BubbleQueue::kPlaces; ++place) {
        const int id = recorder->getStepDataShootBubbleId(static_cast<int>(place));
        // A place without a recorded bubble stays empty.
        if (MBubble* recorded = id == StepData::kNoBubble ? nullptr : MBubLoader::matchBubble(id))
            _queue.put(place, recorded);
    }
    if (recorder->hasCurrentStep())
        _queue.fill(1, drawBubble);
    // Playback has no item to switch the triple aim on, so it is derived from the recorded bubble
    // in the hand.
    _threeAimLine = loadedId() == BubbleId::Bomb2;
    updateBubblesStatus();
}

void MShooterLayer::usePre1AsShoot() {
    // A closed queue stops here too, as does one whose last move is still being shown.
    if (screen::game()->getGameWinFlag() || !_queue.isEmpty(BubbleQueue::kHand) || _loading != Loading::Done ||
        !stage::scene())
        return;
    if (isPlayingBack()) {
        loadRecordedQueue();
        return;
    }

    // Both must be read before moveUp shifts the places.
    const bool oneWaits = getPre1();
    const bool twoWait = getPre2();
    _queue.moveUp();
    fillQueue();
    // If nothing waited, there is no move to show, and what has just been drawn is simply laid
    // out.
    if (oneWaits)
        showMoveUp(twoWait);
    else
        updateBubblesStatus();
}

/// Of the bubbles in the queue, those that have just been drawn are not on the screen yet.
void MShooterLayer::showMoveUp(bool twoWaited) {
    MBubble* newcomer = nullptr;
    for (const size_t place : {kFirst, kSecond}) {
        // A missing parent marks a bubble as just drawn. If there are two, the later place decides
        // which one the character's animation is played for.
        if (MBubble* bubble = _queue.at(place); bubble && !bubble->getParent())
            newcomer = bubble;
    }
    // The character brings it, never so quickly that its place is still taken.
    const float reload = newcomer ? std::max(_role->playShootBoxAnim(newcomer->getID()), 2 * kPopTime) : 0;
    // With two waiting and nothing new, the hand is loaded without the pop.
    const float popTime = twoWaited && !newcomer ? 0 : kPopTime;
    popIntoHand(_queue.at(BubbleQueue::kHand), popTime, twoWaited || !newcomer);
    // After moveUp the first place holds what was the second bubble. With a reload of 1 second it
    // starts to slide at 0.6 and arrives at 0.7.
    if (twoWaited)
        getPre1()->runAction(
            act::sequence({act::delay(0.6f * reload), act::moveTo(kSlideTime, _role->getBubble1Position())}));
    if (newcomer) {
        // Both places are checked, since two bubbles may be new at once.
        for (const auto& [place, position] :
             {std::pair(kFirst, _role->getBubble1Position()), std::pair(kSecond, _role->getBubble2Position())}) {
            if (MBubble* bubble = _queue.at(place); bubble && !bubble->getParent())
                bringIn(bubble, reload, position);
        }
    }

    const float untilLoaded = 2 * popTime;
    // A reload of 0.5 and a pop of 0.15 load the hand at 0.3 and end the move at 0.6. The result
    // is not below untilLoaded, so the second delay cannot be negative.
    const float untilQuiet = newcomer || twoWaited ? std::max(reload + kSlideTime, untilLoaded) : untilLoaded;
    _loading = Loading::ToHand;
    runAction(act::tagged(
        kQueueTag, act::sequence({act::delay(untilLoaded), act::call([this] {
                                      // From here getShootBubble answers the bubble, so it can be
                                      // shot while the others are still moving.
                                      _loading = Loading::Waiting;
                                      // Hangs the bubble on the hand itself, ends its pop and sets
                                      // its final pose.
                                      layOutHand();
                                  }),
                                  act::delay(untilQuiet - untilLoaded), act::call([this] { finishMoveUp(); })})));
}

void MShooterLayer::bringIn(MBubble* newcomer, float wait, const Vec2& place) {
    // Every newcomer starts from the second place, even one meant for the first, and stays hidden
    // until the wait is over.
    putAt(newcomer, _role->getSpShooter(), _role->getBubble2Position());
    newcomer->setRotation(-110);
    newcomer->setOpacity(100);
    newcomer->setVisible(false);
    newcomer->runAction(act::sequence(
        {act::delay(wait), act::show(),
         act::spawn({act::moveTo(kSlideTime, place), act::rotateTo(kSlideTime, 0), act::fadeIn(kSlideTime)})}));
}

void MShooterLayer::popIntoHand(MBubble* bubble, float seconds, bool anticipate) {
    // Runs between shrinking and growing, while the scale is 0, so the jump is not seen. The
    // hand's point is taken at that moment and fits a hand that has turned since.
    const auto snapToHand = [this, bubble] {
        bubble->setPosition(handPointIn(bubble->getParent()));
        bubble->setRotation(_role->getNodeTouch()->getRotation());
    };
    Action* shrink = act::scaleTo(seconds, 0);
    bubble->runAction(act::sequence({anticipate ? act::easeBackIn(shrink) : act::easeBackOut(shrink),
                                     act::call(snapToHand), act::easeBackOut(act::scaleTo(seconds, 1))}));
}

void MShooterLayer::finishMoveUp() {
    _loading = Loading::Done;
    // A lone waiting bubble is put back into its own place for what goes with it: the layout, the
    // hints and the board's renewal.
    if (getPre1() && !getPre2())
        pre1WithoutPre2CallBack(getPre1());
    // A quick player has shot again meanwhile, or has won more shots.
    if (screen::game()->getStepNum() > 0)
        refreshShootBubble();
}

void MShooterLayer::pre1WithoutPre2CallBack(MBubble* joining) {
    // Once the level is won the place is emptied instead, and the rest is skipped.
    _queue.put(kFirst, screen::game()->getGameWinFlag() ? nullptr : joining);
    if (!getPre1())
        return;
    layOutWaiting();
    showBubbleLight();
    MBubbleMng::getInstance()->renewShootBubbles();
}

void MShooterLayer::pre1WithPre2CallBack(MBubble* joining) {
    // The hand is emptied before the queue moves up, and the joining bubble then takes the last
    // place.
    _queue.put(BubbleQueue::kHand, nullptr);
    _queue.moveUp();
    _queue.put(kSecond, joining);
    updateBubblesStatus();
    showBubbleLight();
}

void MShooterLayer::getpre2BubbleNoStep() {
    // Draws without looking at the shots left, unlike fillQueue.
    if (!getPre2())
        _queue.put(kSecond, drawBubble());
    updateBubblesStatus();
}

void MShooterLayer::refreshShootBubble() {
    if (_queue.isEmpty(BubbleQueue::kHand)) {
        // A record is read on by the shot that lands.
        if (!isPlayingBack() || isReady())
            usePre1AsShoot();
    } else if (_loading == Loading::Done && !isPlayingBack()) {
        // Reached only with a loaded hand and no move in progress; laying out earlier would cut
        // the running animations short.
        fillQueue();
        updateBubblesStatus();
    }
}

void MShooterLayer::swithBubble() {
    MBubble* hand = getShootBubble();
    MBubble* first = getPre1();
    MBubble* second = getPre2();
    // The last waiting bubble must be at full size, so a swap cannot begin while it is still
    // growing.
    if (!hand || !first || _loading != Loading::Done || (second ? second : first)->getScale() != 1)
        return;
    // Holds shots back until ballChangeOverCallBack sets the launcher ready again.
    setIsReady(false);
    Sound::Shared()->playSoundEffect("_ba_swap.mp3");

    Node* figure = _role->getSpShooter();
    const Vec2 handPoint = handPointIn(figure);
    const Vec2 lastPlace = second ? _role->getBubble2Position() : _role->getBubble1Position();
    const Vec2 dip(0, static_cast<int>(hand->getContentSize().height / 2));
    constexpr float kHalf = kSwapTime / 2;

    // The waiting bubbles are set to their places and the hand's bubble joins them on the figure,
    // so all three moves share one coordinate space.
    layOutWaiting();
    putAt(hand, figure, handPoint);
    // The bubble sinks while it shrinks to nothing, jumps below the last place unseen, and rises
    // there as it grows back.
    hand->runAction(act::spawn({act::sequence({act::moveTo(kHalf, handPoint - dip), act::moveTo(0, lastPlace - dip),
                                               act::moveTo(kHalf, lastPlace)}),
                                act::sequence({act::scaleTo(kHalf, 0), act::scaleTo(kHalf, 1)})}));
    first->runAction(act::jumpTo(kSwapTime, handPoint, 56, 1));
    if (second)
        second->runAction(act::jumpTo(kSwapTime, _role->getBubble1Position(), 32, 1));
    // The order changes now and the pictures arrive later. The local pointers still name the
    // bubbles by their old places.
    _queue.rotate();
    runAction(act::tagged(kQueueTag, act::after(kSwapTime, [this] { ballChangeOverCallBack(); })));
}

void MShooterLayer::ballChangeOverCallBack() {
    setIsReady(true);
    // updateCollimation refuses to trace for a bubble in the hand that is not valid.
    if (MBubble* hand = getShootBubble())
        hand->setIsValid(true);
    updateBubblesStatus();
}

void MShooterLayer::renewBubbles() {
    // A record holds the colours as they were at each shot.
    if (isPlayingBack())
        return;
    if (GameCenterController::getInstance()->getGameplayModelRing())
        return renewForRings();
    for (MBubble* bubble : getAllShootBubble()) {
        // Power bubbles keep their id. A negative id from the factory becomes 0.
        if (bubble && !bubble->isSpecial())
            bubble->setID(std::max(MBubbleFactory::getInstance()->getBubbleID(), 0));
    }
}

void MShooterLayer::renewForRings() {
    const RollRingModule* rings = RollRingModule::getInstance();
    std::set<int> reachable;
    rings->staticsCanExitsBubIds(reachable);
    // If the loaded colour can still be reached, nothing changes, even if a waiting one cannot.
    if (reachable.empty() || reachable.contains(loadedId()))
        return;
    for (MBubble* bubble : getAllShootBubble()) {
        if (bubble && !bubble->isSpecial() && !reachable.contains(bubble->getID()))
            bubble->setID(rings->getRandomShootBubId());
    }
}

void MShooterLayer::setShootBubble(MBubble* bubble) {
    // Holds a reference from the start, so a bubble that finds no hand to replace is released by
    // discard.
    RefPtr<MBubble> offered = bubble;
    if (!offered || !getShootBubble()) {
        discard(offered);
        return;
    }
    // A plain bubble is noted by its id alone, before the new one takes its place.
    _saved.reset();
    if (MBubble::isNormalBubble(loadedId()))
        _saved.emplace().setID(loadedId());
    _queue.put(BubbleQueue::kHand, offered);
    updateBubblesStatus();
}

void MShooterLayer::recoverShootBubble() {
    if (!_saved)
        return;
    // The id is read before the call, which itself resets what was saved.
    setShootBubble(MBubLoader::matchBubble(_saved->getID()));
    // Drops what setShootBubble may have noted just now, so a second call does nothing.
    _saved.reset();
}

void MShooterLayer::setShootRoleState(int state) {
    if (state == kUnchanged)
        return;
    // Any state that is not listed also leads to breathing. An ended level empties the launcher,
    // and a lost one plays the losing animation as well.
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
    // The pending steps must stop before the queue is closed; otherwise their callbacks would set
    // _loading back to Waiting or Done.
    stopAllActionsByTag(kQueueTag);
    _queue.clear();
    _saved.reset();
    _loading = Loading::Closed;
}
