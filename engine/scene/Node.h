#pragma once

#include "engine/base/Color.h"
#include "engine/base/Mat4.h"
#include "engine/base/Ref.h"
#include "engine/base/Scheduler.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Action;
class EventListener;
class ProgramState;
class Renderer;
class Touch;

/// One thing in the tree of a scene: a place, a look, children, and the actions, timers and listeners that run while
/// it is on stage. Units are points and clockwise degrees, y up. A node may be removed from any of its own callbacks.
class Node : public Ref {
public:
    static constexpr int kNoTag = -1;
    /// Flag of `visit` and `draw`: the model-view matrix may differ from the last frame's.
    static constexpr uint32_t kTransformChanged = 1;

    static Node* create() { return engine::create<Node>(); }

    Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;
    ~Node() override;
    virtual bool init() { return true; }

    // Place. Every way of moving a node ends in setPosition(x, y).
    virtual void setPosition(float x, float y);
    virtual void setPosition(const Vec2& position) { setPosition(position.x, position.y); }
    void setPositionX(float x) { setPosition(x, _position.y); }
    void setPositionY(float y) { setPosition(_position.x, y); }
    virtual void setPositionZ(float z);
    const Vec2& getPosition() const { return _position; }
    float getPositionX() const { return _position.x; }
    float getPositionY() const { return _position.y; }
    float getPositionZ() const;

    virtual void setScale(float scale);
    virtual void setScale(float x, float y);
    virtual void setScaleX(float x);
    virtual void setScaleY(float y);
    virtual void setScaleZ(float z);
    float getScale() const { return _scale.x; }
    float getScaleX() const { return _scale.x; }
    float getScaleY() const { return _scale.y; }
    float getScaleZ() const;

    virtual void setRotation(float degrees);
    virtual void setRotationSkewX(float degrees);
    virtual void setRotationSkewY(float degrees);
    virtual void setRotation3D(const Vec3& degrees);
    float getRotation() const { return _rotation; }
    float getRotationSkewX() const { return _rotationSkew.x; }
    float getRotationSkewY() const { return _rotationSkew.y; }
    Vec3 getRotation3D() const;
    Quaternion getRotationQuaternion() const;
    /// The sum of this node's and its ancestors' rotations, in radians.
    virtual float getWordRoation() const;

    virtual void setSkewX(float degrees);
    virtual void setSkewY(float degrees);
    float getSkewX() const;
    float getSkewY() const;

    virtual void setAnchorPoint(const Vec2& anchor);
    const Vec2& getAnchorPoint() const { return _anchorPoint; }
    Vec2 getAnchorPointInPoints() const {
        return {_anchorPoint.x * _contentSize.width, _anchorPoint.y * _contentSize.height};
    }
    /// The position then names the lower left corner; scale and rotation still turn about the anchor.
    virtual void setIgnoreAnchorPointForPosition(bool ignore);
    bool isIgnoreAnchorPointForPosition() const { return _ignoreAnchor; }
    virtual void setContentSize(const Size& size);
    virtual const Size& getContentSize() const { return _contentSize; }

    // Spaces. A node's own space has its origin at the lower left of its content.
    Mat4 getNodeToParentTransform() const;
    Mat4 getNodeToWorldTransform() const;
    Mat4 getWorldToNodeTransform() const { return getNodeToWorldTransform().inverse(); }
    Vec2 convertToWorldSpace(const Vec2& point) const;
    Vec2 convertToNodeSpace(const Vec2& worldPoint) const;
    Vec2 convertTouchToNodeSpace(const Touch* touch) const;
    /// The position converted by the parent; without a parent, the position itself.
    Vec2 getWorldPosition() const;
    /// The content rectangle in the parent's space.
    virtual Rect getBoundingBox() const;
    /// Whether a world point lies in the content rectangle; never for a node scaled to nothing.
    bool containsWorldPoint(const Vec2& worldPoint) const;

    // Look.
    virtual void setVisible(bool visible);
    bool isVisible() const { return _visible; }
    bool hasHiddenAncestor() const;
    /// Neither this node nor an ancestor is hidden.
    bool isShown() const { return _visible && !hasHiddenAncestor(); }

    virtual void setOpacity(uint8_t opacity);
    uint8_t getOpacity() const { return _opacity; }
    uint8_t getDisplayedOpacity() const { return _displayedOpacity; }
    virtual void updateDisplayedOpacity(uint8_t parentOpacity);
    virtual void setCascadeOpacityEnabled(bool enabled);
    bool isCascadeOpacityEnabled() const { return _cascadeOpacity; }
    virtual void setOpacityModifyRGB(bool) {}
    virtual bool isOpacityModifyRGB() const { return false; }

    virtual void setColor(const Color3B& color);
    const Color3B& getColor() const { return _color; }
    const Color3B& getDisplayedColor() const { return _displayedColor; }
    virtual void updateDisplayedColor(const Color3B& parentColor);
    virtual void setCascadeColorEnabled(bool enabled);
    bool isCascadeColorEnabled() const { return _cascadeColor; }

    virtual void setProgramState(ProgramState* state);
    ProgramState* getProgramState() const { return _programState; }

    // Tree. The two short forms of addChild end in the third.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int localZ);
    virtual void addChild(Node* child, int localZ, int tag);
    /// Without clean-up, actions, timers and listeners go on when the node is added again.
    virtual void removeChild(Node* child, bool cleanup = true);
    void removeChildByTag(int tag, bool cleanup = true) { removeChild(getChildByTag(tag), cleanup); }
    virtual void removeAllChildren(bool cleanup = true);
    virtual void removeFromParent() { removeFromParentAndCleanup(true); }
    virtual void removeFromParentAndCleanup(bool cleanup);

    Node* getParent() const { return _parent; }
    /// In order of adding. Walk a copy when the walk may change the tree.
    const std::vector<RefPtr<Node>>& getChildren() const { return _children; }
    int getChildrenCount() const { return static_cast<int>(_children.size()); }
    Node* getChildByTag(int tag) const;
    Node* getChildByName(std::string_view name) const;
    /// The first node of that name anywhere below this one.
    Node* findDescendant(std::string_view name) const;

    /// Among equals the node then counts as added last.
    void setLocalZOrder(int z);
    int getLocalZOrder() const { return _localZ; }
    void setGlobalZOrder(float z) { _globalZ = z; }
    float getGlobalZOrder() const { return _globalZ; }
    /// Whether this node is drawn after another of the same tree.
    bool isDrawnAbove(const Node* other) const;

    // What others hang on a node.
    void setTag(int tag) { _tag = tag; }
    int getTag() const { return _tag; }
    void setName(std::string name);
    const std::string& getName() const;
    void setUserObject(Ref* object);
    Ref* getUserObject() const;
    void setUserData(void* data);
    void* getUserData() const;
    /// The first call wins.
    void setBatchNode(Ref* batch);
    Ref* getBatchNode() const;
    virtual void triggerNimbrelTimelineEvent(int) {}
    virtual int getNimbrelTimelineEvent() const { return 0; }

    // Stage. Off stage nothing of a node runs.
    virtual void onEnter();
    virtual void onExit();
    /// Stops the actions and timers and drops the listeners of the whole subtree.
    virtual void cleanup();
    bool isRunning() const { return _running; }

    // Actions; see Actions.h.
    Action* runAction(Action* action);
    void stopAction(Action* action);
    void stopActionByTag(int tag) { stopAction(getActionByTag(tag)); }
    void stopAllActionsByTag(int tag);
    void stopAllActions();
    Action* getActionByTag(int tag) const;
    std::vector<Action*> getActionsByTag(int tag) const;
    int getNumberOfRunningActions() const;

    // Timers; see Scheduler.h.
    virtual void update(float) {}
    void scheduleUpdate(int priority = 0);
    void unscheduleUpdate();
    void schedule(Scheduler::Callback callback, Timing timing, std::string key);
    void scheduleOnce(Scheduler::Callback callback, float delay, std::string key);
    template <class T>
    void schedule(void (T::*method)(float), Timing timing = {}) {
        Scheduler::getInstance()->schedule(static_cast<T*>(this), method, timing, !_running);
    }
    template <class T>
    void scheduleOnce(void (T::*method)(float), float delay) {
        schedule(method, Timing::once(delay));
    }
    /// By key text or member function.
    template <class Key>
    void unschedule(const Key& key) {
        Scheduler::getInstance()->unschedule(this, key);
    }
    template <class Key>
    bool isScheduled(const Key& key) {
        return Scheduler::getInstance()->isScheduled(this, key);
    }
    void unscheduleAllCallbacks();

    // Listeners; see EventListener.h. The topmost node hears touches and keys first.
    void addListener(EventListener* listener);
    void removeAllListeners();
    void setListenersPaused(bool paused) { _listenersPaused = paused; }
    bool areListenersPaused() const { return _listenersPaused; }

    // Drawing.
    virtual void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags);
    virtual void draw(Renderer&, const Mat4& /*transform*/, uint32_t /*flags*/) {}
    /// As of the last visit.
    const Mat4& getModelViewTransform() const { return _modelView; }

protected:
    /// The displayed colour or opacity has changed.
    virtual void updateColor() {}

    /// A part of the node itself: drawn and staged like a child, but not in the child list.
    void addProtectedChild(Node* child, int localZ = 0);

    // The steps of `visit`, for nodes that replace it.
    /// Brings the model-view matrix up to date and answers the flags for `draw` and the children.
    uint32_t updateModelView(const Mat4& parentTransform, uint32_t parentFlags);
    /// Children below zero, `draw`, the other children.
    void visitContent(Renderer& renderer, uint32_t flags);
    std::span<Node* const> getChildrenInDrawOrder();

private:
    friend class ActionManager;
    struct Extras;

    Extras& extras();
    const Extras& extrasOrDefaults() const;
    /// The extras, for a change after which the transform is more than a turn, a scale and a move.
    Extras& beyondThePlane();
    void adopt(Node* child, int localZ, std::vector<RefPtr<Node>>& list);
    /// Enters or leaves the stage so as to be where the parent is. The caller holds this node.
    void followParent();
    void sortChildren();
    template <class Function>
    void forEachChild(Function function);
    void inheritLook();
    uint8_t inheritedOpacity() const;
    Color3B inheritedColor() const;

    // What every frame reads lies together; what few nodes use lies in the extras.
    Vec2 _position;
    Vec2 _scale{1, 1};
    Vec2 _rotationSkew;
    Vec2 _anchorPoint;
    Size _contentSize;
    bool _visible = true;
    bool _transformDirty = true;
    bool _flat = true;
    bool _ignoreAnchor = false;
    bool _orderDirty = false;
    bool _running = false;
    bool _cascadeOpacity = false;
    bool _cascadeColor = false;
    Mat4 _modelView;
    std::vector<Node*> _drawOrder;
    int _localZ = 0;
    float _globalZ = 0;
    RefPtr<ProgramState> _programState;
    Color3B _color = Color3B::white();
    uint8_t _opacity = 255;
    Color3B _displayedColor = Color3B::white();
    uint8_t _displayedOpacity = 255;
    float _rotation = 0;
    int _tag = kNoTag;
    bool _listenersPaused = false;
    /// Being removed from the parent.
    bool _leaving = false;
    /// In `onEnter` or `onExit`, before the base function.
    bool _changingStage = false;
    uint64_t _arrival = 0;
    Node* _parent = nullptr;
    std::vector<RefPtr<Node>> _children;
    std::vector<RefPtr<Action>> _actions;
    std::unique_ptr<Extras> _extras;
};

} // namespace engine
