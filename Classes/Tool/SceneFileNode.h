#pragma once

#include "Classes/Tool/SceneOwner.h"

/// An engine node of any kind that is the root of a scene file.
template <class Base>
class SceneFileNode : public Base, public SceneOwner {
public:
    void onEnter() override {
        Base::onEnter();
        setPlayerDelegate(this->isRunning());
    }

    void onExit() override {
        Base::onExit();
        setPlayerDelegate(false);
    }

protected:
    engine::Node* ownerNode() final { return this; }
};
