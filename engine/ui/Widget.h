#pragma once

#include "engine/input/Events.h"
#include "engine/scene/Node.h"
#include "engine/ui/TextureSource.h"

#include <functional>

namespace engine {

class TouchListener;

/// Base of check box, slider and edit box: a node that takes the touches on its content rectangle.
class Widget : public Node {
public:
    /// The event type is that of the subclass.
    using EventHandler = std::function<void(Ref* sender, int eventType)>;

    bool init() override;
    void onEnter() override;
    void setContentSize(const Size& size) override;

    /// A widget that is not bright shows its disabled pictures.
    void setBright(bool bright);
    bool isBright() const { return _bright; }
    void setTouchEnabled(bool enabled) { _touchEnabled = enabled; }
    bool isTouchEnabled() const { return _touchEnabled; }
    /// Replaces the handler; an empty one clears it.
    void addEventListener(EventHandler handler) { _handler = std::move(handler); }

protected:
    /// Arranges the parts for the present size and state.
    virtual void refresh() {}
    virtual bool hitTest(const Vec2& worldPoint) const { return containsWorldPoint(worldPoint); }
    /// The finger came down or moved.
    virtual void onDragged(const Touch&) {}
    /// The finger was lifted inside.
    virtual void onClicked() {}

    bool isPressed() const { return _pressed; }
    void sendEvent(int eventType);

private:
    void setPressed(bool pressed);

    RefPtr<TouchListener> _listener;
    EventHandler _handler;
    bool _bright = true;
    bool _touchEnabled = true;
    bool _pressed = false;
};

} // namespace engine
