#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <functional>
#include <memory>

namespace engine {
class Node;
}

/// What the cloud save asks of the game.
class SaveProgressDelegate {
public:
    virtual ~SaveProgressDelegate() = default;

    virtual int getMaxLevel() = 0;
    /// Where panels are added.
    virtual engine::Node* getTopNode() = 0;
};

/// The game's front for the cloud save. Switched off: nobody is signed in and no save conflicts with another.
class SaveProgressModule : public gorvan::Singleton<SaveProgressModule> {
public:
    void init(std::unique_ptr<SaveProgressDelegate> delegate) { _delegate = std::move(delegate); }

    void checkLoginStatus() {}
    bool isLoginGoogle() const { return false; }

    /// Runs `next`, which may be empty, when there is no conflict for the player to settle.
    void checkConflict(const std::function<void()>& next) {
        if (next)
            next();
    }

private:
    std::unique_ptr<SaveProgressDelegate> _delegate;
};
