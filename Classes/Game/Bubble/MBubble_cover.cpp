#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr Color3B kSleepTint{130, 130, 130};
constexpr const char* kSpiderFile = "SpdrItem";
constexpr const char* kBanFrame = "_nono.png";
constexpr int kSpiderZ = 500;
constexpr float kSpiderWalkTime = 14.0f / 30;
constexpr std::array kChainFrames{"_ball_chain_horizontal.png", "_ball_chain_left.png", "_ball_chain_right.png"};

int chainSlotOf(int chainId) {
    return chainId - BubbleId::ChainHorizontal;
}

} // namespace

void MBubble::initSnow(bool snow) {
    _snow = snow;
    if (snow && !_snowOverlay && stage::gameLayer()) {
        _snowOverlay = Sprite::createWithSpriteFrameName("_ball_state_snow.png");
        attachSatellite(_snowOverlay, stage::gameLayer()->getSnowBatchNode(), 0);
    }
    if (_snowOverlay)
        _snowOverlay->setVisible(snow);
}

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
    if (on && !_spiderNode && stage::gameLayer()) {
        _spiderNode = Node::create();
        attachSatellite(_spiderNode, stage::gameLayer()->getSpdrLayer(), kSpiderZ);
        _spiderItem = CreateBubbleItem::LoadFromSBXI(kSpiderFile);
        if (_spiderItem)
            _spiderNode->addChild(_spiderItem);
    }
    if (_spiderNode)
        _spiderNode->setVisible(on);
    if (on)
        playSpiderAnim("ball_spdr");
}

void MBubble::playSpiderAnim(const char* timeline) {
    if (_spiderItem)
        _spiderItem->playAnim(timeline);
}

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
    playEffectOnScreen({kSpiderFile, "ball_spdr_die"});
}

void MBubble::setSpdrInvalid() {
    if (!_spiderItem)
        return;
    Sprite* ban = Sprite::createWithSpriteFrameName(kBanFrame);
    ban->setScale(0.8f);
    _spiderItem->addChild(ban);
    _spiderItem->setVisible(false);
}

void MBubble::showHarmless() {
    addChild(Sprite::createWithSpriteFrameName(kBanFrame));
}

void MBubble::recordChainType(int chainId, bool on) {
    if (!isChainBubble(chainId))
        return;
    const int bit = 1 << chainSlotOf(chainId);
    _chainTypes = on ? _chainTypes | bit : _chainTypes & ~bit;
}

void MBubble::setChainType(int chainId, bool on) {
    MGameLayer* gameLayer = stage::gameLayer();
    if (!isChainBubble(chainId) || !gameLayer)
        return;
    const int slot = chainSlotOf(chainId);
    RefPtr<Sprite>& overlay = _chainOverlays[slot];
    if (!overlay && on) {
        overlay = Sprite::createWithSpriteFrameName(kChainFrames[slot]);
        attachSatellite(overlay, gameLayer->getSnowBatchNode(), slot + 1);
    }
    if (overlay)
        overlay->setVisible(on);
    recordChainType(chainId, on);
}

std::map<int, bool> MBubble::getAllChainType() const {
    std::map<int, bool> types;
    for (int slot = 0; slot < kChainTypeCount; ++slot)
        types[BubbleId::ChainHorizontal + slot] = _chainTypes >> slot & 1;
    return types;
}

void MBubble::addChainMaster(int cellIndex) {
    if (!_asleep)
        setSleepState(true);
    _chainMasters.push_back(cellIndex);
}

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
    if (_itemHolder)
        _itemHolder->setVisible(!asleep);
    if (_mode == BubbleMode::SpriteAndItem && _sprite && _item)
        _sprite->setVisible(asleep);
    playSpiderAnim(asleep ? "ball_spdr_sleep" : "ball_spdr");
}

void MBubble::setNormalSleep(bool grey) {
    for (Sprite* sprite : {_sprite.get(), _snowOverlay.get()}) {
        if (sprite)
            sprite->setColor(grey ? kSleepTint : Color3B::white());
    }
}
