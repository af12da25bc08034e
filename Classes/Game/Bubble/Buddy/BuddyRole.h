#pragma once

#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

/// A buddy waiting in its bubble: it goes from one of its three idle timelines to another for ever.
class BuddyRole : public SceneFileNode<engine::Layer> {
public:
    /// Null when the file cannot be read.
    static BuddyRole* Layer(const std::string& file);

    void playAnimWithID(int id);

    void completedAnimationSequenceNamed(const std::string&, int, int) override { playAnimWithID(_buddyId); }

private:
    int _buddyId = 0;
};
