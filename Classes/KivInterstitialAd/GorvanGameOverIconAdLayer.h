#pragma once

#include "engine/scene/Layer.h"

/// The strip of house-ad icons in the popups at a level's end. Switched off: it is empty and hidden.
class GorvanGameOverIconAdLayer : public engine::Layer {
public:
    static GorvanGameOverIconAdLayer* Layer() {
        auto* strip = engine::create<GorvanGameOverIconAdLayer>();
        strip->setVisible(false);
        return strip;
    }
};
