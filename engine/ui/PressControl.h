#pragma once

#include "engine/ui/Control.h"

namespace engine {

/// A button without a look of its own: it follows one press, zooms while pressed and sends the touch events.
class PressControl : public Control {
public:
    bool init() override;

    /// Also becomes the content size.
    virtual void setPreferredSize(const Size& size);
    virtual const Size& getPreferredSize() const { return _preferredSize; }
    /// The zoom goes to the ratio and back to 1, whatever the scale was before.
    virtual void setZoomOnTouchDown(bool zooms) { _zoomOnTouchDown = zooms; }
    virtual bool getZoomOnTouchDown() const { return _zoomOnTouchDown; }
    virtual void setScaleRatio(float ratio) { _scaleRatio = ratio; }
    virtual float getScaleRatio() const { return _scaleRatio; }
    /// The finger that began on the button is still down.
    bool isPushed() const { return _pushed; }

    void setEnabled(bool enabled) override;
    void setHighlighted(bool highlighted) override;
    void onExit() override;
    bool onTouchBegan(Touch* touch) override;
    void onTouchMoved(Touch* touch) override;
    void onTouchEnded(Touch* touch) override;
    void onTouchCancelled(Touch* touch) override;

protected:
    /// Ends the press and sends the event that says how.
    void endPress(ControlEvent event);

private:
    void abandonPress();

    Size _preferredSize;
    float _scaleRatio = 1.1f;
    bool _zoomOnTouchDown = true;
    bool _pushed = false;
};

} // namespace engine
