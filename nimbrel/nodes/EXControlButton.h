#pragma once

#include "engine/ui/PressControl.h"

/// The button of the older layer files: its children are its look, and it zooms while pressed.
class EXControlButton : public engine::PressControl {
public:
    static EXControlButton* create() { return engine::create<EXControlButton>(); }
};
