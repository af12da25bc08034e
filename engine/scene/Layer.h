#pragma once

#include "engine/input/Events.h"
#include "engine/scene/Node.h"

namespace engine {

class KeyListener;
class TouchListener;

/// A node that `init` sizes to the window and that can hear touches and keys through its own virtual functions.
class Layer : public Node {
public:
    static Layer* create() { return engine::create<Layer>(); }

    Layer();
    bool init() override;
    void onEnter() override;

    void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return _touchEnabled; }
    /// Whether a touch that this layer claims is kept from everything below it; on at first.
    void setSwallowsTouches(bool swallows);
    /// Answers whether the layer claims the touch; only then do the other three follow.
    virtual bool onTouchBegan(Touch*) { return false; }
    virtual void onTouchMoved(Touch*) {}
    virtual void onTouchEnded(Touch*) {}
    virtual void onTouchCancelled(Touch*) {}

    void setKeyboardEnabled(bool enabled);
    bool isKeyboardEnabled() const { return _keyboardEnabled; }
    virtual void onKeyPressed(KeyEvent&) {}
    virtual void onKeyReleased(KeyEvent&) {}

    /// Kept for scene files; no host has an accelerometer.
    void setAccelerometerEnabled(bool enabled) { _accelerometerEnabled = enabled; }
    bool isAccelerometerEnabled() const { return _accelerometerEnabled; }

private:
    void updateListeners();

    RefPtr<TouchListener> _touchListener;
    RefPtr<KeyListener> _keyListener;
    bool _touchEnabled = false;
    bool _swallowsTouches = true;
    bool _keyboardEnabled = false;
    bool _accelerometerEnabled = false;
};

} // namespace engine
