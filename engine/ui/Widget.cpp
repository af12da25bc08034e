/*
 * Translates raw touches into the hooks of the subclasses: a press or move calls onDragged, and a
 * release inside the hit area calls onClicked. Changes of size, brightness or press state are
 * stored first and then shown through refresh. The listener is made once in init and added at each
 * onEnter, so init must come first.
 */
#include "engine/ui/Widget.h"

#include "engine/input/EventListener.h"

namespace engine {

bool Widget::init() {
    setAnchorPoint({0.5, 0.5});
    setCascadeOpacityEnabled(true);
    setCascadeColorEnabled(true);

    _listener = makeRef<TouchListener>();
    _listener->swallowsTouches = true;
    _listener->onBegan = [this](Touch* touch) {
        // Returning false declines the touch, so no press state is set for it.
        if (!_touchEnabled || !isShown() || !hitTest(touch->getLocation()))
            return false;
        setPressed(true);
        onDragged(*touch);
        return true;
    };
    _listener->onMoved = [this](Touch* touch) { onDragged(*touch); };
    _listener->onEnded = [this](Touch* touch) {
        setPressed(false);
        if (hitTest(touch->getLocation()))
            onClicked();
    };
    _listener->onCancelled = [this](Touch*) { setPressed(false); };
    return true;
}

void Widget::onEnter() {
    addListener(_listener);
    Node::onEnter();
}

void Widget::setContentSize(const Size& size) {
    Node::setContentSize(size);
    refresh();
}

void Widget::setBright(bool bright) {
    _bright = bright;
    refresh();
}

void Widget::setPressed(bool pressed) {
    _pressed = pressed;
    refresh();
}

void Widget::sendEvent(int eventType) {
    // Calls a copy, so the handler may replace or clear itself while it runs.
    if (const EventHandler handler = _handler)
        handler(this, eventType);
}

} // namespace engine
