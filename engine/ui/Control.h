#pragma once

#include "engine/scene/Layer.h"

#include <functional>

namespace engine {

/// What happens to a control; bits, as scene files carry them.
enum class ControlEvent : unsigned {
    TouchDown = 1,
    DragInside = 2,
    DragOutside = 4,
    DragEnter = 8,
    DragExit = 16,
    TouchUpInside = 32,
    TouchUpOutside = 64,
    TouchCancel = 128,
    ValueChanged = 256,
};

constexpr ControlEvent operator|(ControlEvent a, ControlEvent b) {
    return static_cast<ControlEvent>(static_cast<unsigned>(a) | static_cast<unsigned>(b));
}

enum class ControlState { Normal = 1, Highlighted = 2, Disabled = 4 };

/// A node that turns touches into control events for its handlers. A disabled control sends none.
class Control : public Layer {
public:
    using Handler = std::function<void(Ref* sender, ControlEvent event)>;
    using HandlerId = unsigned;

    bool init() override;

    /// Handlers run in order of adding. The target may be null; it is not held, and its handlers end with it.
    HandlerId addTarget(Ref* target, Handler handler, ControlEvent events = ControlEvent::TouchUpInside);
    void removeHandler(HandlerId id);
    void removeTarget(const Ref* target);
    /// A handler may disable, rebind or remove its sender; the event's other handlers still run.
    virtual void sendActions(ControlEvent event);

    virtual void setEnabled(bool enabled);
    bool isEnabled() const { return _enabled; }
    virtual void setSelected(bool selected);
    bool isSelected() const { return _selected; }
    virtual void setHighlighted(bool highlighted);
    bool isHighlighted() const { return _highlighted; }
    ControlState getState() const;

    virtual bool isTouchInside(const Touch* touch) const;
    /// Arranges the control for its state; called whenever that changes.
    virtual void needsLayout() {}

    void setOpacityModifyRGB(bool modifies) override { _opacityModifiesColor = modifies; }
    bool isOpacityModifyRGB() const override { return _opacityModifiesColor; }

private:
    struct Binding {
        HandlerId id;
        WeakPtr<Ref> target;
        bool hasTarget;
        Handler handler;
        ControlEvent events;
    };

    std::vector<Binding> _bindings;
    HandlerId _lastId = 0;
    bool _enabled = true;
    bool _selected = false;
    bool _highlighted = false;
    bool _opacityModifiesColor = false;
};

} // namespace engine
