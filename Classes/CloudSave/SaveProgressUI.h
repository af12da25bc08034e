#pragma once

#include "engine/scene/Node.h"

#include <functional>

/// The cloud save's sign-in prompt. Switched off: it shows nothing, answers at once and leaves.
class SaveProgressUI : public engine::Node {
public:
    static SaveProgressUI* create() { return engine::create<SaveProgressUI>(); }

    /// The callback, which may be empty, hears whether the player has signed in.
    void show(const std::function<void(bool signedIn)>& callback) {
        if (callback)
            callback(false);
        removeFromParent();
    }
};
