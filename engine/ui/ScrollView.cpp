#include "engine/ui/ScrollView.h"

#include "engine/action/Actions.h"
#include "engine/base/EngineConfig.h"
#include "engine/render/Renderer.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float kAnimationSeconds = 0.15f;
constexpr int kAnimationTag = 0x736372;
/// A finger that travels less than this taps.
constexpr float kTapSlop = 10;
/// Beyond its bounds the content follows the finger only in part.
constexpr float kPullResistance = 0.4f;
/// The finger's speed is averaged over about this time, so that a finger at rest flings nothing.
constexpr float kSpeedMemorySeconds = 0.04f;
constexpr float kFlingHalfLife = 0.25f;
constexpr float kFlingHalfLifeOutOfBounds = 0.02f;
constexpr float kFlingEndSpeed = 30;

} // namespace

ScrollView* ScrollView::create(Size viewSize, Node* container) {
    auto* view = autoreleased<ScrollView>();
    return view->initWithViewSize(viewSize, container) ? view : nullptr;
}

bool ScrollView::initWithViewSize(Size viewSize, Node* container) {
    setContainer(container ? container : Layer::create());
    setViewSize(viewSize);
    setSwallowsTouches(false);
    setTouchEnabled(true);
    return true;
}

void ScrollView::setContainer(Node* container) {
    if (!container || container == _container)
        return;
    removeChild(_container);
    _container = container;
    container->setIgnoreAnchorPointForPosition(false);
    container->setAnchorPoint({});
    Layer::addChild(container, 0, container->getTag());
}

void ScrollView::setContentSize(const Size& size) {
    if (_container)
        _container->setContentSize(size);
}

const Size& ScrollView::getContentSize() const {
    return _container ? _container->getContentSize() : Layer::getContentSize();
}

void ScrollView::addChild(Node* child, int localZ, int tag) {
    _container->addChild(child, localZ, tag);
}

Vec2 ScrollView::getContentOffset() const {
    return _container->getPosition();
}

Vec2 ScrollView::getGlideGoal() const {
    return getActionByTag(kAnimationTag) ? _glideGoal : getContentOffset();
}

Vec2 ScrollView::minContainerOffset() const {
    const Size content = _container->getContentSize();
    return {getViewSize().width - content.width * _container->getScaleX(),
            getViewSize().height - content.height * _container->getScaleY()};
}

Vec2 ScrollView::withinBounds(Vec2 offset) const {
    // Content smaller than the view rests at the view's left and top.
    const Vec2 low = minContainerOffset();
    return {std::min(std::max(offset.x, low.x), 0.0f), std::max(std::min(offset.y, 0.0f), low.y)};
}

Vec2 ScrollView::alongDirection(Vec2 vector) const {
    return {_direction == Direction::Horizontal || _direction == Direction::Both ? vector.x : 0,
            _direction == Direction::Vertical || _direction == Direction::Both ? vector.y : 0};
}

Vec2 ScrollView::withinMapLimits(Vec2 offset) const {
    if (_direction != Direction::Horizontal && _direction != Direction::Vertical)
        return offset;
    const auto axis = _direction == Direction::Horizontal ? &Vec2::x : &Vec2::y;
    if (_mapMinOffset != kNoLimit && offset.*axis > _mapMinOffset)
        offset.*axis = _mapMinOffset;
    else if (_mapMaxOffset != kNoLimit)
        offset.*axis = std::max(offset.*axis, minContainerOffset().*axis - _mapMaxOffset);
    return offset;
}

bool ScrollView::checkIsCanMove(Vec2 offset) const {
    return withinMapLimits(offset) != offset;
}

void ScrollView::moveTowards(Vec2 offset) {
    setContentOffset(_bounces ? withinMapLimits(offset) : offset);
}

void ScrollView::setContentOffset(Vec2 offset, bool animated) {
    if (_bounces && checkIsCanMove(offset))
        return;
    if (animated)
        setContentOffsetInDuration(offset, kAnimationSeconds);
    else
        place(_bounces ? offset : withinBounds(offset));
}

void ScrollView::setContentOffsetInDuration(Vec2 offset, float seconds) {
    stopScrolling();
    if (seconds <= 0)
        return place(offset);
    _glideGoal = offset;
    const auto glide = [this, from = getContentOffset(), offset](Node*, float t) { place(lerp(from, offset, t)); };
    runAction(act::tagged(kAnimationTag, act::tween(seconds, glide)));
}

void ScrollView::place(Vec2 offset) {
    if (EngineConfig::isScrollViewContentOffsetForceLessThanZero() && _direction == Direction::Horizontal)
        offset.x = std::min(offset.x, 0.0f);
    _container->setPosition(offset);
    if (_delegate)
        _delegate->scrollViewDidScroll(this);
}

void ScrollView::stopScrolling() {
    unschedule(&ScrollView::fling);
    stopActionByTag(kAnimationTag);
}

void ScrollView::setZoomScale(float scale) {
    _container->setScale(scale);
    if (_delegate)
        _delegate->scrollViewDidZoom(this);
}

bool ScrollView::onTouchBegan(Touch* touch) {
    if (!touch || !isShown() || !containsWorldPoint(touch->getLocation()))
        return false;
    // One finger drags. When that one comes down again, it was lifted while the view was not listening.
    if (!_touches.empty() && !isDragging(touch))
        return false;
    // A finger that catches the content in flight taps nothing.
    _touchMoved = isScheduled(&ScrollView::fling) && _velocity.length() > 4 * kFlingEndSpeed;
    stopScrolling();
    _touches = {touch->getId()};
    _velocity = _draggedThisFrame = {};
    schedule(&ScrollView::measureSpeed);
    return true;
}

bool ScrollView::isDragging(const Touch* touch) const {
    return touch && std::ranges::find(_touches, touch->getId()) != _touches.end();
}

void ScrollView::onTouchMoved(Touch* touch) {
    if (!isDragging(touch))
        return;
    const Vec2 finger = convertToNodeSpace(touch->getLocation());
    if (!_touchMoved && alongDirection(finger - convertToNodeSpace(touch->getStartLocation())).length() < kTapSlop)
        return;
    _touchMoved = true;

    const Vec2 offset = getContentOffset();
    const Vec2 bounded = withinBounds(offset);
    Vec2 step = alongDirection(finger - convertToNodeSpace(touch->getPreviousLocation()));
    step = {bounded.x == offset.x ? step.x : step.x * kPullResistance,
            bounded.y == offset.y ? step.y : step.y * kPullResistance};
    _draggedThisFrame += step;
    moveTowards(offset + step);
}

void ScrollView::onTouchEnded(Touch* touch) {
    releaseFinger(touch, true);
}

void ScrollView::onTouchCancelled(Touch* touch) {
    releaseFinger(touch, false);
}

void ScrollView::onExit() {
    _touches.clear();
    _touchMoved = false;
    unschedule(&ScrollView::measureSpeed);
    Layer::onExit();
}

void ScrollView::releaseFinger(const Touch* touch, bool flings) {
    if (!isDragging(touch))
        return;
    _touches.clear();
    unschedule(&ScrollView::measureSpeed);
    if (std::exchange(_touchMoved, false) && flings)
        schedule(&ScrollView::fling);
    else
        returnIntoBounds();
}

void ScrollView::measureSpeed(float dt) {
    if (dt > 0)
        _velocity = lerp(_velocity, std::exchange(_draggedThisFrame, {}) / dt, 1 - std::exp(-dt / kSpeedMemorySeconds));
}

void ScrollView::fling(float dt) {
    const Vec2 next = getContentOffset() + _velocity * dt;
    const bool outOfBounds = alongDirection(withinBounds(next) - next) != Vec2();
    const bool crossesLimit = _bounces && checkIsCanMove(next);
    moveTowards(next);
    _velocity *= std::exp2(-dt / (outOfBounds ? kFlingHalfLifeOutOfBounds : kFlingHalfLife));
    if (crossesLimit || _velocity.length() < kFlingEndSpeed) {
        unschedule(&ScrollView::fling);
        returnIntoBounds();
    }
}

void ScrollView::returnIntoBounds() {
    const Vec2 offset = getContentOffset();
    if (const Vec2 way = alongDirection(withinBounds(offset) - offset); way != Vec2())
        setContentOffsetInDuration(offset + way, kAnimationSeconds);
}

void ScrollView::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible())
        return;
    const uint32_t flags = updateModelView(parentTransform, parentFlags);
    if (_clips)
        renderer.pushClipRect(getModelViewTransform().transformRect({{}, getViewSize()}), getGlobalZOrder());
    visitContent(renderer, flags);
    if (_clips)
        renderer.popClip();
}

} // namespace engine
