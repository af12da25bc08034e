/*
 * Moves an item button through its states and keeps its look, its count and the launcher's bubble
 * in step with them. A press either opens the lucky box or goes to `act`, which arms or takes back
 * a bubble for items that have one and uses up the others at once. Arming costs nothing: the count
 * falls in `useItem`, after the shot. The counts live in `GamePowerController`; the cell only
 * remembers how many of them are temporary, and its destructor takes those away again.
 */
#include "Classes/Game/GamePower/MGameItemCell.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Tool/Sound.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

namespace {

GamePowerController* items() {
    return GamePowerController::getInstance();
}

// These types start as `kReady`, and `playAnim` leaves them alone, so a count of zero does not
// turn them into a lucky box there.
bool isWonBeforeLevel(int type) {
    return type == power::kAimLine || type == power::kSwap;
}

} // namespace

MGameItemCell::MGameItemCell() {
    bindMember("btnUseItem", _button);
    bindMember("spIcon", _icon);
    bindMember("lbNum", _countLabel);
    bindMember("lbCountdiwn", _countdownLabel);
    bindMember("spUsable", _usedMark);
    bindMember("spAdd", _addMark);
    bindMember("spMark", _newMark);
    bindMember("nodeItem", _itemLook);
    bindMember("nodeLuck", _boxLook);
    bindMember("nodeLuckUsable", _boxReadyLook);
    bindMember("nodeLuckDisabled", _boxWaitingLook);
    bindMember("nodeAnim", _openingLook);
    bindMember("sbxFinger", _finger);
    bindControl("onUseItemClick", &MGameItemCell::onUseItemClick);
}

MGameItemCell::~MGameItemCell() {
    deleteAllTempItem();
}

MGameItemCell* MGameItemCell::Layer() {
    auto* cell = SceneFile("MGameItemCell").read<MGameItemCell>();
    if (cell)
        cell->setContent();
    return cell;
}

void MGameItemCell::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    screen::setVisible(_finger, false);
    _special = checkIsSpecialBox();
}

void MGameItemCell::setContent(const ValueMap& content) {
    _boxType = valueAt(content, "itemid").asInt();
    _range = valueAt(content, "range").asInt();
    setItemId(_boxType);
    // `kWaiting` shows neither the item nor the box; `playAnim` later chooses between them by the
    // count.
    setState(isWonBeforeLevel(_itemId) ? kReady : kWaiting);
    Sound::Shared()->preloadSoundEffect(kFingerSound);
}

void MGameItemCell::setItemId(int type) {
    _itemId = type;
    screen::setFrame(_icon, GamePowerController::getIconName(type));
}

int MGameItemCell::getBubbleIdFormItemId() const {
    return power::bubbleIdOf(_itemId);
}

// Both scales apply to the picture, so 0.5 and 0.8 give 0.4. If either node is gone, the answer is
// 1.
float MGameItemCell::getItemIconScale() const {
    return _itemLook && _icon ? _itemLook->getScale() * _icon->getScale() : 1;
}

void MGameItemCell::setState(State state) {
    _state = state;
    const bool holdsItem = state == kReady || state == kUsed || state == kArmed;
    const bool isBox = state == kLuckyBox || state == kOpening;
    if (_icon)
        _icon->setColor(Color3B::white());
    screen::setVisible(_button, state != kSpent);
    screen::setVisible(_itemLook, holdsItem);
    screen::setVisible(_boxLook, isBox);
    screen::setVisible(_openingLook, state == kOpening);

    // The marks and the count are set only for states that belong to an item. In the box states
    // and in `kWaiting` they keep their last setting.
    if (holdsItem || state == kSpent) {
        screen::setVisible(_usedMark, state == kUsed || state == kArmed);
        screen::setVisible(_countLabel, state == kReady || state == kArmed);
        screen::setVisible(_addMark, false);
        screen::setVisible(_newMark, false);
    }
    if (isBox)
        screen::setVisible(_countdownLabel, state == kLuckyBox);
    if (state == kOpening)
        screen::setVisible(_boxReadyLook, false);
}

void MGameItemCell::playAnim() {
    screen::setNumber(_countLabel, count());
    if (_itemId == power::kBack) {
        screen::game()->cancelPower(_itemId);
        // `act` uses such an item only in `kReady`, so a press does nothing while the button is
        // `kUsed`.
        setState(kUsed);
    } else if (!isWonBeforeLevel(_itemId)) {
        showCountOrBox();
    }
    screen::setVisible(_boxWaitingLook, false);
    reportShown();
}

void MGameItemCell::onUseItemClick() {
    if (screen::game()->getGameWinFlag() || _state == kSpent)
        return;
    if (_state == kLuckyBox) {
        MPlayerData::getInstance()->addCurSkill();
        MPlayerData::getInstance()->addTotalSkill();
        luckItem();
        return;
    }

    const MBubble* loaded = stage::launcher() ? stage::launcher()->getShootBubble() : nullptr;
    if (MapLevelController::getInstance()->getIsUsePower() && loaded && items()->isPowerBubble(loaded->getID()))
        return;

    // Only the item on record as in use may be pressed, so that a second press can take its bubble
    // back. While there is no such record, any item may go ahead.
    const int armed = items()->getIsUsingPower();
    if (armed != power::kNone && armed != _itemId)
        return;
    act();
    // Read after `act`, because the state it leaves decides the record: a newly armed item is
    // stored, while a bubble taken back or an item used up at once clears it.
    const bool isInHand = _state == kArmed && stage::launcher() && stage::launcher()->isReady();
    items()->setIsUsingPower(isInHand ? _itemId : power::kNone);
}

void MGameItemCell::onTouchClickCallback(Touch*, int, int) {
    onUseItemClick();
    GuideLevelController::getInstence()->nextStep();
    GuideLevelController::getInstence()->setGuideLevelListener(nullptr);
}

void MGameItemCell::act() {
    if (getBubbleIdFormItemId() != BubbleId::None) {
        toggleArmed();
        return;
    }
    if (_state != kReady)
        return;

    switch (_itemId) {
    case power::kAimLine:
    case power::kCure:
    case power::kAngel:
    case power::kDoomGuard:
    case power::kCreatorGuard:
        screen::game()->setIsUsedPower(_itemId, true);
        useItemChangeBubbleLogic(_itemId);
        [[fallthrough]];
    case power::kSwap:
        // `subItemNum` sets `kReady` or `kSpent` from the count, so `kUsed` has to follow it or it
        // would be overwritten.
        subItemNum();
        setState(kUsed);
        break;
    case power::kBack:
        // Nothing in this case replaces the state that `subItemNum` picks: from a count of 2 the
        // button becomes ready for another use, from 1 it becomes spent.
        subItemNum();
        screen::game()->cancelPower(_itemId);
        break;
    default: break;
    }
}

void MGameItemCell::toggleArmed() {
    if (_state == kReady)
        activeItem(MBubLoader::matchBubble(getBubbleIdFormItemId()));
    else if (_state == kArmed)
        activeItem(nullptr);
}

// Arms on a ready button with a bubble, and gives the plain bubble back on an armed one. Without a
// ready launcher neither happens and the state stays as it was. A bubble that was passed in but
// not loaded is removed at the end, which also covers the case where the launcher already holds
// one with the same id.
void MGameItemCell::activeItem(MBubble* bubble) {
    MShooterLayer* launcher = stage::launcher();
    const MBubble* loaded = launcher && launcher->isReady() ? launcher->getShootBubble() : nullptr;

    if (loaded && bubble && _state == kReady && loaded->getID() != getBubbleIdFormItemId()) {
        // Has to come before `setShootBubble`: the other cell calls `recoverShootBubble`, which
        // must not act on the bubble loaded here. This cell is still `kReady`, so the search for
        // armed cells passes over it.
        takeBackOtherItem();
        launcher->setShootBubble(bubble);
        launcher->setIsThreeAimLine(_itemId == power::kThreeBombs);
        setState(kArmed);
        return;
    }
    if (loaded && _state == kArmed) {
        launcher->recoverShootBubble();
        launcher->setIsThreeAimLine(false);
        setState(kReady);
    }
    // Its picture is on the board's layers from the moment it was made.
    if (bubble)
        bubble->removeFromParent();
}

/// The store forgets the armed item at a refused shot or press, though its bubble stays in the hand. Loaded over that,
/// this item would lose the plain bubble and leave the other button armed.
void MGameItemCell::takeBackOtherItem() {
    if (const GameItemLayer* bar = screen::itemBar()) {
        for (MGameItemCell* other : bar->getItemArray()) {
            if (other->_state == kArmed)
                other->activeItem(nullptr);
        }
    }
}

// A ready button has no bubble out and a lucky box has no item, so neither pays. An armed cell
// with a count of 1 drops to 0 and ends as `kSpent`.
void MGameItemCell::useItem() {
    if (_state != kReady && _state != kLuckyBox)
        subItemNum();
}

void MGameItemCell::useItemChangeBubbleLogic(int type) {
    MBubbleMng::getInstance()->applyItem(type);
}

int MGameItemCell::count() const {
    return items()->getPowerNumForType(_itemId);
}

// The label shows the number read back from the controller, so it cannot drift from the stored
// count.
void MGameItemCell::changeCount(int delta) {
    items()->addPowerNumForType(_itemId, delta);
    screen::setNumber(_countLabel, count());
}

void MGameItemCell::showCountOrBox() {
    setState(count() > 0 ? kReady : kLuckyBox);
}

// Temporary items are used first: with 3 held, 1 of them temporary, one use leaves 2 held and none
// temporary. At zero the button is hidden as spent, where `showCountOrBox` would offer the box.
void MGameItemCell::subItemNum() {
    _temporaryCount = std::max(_temporaryCount - 1, 0);
    changeCount(-1);
    setState(count() > 0 ? kReady : kSpent);
}

void MGameItemCell::addTempItem(int amount) {
    _temporaryCount += amount;
    changeCount(amount);
    if (count() > 0)
        endCountdown();
    setState(count() > 0 ? kReady : kSpent);
}

void MGameItemCell::cancleAddTempItem(int amount) {
    _temporaryCount -= amount;
    changeCount(-amount);
    showCountOrBox();
}

// The exchange clears the tally, so a second call, such as the destructor's, takes nothing more. A
// tally of 2 lowers the count by 2; a negative one, possible after `cancleAddTempItem`, is held at
// 0 so that it does not add items.
void MGameItemCell::deleteAllTempItem() {
    items()->addPowerNumForType(_itemId, -std::max(std::exchange(_temporaryCount, 0), 0));
}

// Cells whose item loads another bubble ignore the call.
void MGameItemCell::addItemNum(int bubbleId) {
    if (bubbleId != getBubbleIdFormItemId())
        return;
    changeCount(1);
    showCountOrBox();
}

// Bought items, like the one from `addItemNum`, stay out of `_temporaryCount`, so they remain in
// the controller when the cell is destroyed.
void MGameItemCell::buySuccess() {
    changeCount(_range);
    setState(kReady);
}
