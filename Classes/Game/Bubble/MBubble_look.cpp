#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/action/Actions.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr int kItemZ = 199;
constexpr int kItemBelowSpriteZ = 100;
constexpr int kItemInsteadOfSpriteZ = 1;
/// How far outside the window a bubble still keeps its item.
constexpr float kCullingMargin = 60;

void moveInto(Node* layer, Node* node, int z) {
    const RefPtr<Node> held = node;
    node->removeFromParentAndCleanup(false);
    layer->addChild(node, z);
}

template <class T>
void removeAndForget(RefPtr<T>& node) {
    if (const RefPtr<T> held = std::exchange(node, nullptr))
        held->removeFromParent();
}

} // namespace

template <class Function>
void MBubble::forEachSatellite(Function function) {
    const auto& chains = _chainOverlays;
    for (Node* satellite : std::initializer_list<Node*>{_sprite, _snowOverlay, _spiderNode, _bombMarker, chains[0],
                                                        chains[1], chains[2], _itemHolder}) {
        if (satellite)
            function(satellite);
    }
}

void MBubble::attachSatellite(Node* satellite, Node* layer, int z) {
    satellite->setPosition(getPosition() + getLookOffset());
    satellite->setScale(getScaleX(), getScaleY());
    satellite->setRotation(getRotation());
    layer->addChild(satellite, z);
}

void MBubble::removeSatellites() {
    removeAndForget(_item);
    removeAndForget(_sprite);
    removeAndForget(_itemHolder);
    removeAndForget(_snowOverlay);
    for (RefPtr<Sprite>& overlay : _chainOverlays)
        removeAndForget(overlay);
    removeAndForget(_spiderNode);
    removeAndForget(_bombMarker);
    _itemSpine = nullptr;
    _spiderItem = nullptr;
}

void MBubble::removeFromParent() {
    const RefPtr<MBubble> held = this;
    removeSatellites();
    _valid = false;
    Layer::removeFromParent();
}

void MBubble::setPosition(float x, float y) {
    Layer::setPosition(x, y);
    const Vec2 position = Vec2{x, y} + getLookOffset();
    forEachSatellite([=](Node* satellite) { satellite->setPosition(position); });
}

void MBubble::setScale(float scale) {
    setScale(scale, scale);
}

void MBubble::setScale(float x, float y) {
    setScaleX(x);
    setScaleY(y);
}

void MBubble::setScaleX(float scale) {
    Layer::setScaleX(scale);
    forEachSatellite([=](Node* satellite) { satellite->setScaleX(scale); });
}

void MBubble::setScaleY(float scale) {
    Layer::setScaleY(scale);
    forEachSatellite([=](Node* satellite) { satellite->setScaleY(scale); });
}

void MBubble::setRotation(float degrees) {
    Layer::setRotation(degrees);
    forEachSatellite([=](Node* satellite) { satellite->setRotation(degrees); });
}

void MBubble::setRotationSkewX(float degrees) {
    Layer::setRotationSkewX(degrees);
    forEachSatellite([=](Node* satellite) { satellite->setRotationSkewX(degrees); });
}

void MBubble::setRotationSkewY(float degrees) {
    Layer::setRotationSkewY(degrees);
    forEachSatellite([=](Node* satellite) { satellite->setRotationSkewY(degrees); });
}

void MBubble::setAnchorPoint(const Vec2& anchor) {
    Layer::setAnchorPoint(anchor);
    forEachSatellite([=](Node* satellite) { satellite->setAnchorPoint(anchor); });
    if (_item)
        _item->setAnchorPoint(anchor);
}

void MBubble::setVisible(bool visible) {
    Layer::setVisible(visible);
    // The overlays have reasons of their own to be hidden, so showing the bubble leaves them alone.
    forEachSatellite([=, this](Node* satellite) {
        if (!visible || satellite == _sprite || satellite == _itemHolder)
            satellite->setVisible(visible);
    });
}

void MBubble::setOpacity(uint8_t opacity) {
    Layer::setOpacity(opacity);
    forEachSatellite([=](Node* satellite) { satellite->setOpacity(opacity); });
    setBubbleOpacity(opacity);
}

void MBubble::setBubbleOpacity(float opacity) {
    if (!_sprite)
        return;
    _sprite->setCascadeOpacityEnabled(true);
    _sprite->setOpacity(static_cast<uint8_t>(std::clamp(opacity, 0.0f, 255.0f)));
}

void MBubble::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible())
        return;
    if (getChildrenCount() > 0)
        return Layer::visit(renderer, parentTransform, parentFlags);

    const Size window = screen::windowSize();
    const Rect view(-kCullingMargin, -kCullingMargin, window.width + 2 * kCullingMargin,
                    window.height + 2 * kCullingMargin);
    if (!view.contains(parentTransform.transformPoint(getPosition())))
        return onBubbleExit();
    onBubbleEnter();
    Layer::visit(renderer, parentTransform, parentFlags);
}

void MBubble::onBubbleEnter() {
    if (std::exchange(_itemAttached, true) || !_item)
        return;
    _itemHolder->addChild(_item, _item->getLocalZOrder());
    playEnterAnim();
}

void MBubble::onBubbleExit() {
    if (std::exchange(_itemAttached, false) && _item)
        _item->removeFromParentAndCleanup(false);
}

CreateBubbleItem* MBubble::loadItem(const char* file) {
    return CreateBubbleItem::LoadFromSBXI(file);
}

void MBubble::playEnterAnim() {
    if (!_item || !_kind->idle)
        return;
    if (std::string_view(_kind->idle) == BubbleKind::kAnyNormal)
        _item->playRandAnimInRange();
    else
        playItemAnim(_kind->idle);
}

void MBubble::playItemAnim(const std::string& timeline) {
    if (_item)
        _item->playAnim(timeline);
}

float MBubble::getItemAnimTime(const std::string& timeline) const {
    return _item ? _item->getAnimTime(timeline) : 0;
}

CreateBubbleItem* MBubble::getItem() const {
    return _item;
}

Sprite* MBubble::getBubbleSprite() const {
    return _sprite;
}

void MBubble::setBubbleSprite(const std::string& frameName) {
    if (_sprite)
        _sprite->setSpriteFrame(frameName);
}

Node* MBubble::getLookNode() const {
    return _item || !_sprite ? _itemHolder.get() : _sprite.get();
}

void MBubble::createItemHolder() {
    if (_itemHolder)
        return;
    _itemHolder = Node::create();
    _itemHolder->setCascadeOpacityEnabled(true);
    if (MGameLayer* gameLayer = stage::gameLayer())
        attachSatellite(_itemHolder, gameLayer->getItemLayer(), 0);
}

void MBubble::setItem(CreateBubbleItem* item) {
    if (_mode == BubbleMode::SpriteAndItem && _sprite)
        _sprite->setVisible(true);
    setItem(item, kItemZ);
}

void MBubble::setItem(CreateBubbleItem* item, int z) {
    createItemHolder();
    removeItem();
    _item = item;
    _itemAttached = true;
    if (!item)
        return;
    _itemHolder->addChild(item, z);
    item->setPosition(_itemHolder->getContentSize().center());
}

void MBubble::setItemBelowSprite(CreateBubbleItem* item) {
    setItem(item, kItemBelowSpriteZ);
}

void MBubble::changetoBubbleItem(CreateBubbleItem* item) {
    removeAndForget(_sprite);
    setItem(item, kItemInsteadOfSpriteZ);
}

void MBubble::removeItem() {
    removeAndForget(_item);
}

void MBubble::setItemSpine(Node* skeleton) {
    if (_itemSpine || !skeleton)
        return;
    createItemHolder();
    _itemHolder->addChild(skeleton);
    _itemSpine = skeleton;
}

void MBubble::removeItemSpine() {
    removeAndForget(_itemSpine);
}

void MBubble::changeItemLayer() {
    if (_itemHolder && stage::gameLayer())
        moveInto(stage::gameLayer()->getSmogLayer(), _itemHolder, 0);
}

void MBubble::toOtherLayer(Node* layer, int z) {
    _onBoard = false;
    _cellIndex = MMap::kNoIndex;
    const Node* look = getLookNode();
    moveInto(layer, this, z);
    if (look) {
        setPosition(layer->convertToNodeSpace(look->getWorldPosition()) - getLookOffset());
        setRotation(MBubbleMng::getInstance()->getRotationLayerAngle());
    }
    forEachSatellite([=](Node* satellite) { moveInto(layer, satellite, z); });
}

void MBubble::toScreenLayer() {
    if (MGameLayer* gameLayer = stage::gameLayer())
        toOtherLayer(gameLayer->getDropLayer());
}

void MBubble::playBubbleFadeIn(float seconds) {
    Node* look = _mode == BubbleMode::Item ? static_cast<Node*>(_item) : _sprite;
    if (!look)
        return;
    look->setOpacity(0);
    look->runAction(act::fadeIn(seconds));
}

void MBubble::change2Gray() {
    if (_sprite)
        CoreFunc::AddColorGray(_sprite);
    if (_item)
        CoreFunc::AddAllColorGray(_item);
}

void MBubble::setIsBombVisible(bool visible) {
    if (!_bombMarker && visible && stage::gameLayer()) {
        _bombMarker = CreateBubbleItem::LoadFromSBXI("BombEffect");
        if (_bombMarker)
            attachSatellite(_bombMarker, stage::gameLayer()->getBombEffectLayer(), 0);
    }
    if (_bombMarker)
        _bombMarker->setVisible(visible);
}
