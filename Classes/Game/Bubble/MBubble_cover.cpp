/*
 * Lays covers on a bubble and takes them off again: snow, a spider, chain marks and the grey of
 * sleep. The state lives in the bubble's fields and `_look` shows it, so a change has to reach
 * both. Sleep follows the list of chain masters: the first one added puts the bubble to sleep, and
 * removing the last wakes it.
 */
#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr Color3B kSleepTint{130, 130, 130};
constexpr float kSpiderWalkTime = 14.0f / 30;
constexpr int kChainTypeCount = 3;

int chainSlotOf(int chainId) {
    return chainId - BubbleId::ChainHorizontal;
}

} // namespace

void MBubble::initSnow(bool snow) {
    _snow = snow;
    _look.showSnow(snow);
}

// With `melt` set this also takes the snow off, yet still returns true, so the caller learns of
// the snow it has just removed. The next call returns false.
bool MBubble::isSnow(bool melt) {
    if (!_snow || !melt)
        return _snow;
    initSnow(false);
    if (MGameLayer* gameLayer = stage::gameLayer()) {
        const Vec2 position = getScreenPosition() - MBubbleMng::getInstance()->getBubbleLayerPosition();
        AnimationController::getInstance()->playAnimationForNode(
            gameLayer->getBattleLayer(), "SnowEffect", "1", position, gameLayer->getRotationLayer()->getLocalZOrder());
    }
    return true;
}

void MBubble::removeRelatedBubbleSnow() {
    clearAllSelected();
    for (MBubble* neighbor : getRelatedMBubbles(true, true))
        neighbor->dropSnow();
}

void MBubble::shedCoverAfter(float time) {
    if (!_spider && !_snow)
        return;
    after(time, [this] {
        spdrDrop();
        dropSnow();
    });
}

void MBubble::setSpdr(bool on) {
    _spider = on;
    _look.showSpider(on);
}

// The field is set at once, so the bubble counts as taken during the walk, but the spider is shown
// only after 14/30 s. A `spdrDrop` in between clears the field, and then nothing is shown.
void MBubble::addSpdrFormPosition(Vec2) {
    _spider = true;
    after(kSpiderWalkTime, [this] { spdrGameOver(); });
}

void MBubble::spdrGameOver() {
    // The spider may have gone on meanwhile, or down with the bubble.
    if (_spider && _valid)
        setSpdr(true);
}

void MBubble::removeSpdr() {
    setSpdr(false);
}

void MBubble::spdrDrop() {
    if (!_spider)
        return;
    removeSpdr();
    playEffectOnScreen({BubbleLook::kSpiderFile, "ball_spdr_die"});
}

void MBubble::showHarmless() {
    addChild(Sprite::createWithSpriteFrameName(BubbleLook::kBanFrame));
}

void MBubble::recordChainType(int chainId, bool on) {
    if (!isChainBubble(chainId))
        return;
    // One bit for each chain type: slot 1 has the mask 2, so switching it on turns 1 into 3 and
    // switching it off gives 1 again.
    const int bit = 1 << chainSlotOf(chainId);
    _chainTypes = on ? _chainTypes | bit : _chainTypes & ~bit;
}

void MBubble::setChainType(int chainId, bool on) {
    if (!isChainBubble(chainId))
        return;
    _look.showChain(chainSlotOf(chainId), on);
    recordChainType(chainId, on);
}

std::map<int, bool> MBubble::getAllChainType() const {
    std::map<int, bool> types;
    for (int slot = 0; slot < kChainTypeCount; ++slot)
        types[BubbleId::ChainHorizontal + slot] = _chainTypes >> slot & 1;
    return types;
}

// A cell added twice is stored twice, but `removeChainMaster` erases all its copies in one call.
void MBubble::addChainMaster(int cellIndex) {
    if (!_asleep)
        setSleepState(true);
    _chainMasters.push_back(cellIndex);
}

// True when no master is left, even if the list was empty before.
bool MBubble::removeChainMaster(int cellIndex) {
    std::erase(_chainMasters, cellIndex);
    if (!_chainMasters.empty())
        return false;
    if (_asleep)
        setSleepState(false);
    if (isChainType())
        removeChainMasterDelay();
    return true;
}

void MBubble::setSleepState(bool asleep) {
    _asleep = asleep;
    setNormalSleep(asleep);
    if (_look.getItemHolder())
        _look.getItemHolder()->setVisible(!asleep);
    // The sprite stands in for the item, which is hidden during sleep.
    if (_mode == BubbleMode::SpriteAndItem && _look.getSprite() && _look.getItem())
        _look.getSprite()->setVisible(asleep);
    _look.playSpider(asleep ? "ball_spdr_sleep" : "ball_spdr");
}

void MBubble::setNormalSleep(bool grey) {
    _look.setTint(grey ? kSleepTint : Color3B::white());
}
