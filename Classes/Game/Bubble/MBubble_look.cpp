/*
 * Keeps a bubble and the nodes that draw it in step. The nodes in `_look` do not inherit the
 * bubble's transform, so the setters pass position, scale, rotation and opacity on to them.
 * `visit` also decides, frame by frame, whether the item is awake or at rest, depending on whether
 * the bubble is near the window. A bubble that changes layers takes its look along and gives up
 * its cell.
 */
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

} // namespace

void MBubble::removeFromParent() {
    // Holds the bubble until the end of the method, since detaching it from its parent may release
    // the last other reference.
    const RefPtr<MBubble> held = this;
    // Asked before anything is torn down, because only the removal of a bubble on the grid changes
    // the board.
    if (isOnGrid())
        MBubbleMng::expectChange();
    _look.remove();
    _valid = false;
    Layer::removeFromParent();
}

void MBubble::setPosition(float x, float y) {
    Layer::setPosition(x, y);
    // `toOtherLayer` subtracts this same offset when it works back from a node to the bubble, so
    // the two must stay in agreement.
    const Vec2 position = Vec2{x, y} + getLookOffset();
    _look.forEach([=](Node* node) { node->setPosition(position); });
}

void MBubble::setScale(float scale) {
    setScale(scale, scale);
}

void MBubble::setScale(float x, float y) {
    setScaleX(x);
    setScaleY(y);
}

// Both `setScale` overloads end up here and in `setScaleY`, so the look follows whichever is
// called.
void MBubble::setScaleX(float scale) {
    Layer::setScaleX(scale);
    _look.forEach([=](Node* node) { node->setScaleX(scale); });
}

void MBubble::setScaleY(float scale) {
    Layer::setScaleY(scale);
    _look.forEach([=](Node* node) { node->setScaleY(scale); });
}

void MBubble::setRotation(float degrees) {
    Layer::setRotation(degrees);
    _look.forEach([=](Node* node) { node->setRotation(degrees); });
}

void MBubble::setRotationSkewX(float degrees) {
    Layer::setRotationSkewX(degrees);
    _look.forEach([=](Node* node) { node->setRotationSkewX(degrees); });
}

void MBubble::setRotationSkewY(float degrees) {
    Layer::setRotationSkewY(degrees);
    _look.forEach([=](Node* node) { node->setRotationSkewY(degrees); });
}

void MBubble::setAnchorPoint(const Vec2& anchor) {
    Layer::setAnchorPoint(anchor);
    _look.forEach([=](Node* node) { node->setAnchorPoint(anchor); });
    if (_look.getItem())
        _look.getItem()->setAnchorPoint(anchor);
}

void MBubble::setVisible(bool visible) {
    Layer::setVisible(visible);
    _look.setVisible(visible);
}

void MBubble::setOpacity(uint8_t opacity) {
    Layer::setOpacity(opacity);
    _look.forEach([=](Node* node) { node->setOpacity(opacity); });
    setBubbleOpacity(opacity);
}

// Takes a float and clamps it before the cast, which would be undefined out of range: 300 becomes
// 255 and -5 becomes 0.
void MBubble::setBubbleOpacity(float opacity) {
    Sprite* sprite = _look.getSprite();
    if (!sprite)
        return;
    sprite->setCascadeOpacityEnabled(true);
    sprite->setOpacity(static_cast<uint8_t>(std::clamp(opacity, 0.0f, 255.0f)));
}

void MBubble::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible())
        return;
    // A bubble with children is drawn wherever it is, and its item is neither woken nor put to
    // rest here.
    if (getChildrenCount() > 0)
        return Layer::visit(renderer, parentTransform, parentFlags);

    const Size window = screen::windowSize();
    const Rect view(-kCullingMargin, -kCullingMargin, window.width + 2 * kCullingMargin,
                    window.height + 2 * kCullingMargin);
    // The position is relative to the parent, so the parent's transform is applied before the
    // comparison with the window. Only this one point is tested; the margin of 60 is wider than
    // the bubble radius of 29, so an unscaled bubble is wholly out of sight before it is skipped.
    if (!view.contains(parentTransform.transformPoint(getPosition())))
        return onBubbleExit();
    onBubbleEnter();
    Layer::visit(renderer, parentTransform, parentFlags);
}

// Runs on every visit in view, so the animation depends on the answer of `wakeItem`; played
// unconditionally, it would start again each frame.
void MBubble::onBubbleEnter() {
    if (_look.wakeItem())
        playEnterAnim();
}

void MBubble::onBubbleExit() {
    _look.restItem();
}

CreateBubbleItem* MBubble::loadItem(const char* file) {
    return CreateBubbleItem::LoadFromSBXI(file);
}

// `kAnyNormal` is a marker and not a timeline: it asks for a random animation. It is compared as
// text because equal literals need not share an address.
void MBubble::playEnterAnim() {
    if (!getItem() || !_kind->idle)
        return;
    if (std::string_view(_kind->idle) == BubbleKind::kAnyNormal)
        getItem()->playRandAnimInRange();
    else
        playItemAnim(_kind->idle);
}

void MBubble::playItemAnim(const std::string& timeline) {
    if (_look.getItem())
        _look.getItem()->playAnim(timeline);
}

// Zero without an item, so a delay built on it simply gets no longer.
float MBubble::getItemAnimTime(const std::string& timeline) const {
    return _look.getItem() ? _look.getItem()->getAnimTime(timeline) : 0;
}

void MBubble::setBubbleSprite(const std::string& frameName) {
    if (_look.getSprite())
        _look.getSprite()->setSpriteFrame(frameName);
}

void MBubble::setItem(CreateBubbleItem* item) {
    if (_mode == BubbleMode::SpriteAndItem && _look.getSprite())
        _look.getSprite()->setVisible(true);
    setItem(item, kItemZ);
}

void MBubble::setItem(CreateBubbleItem* item, int z) {
    _look.setItem(item, z);
}

void MBubble::setItemBelowSprite(CreateBubbleItem* item) {
    setItem(item, kItemBelowSpriteZ);
}

void MBubble::changetoBubbleItem(CreateBubbleItem* item) {
    _look.removeSprite();
    setItem(item, kItemInsteadOfSpriteZ);
}

void MBubble::changeItemLayer() {
    if (_look.getItemHolder() && stage::gameLayer())
        BubbleLook::move(_look.getItemHolder(), stage::gameLayer()->getSmogLayer(), 0);
}

// Takes the bubble off the board, so the cell index is dropped along with the flag.
void MBubble::toOtherLayer(Node* layer, int z) {
    _onBoard = false;
    _cellIndex = MMap::kNoIndex;
    const Node* body = _look.getBody();
    BubbleLook::move(this, layer, z);
    if (body) {
        // The body is still in its old layer here, so its world position is where the player sees
        // the bubble. Converting that keeps the bubble in place on the screen; after
        // `_look.moveTo` the old position would be lost.
        setPosition(layer->convertToNodeSpace(body->getWorldPosition()) - getLookOffset());
        setRotation(MBubbleMng::getInstance()->getRotationLayerAngle());
    }
    _look.moveTo(layer, z);
}

void MBubble::toScreenLayer() {
    if (MGameLayer* gameLayer = stage::gameLayer())
        toOtherLayer(gameLayer->getDropLayer());
}

void MBubble::playBubbleFadeIn(float seconds) {
    // Only one node fades: the item in item mode, otherwise the sprite.
    Node* body = _mode == BubbleMode::Item ? static_cast<Node*>(_look.getItem()) : _look.getSprite();
    if (!body)
        return;
    // Set at once, so that the body is not seen at full opacity before the action takes its first
    // step.
    body->setOpacity(0);
    body->runAction(act::fadeIn(seconds));
}

void MBubble::change2Gray() {
    if (_look.getSprite())
        CoreFunc::AddColorGray(_look.getSprite());
    if (_look.getItem())
        CoreFunc::AddAllColorGray(_look.getItem());
}
