/*
 * Keeps a list of handlers bound to events and calls the matching ones, as long as the control is
 * enabled. Its state setters store a flag and ask for a new layout.
 */
#include "engine/ui/Control.h"

#include <algorithm>

namespace engine {

bool Control::init() {
    setTouchEnabled(true);
    return Layer::init();
}

Control::HandlerId Control::addTarget(Ref* target, Handler handler, ControlEvent events) {
    // An id is used up even when nothing is bound, so removing by it later does no harm.
    if (handler && events != ControlEvent{})
        _bindings.push_back({_lastId + 1, target, target != nullptr, std::move(handler), events});
    return ++_lastId;
}

void Control::removeHandler(HandlerId id) {
    std::erase_if(_bindings, [=](const Binding& binding) { return binding.id == id; });
}

void Control::removeTarget(const Ref* target) {
    std::erase_if(_bindings, [=](const Binding& binding) { return binding.target == target; });
}

void Control::sendActions(ControlEvent event) {
    if (!_enabled)
        return;
    // Keeps the control alive should a handler release it.
    const RefPtr<Control> self = this;
    // Handlers may add or remove bindings, so the loop walks a copy. Removed ones are skipped
    // through `stillBound`, and new ones wait for the next event.
    for (const Binding& binding : std::vector(_bindings)) {
        const bool wanted = (static_cast<unsigned>(binding.events) & static_cast<unsigned>(event)) != 0;
        const bool stillBound = std::ranges::find(_bindings, binding.id, &Binding::id) != _bindings.end();
        const RefPtr<Ref> target = binding.target;
        if (wanted && stillBound && (target || !binding.hasTarget))
            binding.handler(this, event);
    }
}

void Control::setEnabled(bool enabled) {
    _enabled = enabled;
    needsLayout();
}

void Control::setSelected(bool selected) {
    _selected = selected;
    needsLayout();
}

void Control::setHighlighted(bool highlighted) {
    _highlighted = highlighted;
    needsLayout();
}

ControlState Control::getState() const {
    // Disabled outranks highlighted.
    if (!_enabled)
        return ControlState::Disabled;
    return _highlighted ? ControlState::Highlighted : ControlState::Normal;
}

bool Control::isTouchInside(const Touch* touch) const {
    return touch && containsWorldPoint(touch->getLocation());
}

} // namespace engine
