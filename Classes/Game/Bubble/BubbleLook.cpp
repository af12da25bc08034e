/*
 * Owns the nodes that draw one bubble and puts them on the sub-layers of the game layer. Its
 * fields are strong references, so a node can leave the scene tree and come back later. Item and
 * skeleton hang under one holder, and the spider under another, so changes to a holder reach them
 * as well. Whole-bubble operations therefore walk only the list from `getNodes`, and `remove` ends
 * by detaching everything.
 */
#include "Classes/Game/Bubble/BubbleLook.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr int kSpiderZ = 500;
constexpr std::array kChainFrames{"_ball_chain_horizontal.png", "_ball_chain_left.png", "_ball_chain_right.png"};

template <class T>
void removeAndForget(RefPtr<T>& node) {
    // The field is cleared before the node is detached, while `held` keeps the node alive through
    // the call. A null field does nothing, so repeated removal is harmless.
    if (const RefPtr<T> held = std::exchange(node, nullptr))
        held->removeFromParent();
}

} // namespace

BubbleLook::BubbleLook(const MBubble& bubble) : _bubble(bubble) {}

// The layers are parents of these nodes, so merely dropping the references here would leave the
// pictures on screen.
BubbleLook::~BubbleLook() {
    remove();
}

// Only nodes with a layer as parent are listed. `_item`, `_skeleton` and `_spider` are left out
// because they move and hide with their holders; listing them would tear them out of those in
// `moveTo`.
std::array<Node*, 8> BubbleLook::getNodes() const {
    return {_sprite, _snow, _spiderHolder, _blastMarker, _chains[0], _chains[1], _chains[2], _itemHolder};
}

Sprite* BubbleLook::getSprite() const {
    return _sprite;
}

CreateBubbleItem* BubbleLook::getItem() const {
    return _item;
}

// An item takes precedence over the sprite. With neither, the result is the holder, which may be
// null.
Node* BubbleLook::getBody() const {
    return _item || !_sprite ? _itemHolder.get() : _sprite.get();
}

// Copies the bubble's transform once. Later changes to the bubble do not reach the node through
// this method.
void BubbleLook::attach(Node* node, Node* layer, int z) {
    node->setPosition(_bubble.getPosition() + _bubble.getLookOffset());
    node->setScale(_bubble.getScaleX(), _bubble.getScaleY());
    node->setRotation(_bubble.getRotation());
    layer->addChild(node, z);
}

void BubbleLook::addSprite(const std::string& frameName) {
    _sprite = Sprite::createWithSpriteFrameName(frameName);
    stage::gameLayer()->getBubbleLayer()->addChild(_sprite);
}

void BubbleLook::removeSprite() {
    removeAndForget(_sprite);
}

// Fading the holder fades what hangs in it, thanks to the cascading opacity. Without a game layer
// the holder is still made, so callers can add children to it.
void BubbleLook::makeItemHolder() {
    if (_itemHolder)
        return;
    _itemHolder = Node::create();
    _itemHolder->setCascadeOpacityEnabled(true);
    if (MGameLayer* gameLayer = stage::gameLayer())
        attach(_itemHolder, gameLayer->getItemLayer(), 0);
}

// The holder comes first because the item needs a parent. A null item only takes away the old one
// and leaves the holder in place for the next.
void BubbleLook::setItem(CreateBubbleItem* item, int z) {
    makeItemHolder();
    removeItem();
    _item = item;
    if (!item)
        return;
    _itemHolder->addChild(item, z);
    item->setPosition(_itemHolder->getContentSize().center());
}

void BubbleLook::removeItem() {
    removeAndForget(_item);
}

// A resting item is one that is held but has no parent. It returns at its own z order, so the z
// given to `setItem` survives the rest.
bool BubbleLook::wakeItem() {
    if (!_item || _item->getParent())
        return false;
    _itemHolder->addChild(_item, _item->getLocalZOrder());
    return true;
}

// Detaching without cleanup keeps the item's actions, and `_item` keeps it alive until `wakeItem`.
void BubbleLook::restItem() {
    if (_item && _item->getParent())
        _item->removeFromParentAndCleanup(false);
}

// The first skeleton stays: another is ignored until `removeSkeleton` has run.
void BubbleLook::setSkeleton(Node* skeleton) {
    if (_skeleton || !skeleton)
        return;
    makeItemHolder();
    _itemHolder->addChild(skeleton);
    _skeleton = skeleton;
}

void BubbleLook::removeSkeleton() {
    removeAndForget(_skeleton);
}

// Hiding keeps the sprite for reuse, and hiding snow that was never shown creates nothing.
void BubbleLook::showSnow(bool on) {
    if (on && !_snow && stage::gameLayer()) {
        _snow = Sprite::createWithSpriteFrameName("_ball_state_snow.png");
        attach(_snow, stage::gameLayer()->getSnowBatchNode(), 0);
    }
    if (_snow)
        _snow->setVisible(on);
}

// The slot, from 0 to 2, picks both frame and z: slot 2 gives "_ball_chain_right.png" at z 3. All
// chains thus lie above the snow, which is at z 0 on the same node.
void BubbleLook::showChain(int slot, bool on) {
    RefPtr<Sprite>& chain = _chains[slot];
    if (on && !chain && stage::gameLayer()) {
        chain = Sprite::createWithSpriteFrameName(kChainFrames[slot]);
        attach(chain, stage::gameLayer()->getSnowBatchNode(), slot + 1);
    }
    if (chain)
        chain->setVisible(on);
}

// The holder is kept even if the scene file fails to load, so the file is not tried again on the
// next call. Each call with true starts the timeline anew, also when the spider is already
// visible.
void BubbleLook::showSpider(bool on) {
    if (on && !_spiderHolder && stage::gameLayer()) {
        _spiderHolder = Node::create();
        attach(_spiderHolder, stage::gameLayer()->getSpdrLayer(), kSpiderZ);
        _spider = CreateBubbleItem::LoadFromSBXI(kSpiderFile);
        if (_spider)
            _spiderHolder->addChild(_spider);
    }
    if (_spiderHolder)
        _spiderHolder->setVisible(on);
    if (on)
        playSpider("ball_spdr");
}

void BubbleLook::playSpider(const char* timeline) {
    if (_spider)
        _spider->playAnim(timeline);
}

void BubbleLook::disarmSpider() {
    if (!_spider)
        return;
    Sprite* ban = Sprite::createWithSpriteFrameName(kBanFrame);
    ban->setScale(0.8f);
    _spider->addChild(ban);
    _spider->setVisible(false);
}

// There is no holder here, so after a failed load the field stays null and the next call with true
// tries again.
void BubbleLook::showBlastMarker(bool on) {
    if (on && !_blastMarker && stage::gameLayer()) {
        _blastMarker = CreateBubbleItem::LoadFromSBXI("BombEffect");
        if (_blastMarker)
            attach(_blastMarker, stage::gameLayer()->getBombEffectLayer(), 0);
    }
    if (_blastMarker)
        _blastMarker->setVisible(on);
}

void BubbleLook::setTint(Color3B tint) {
    for (Sprite* sprite : {_sprite.get(), _snow.get()}) {
        if (sprite)
            sprite->setColor(tint);
    }
}

// After false and then true, snow that was visible stays hidden until `showSnow(true)`.
void BubbleLook::setVisible(bool visible) {
    forEach([=, this](Node* node) {
        if (!visible || node == _sprite || node == _itemHolder)
            node->setVisible(visible);
    });
}

// All nodes get the same z, so earlier differences, such as 500 for the spider's holder, are lost.
void BubbleLook::moveTo(Node* layer, int z) {
    forEach([=](Node* node) { move(node, layer, z); });
}

void BubbleLook::move(Node* node, Node* layer, int z) {
    // The parent may hold the last reference, so without this one the node could die between the
    // two calls.
    const RefPtr<Node> held = node;
    node->removeFromParentAndCleanup(false);
    layer->addChild(node, z);
}

void BubbleLook::remove() {
    removeAndForget(_item);
    removeAndForget(_sprite);
    removeAndForget(_itemHolder);
    removeAndForget(_snow);
    for (RefPtr<Sprite>& chain : _chains)
        removeAndForget(chain);
    removeAndForget(_spiderHolder);
    removeAndForget(_blastMarker);
    // Skeleton and spider have already left the scene with their holders, so only the references
    // remain to be dropped.
    _skeleton = nullptr;
    _spider = nullptr;
}
