#include "engine/ui/PressControl.h"

#include "engine/action/Actions.h"

namespace engine {
namespace {

constexpr int zoomTag = 0x7a6f6f6d;
constexpr float zoomSeconds = 0.05f;

} // namespace

bool PressControl::init() {
    if (!Control::init())
        return false;
    setIgnoreAnchorPointForPosition(false);
    setOpacityModifyRGB(true);
    setPreferredSize({});
    return true;
}

void PressControl::setPreferredSize(const Size& size) {
    _preferredSize = size;
    setContentSize(size);
    needsLayout();
}

void PressControl::setEnabled(bool enabled) {
    Control::setEnabled(enabled);
    if (!enabled)
        abandonPress();
}

void PressControl::setHighlighted(bool highlighted) {
    Control::setHighlighted(highlighted);
    stopActionByTag(zoomTag);
    if (_zoomOnTouchDown) {
        const float scale = highlighted && isEnabled() && !isSelected() ? _scaleRatio : 1;
        runAction(act::tagged(zoomTag, act::scaleTo(zoomSeconds, scale)));
    }
}

void PressControl::onExit() {
    // Off stage the end of the touch is never heard, and a clean-up would stop the zoom half way.
    abandonPress();
    if (getActionByTag(zoomTag)) {
        stopActionByTag(zoomTag);
        setScale(1);
    }
    Control::onExit();
}

bool PressControl::onTouchBegan(Touch* touch) {
    if (!isEnabled() || !isShown() || !isTouchInside(touch))
        return false;
    _pushed = true;
    setHighlighted(true);
    sendActions(ControlEvent::touchDown);
    return true;
}

void PressControl::onTouchMoved(Touch* touch) {
    if (!_pushed || isSelected()) {
        if (isHighlighted())
            setHighlighted(false);
        return;
    }
    const bool inside = isTouchInside(touch);
    if (inside == isHighlighted()) {
        sendActions(inside ? ControlEvent::dragInside : ControlEvent::dragOutside);
    } else {
        setHighlighted(inside);
        sendActions(inside ? ControlEvent::dragEnter : ControlEvent::dragExit);
    }
}

void PressControl::onTouchEnded(Touch* touch) {
    endPress(isTouchInside(touch) ? ControlEvent::touchUpInside : ControlEvent::touchUpOutside);
}

void PressControl::onTouchCancelled(Touch*) {
    endPress(ControlEvent::touchCancel);
}

void PressControl::endPress(ControlEvent event) {
    if (!std::exchange(_pushed, false))
        return;
    setHighlighted(false);
    sendActions(event);
}

void PressControl::abandonPress() {
    if (std::exchange(_pushed, false))
        setHighlighted(false);
}

} // namespace engine
