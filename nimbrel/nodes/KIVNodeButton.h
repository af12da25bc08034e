#pragma once

#include "engine/ui/PressControl.h"
#include "nimbrel/reader/PropertyRecords.h"

namespace nimbrel {

/// A button whose children are its look. It can give a press up when the finger travels, and play sound events.
class KIVNodeButton : public engine::PressControl {
public:
    static KIVNodeButton* create() { return engine::create<KIVNodeButton>(); }

    /// With `cancels`, a finger farther than `distance` from where it came down counts as outside.
    void setTouchMovedCanceled(bool cancels, float distance);
    bool isTouchMoveCancel() const { return _touchMoveCancel; }
    float getTouchMoveCancelDistance() const { return _touchMoveCancelDistance; }

    /// An event without a bank file or without a name plays nothing.
    void setTouchDownAudioData(WiseEventData event) { _touchDownSound = std::move(event); }
    void setTouchUpInsideAudioData(WiseEventData event) { _touchUpInsideSound = std::move(event); }

    void sendActions(engine::ControlEvent event) override;
    void onTouchMoved(engine::Touch* touch) override;
    void onTouchEnded(engine::Touch* touch) override;

private:
    bool hasTravelledTooFar(const engine::Touch* touch) const;

    bool _touchMoveCancel = false;
    float _touchMoveCancelDistance = 20;
    WiseEventData _touchDownSound;
    WiseEventData _touchUpInsideSound;
};

} // namespace nimbrel
