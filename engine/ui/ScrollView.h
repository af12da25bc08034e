#pragma once

#include "engine/scene/Layer.h"

namespace engine {

class ScrollView;

class ScrollViewDelegate {
public:
    virtual ~ScrollViewDelegate() = default;

    /// At every change of the offset, each frame of a fling or an animation included.
    virtual void scrollViewDidScroll(ScrollView*) {}
    virtual void scrollViewDidZoom(ScrollView*) {}
};

/// A window of the view size onto a container that the finger drags and flings. The container's position is the
/// content offset; children and the content size go to the container.
class ScrollView : public Layer {
public:
    enum class Direction { None = -1, Horizontal = 0, Vertical = 1, Both = 2 };
    static constexpr float kNoLimit = -1;

    static ScrollView* create() { return engine::create<ScrollView>(); }
    static ScrollView* create(Size viewSize, Node* container = nullptr);

    bool init() override { return ScrollView::initWithViewSize({200, 200}); }
    /// Without a container the view makes one.
    virtual bool initWithViewSize(Size viewSize, Node* container = nullptr);

    void setContainer(Node* container);
    Node* getContainer() const { return _container; }
    void setViewSize(Size size) { Layer::setContentSize(size); }
    Size getViewSize() const { return Layer::getContentSize(); }
    void setContentSize(const Size& size) override;
    const Size& getContentSize() const override;
    using Layer::addChild;
    void addChild(Node* child, int localZ, int tag) override;

    void setDirection(Direction direction) { _direction = direction; }
    Direction getDirection() const { return _direction; }
    void setBounceable(bool bounces) { _bounces = bounces; }
    bool isBounceable() const { return _bounces; }
    void setClippingToBounds(bool clips) { _clips = clips; }
    bool isClippingToBounds() const { return _clips; }
    /// Not held.
    void setDelegate(ScrollViewDelegate* delegate) { _delegate = delegate; }
    ScrollViewDelegate* getDelegate() const { return _delegate; }

    /// At once or in 0.15 s. Without bouncing it is kept within the bounds; with bouncing, an offset beyond the map
    /// limits is dropped.
    void setContentOffset(Vec2 offset, bool animated = false);
    /// Tests no limit; 0 s jumps.
    void setContentOffsetInDuration(Vec2 offset, float seconds);
    Vec2 getContentOffset() const;
    /// Where an animated change leads; without one, where the content is.
    Vec2 getGlideGoal() const;
    Vec2 minContainerOffset() const;
    Vec2 maxContainerOffset() const { return {}; }
    /// Ends a fling or an animated change where it is.
    void stopScrolling();
    void setZoomScale(float scale);

    /// How far a bouncing view may be pulled past its start and past its end.
    void setMapMinOffset(float offset) { _mapMinOffset = offset; }
    void setMapMaxOffset(float offset) { _mapMaxOffset = offset; }
    /// True when the offset lies BEYOND a map limit.
    bool checkIsCanMove(Vec2 offset) const;

    bool onTouchBegan(Touch* touch) override;
    void onTouchMoved(Touch* touch) override;
    void onTouchEnded(Touch* touch) override;
    void onTouchCancelled(Touch* touch) override;
    /// The ids of the fingers that are down on the view.
    const std::vector<int>& getTouches() const { return _touches; }
    /// The finger has travelled far enough to scroll.
    bool isTouchMoved() const { return _touchMoved; }
    Vec2 convertTouchToContainer(const Touch* touch) const { return _container->convertTouchToNodeSpace(touch); }

    void onExit() override;
    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

private:
    void place(Vec2 offset);
    Vec2 withinBounds(Vec2 offset) const;
    Vec2 withinMapLimits(Vec2 offset) const;
    /// A step of the finger or a fling: cut at the map limits, since dropping it would leave the content short of them.
    void moveTowards(Vec2 offset);
    Vec2 alongDirection(Vec2 vector) const;
    bool isDragging(const Touch* touch) const;
    void measureSpeed(float dt);
    void fling(float dt);
    void returnIntoBounds();
    void releaseFinger(const Touch* touch, bool flings);

    RefPtr<Node> _container;
    WeakPtr<ScrollViewDelegate> _delegate;
    std::vector<int> _touches;
    Vec2 _draggedThisFrame;
    Vec2 _velocity;
    Vec2 _glideGoal;
    Direction _direction = Direction::Both;
    float _mapMinOffset = kNoLimit;
    float _mapMaxOffset = kNoLimit;
    bool _bounces = true;
    bool _clips = true;
    bool _touchMoved = false;
};

} // namespace engine
