#pragma once

#include "engine/scene/Node.h"

/// Shows the bursts of the ring mode, each a child that removes itself.
class RollRingFxPlayer : public engine::Node {
public:
    static RollRingFxPlayer* getInstance();

    /// Moves to the origin of a new host, without the bursts that were cut short at the last one.
    void attachTo(engine::Node* host, int z);
    void playAnimation(const std::string& file, const std::string& timeline, const engine::Vec2& worldPosition);
};
