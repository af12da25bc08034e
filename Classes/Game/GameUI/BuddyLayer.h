#pragma once

#include "engine/scene/Layer.h"

/// Holds the rescued buddies while they fly to the top bar.
class BuddyLayer : public engine::Layer {
public:
    void addBuddy(const engine::Vec2& point, float delay, float scale);
    /// A buddy out of the coloured bubble `id`.
    void addNormalBuddy(const engine::Vec2& point, float delay, float scale, int id);
    void buddiesCheer() {}
};
