#pragma once

#include "engine/scene/Node.h"

#include <array>
#include <span>

namespace engine {
class ParticleSystem;
}
class AimLineFlowEffect;

/// Another look for an aim path: its first two segments as glowing bands, with sparks at the corner and the end.
class MoveSuperLine : public engine::Node {
public:
    bool init() override;

    void setLinePosition(std::span<const engine::Vec2> points, int colour);
    void playLineGrowAnim(std::span<const engine::Vec2> points, int colour, float duration);

private:
    struct Glow {
        engine::Node* holder = nullptr;
        engine::ParticleSystem* sparks = nullptr;
    };

    Glow addGlow(const char* file);
    void placeGlows(std::span<const engine::Vec2> points, int colour);

    /// Base and top band of the first segment, then those of the second.
    std::array<AimLineFlowEffect*, 4> _bands = {};
    Glow _cornerGlow;
    Glow _endGlow;
};
