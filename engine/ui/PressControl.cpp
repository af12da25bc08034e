#include "engine/ui/PressControl.h"

#include "engine/action/Actions.h"

namespace engine {
namespace {

constexpr int kZoomTag = 0x7a6f6f6d;
constexpr float kZoomSeconds = 0.05f;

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
    stopActionByTag(kZoomTag);
    if (_zoomOnTouchDown) {
        const float scale = highlighted && isEnabled() && !isSelected() ? _scaleRatio : 1;
        runAction(act::tagged(kZoomTag, act::scaleTo(kZoomSeconds, scale)));
    }
}

void PressControl::onExit() {
    // Off stage the end of the touch is never heard, and a clean-up would stop the zoom half way.
    abandonPress();
    if (getActionByTag(kZoomTag)) {
        stopActionByTag(kZoomTag);
        setScale(1);
    }
    Control::onExit();
}

bool PressControl::onTouchBegan(Touch* touch) {
    if (!isEnabled() || !isShown() || !isTouchInside(touch))
        return false;
    _pushed = true;
    setHighlighted(true);
    sendActions(ControlEvent::TouchDown);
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
        sendActions(inside ? ControlEvent::DragInside : ControlEvent::DragOutside);
    } else {
        setHighlighted(inside);
        sendActions(inside ? ControlEvent::DragEnter : ControlEvent::DragExit);
    }
}

void PressControl::onTouchEnded(Touch* touch) {
    endPress(isTouchInside(touch) ? ControlEvent::TouchUpInside : ControlEvent::TouchUpOutside);
}

void PressControl::onTouchCancelled(Touch*) {
    endPress(ControlEvent::TouchCancel);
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
