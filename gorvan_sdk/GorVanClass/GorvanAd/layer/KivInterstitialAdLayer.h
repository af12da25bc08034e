#pragma once

#include "engine/scene/Layer.h"

/// The full-screen house ad. Switched off: there never is one.
class KivInterstitialAdLayer : public engine::Layer {
public:
    /// The layer while it is on screen; null otherwise.
    static KivInterstitialAdLayer* getInstance() { return nullptr; }

    void removeSelf() { removeFromParent(); }
};
