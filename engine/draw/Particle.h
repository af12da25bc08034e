#pragma once

#include "engine/draw/EmitterConfig.h"

#include <array>
#include <cstdint>
#include <span>

namespace engine {

/// One living particle; the deltas are changes a second.
struct Particle {
    /// Relative to the emitter.
    Vec2 position;
    /// Where the emitter stood at the particle's birth.
    Vec2 origin;
    /// r, g, b, a from 0 to 1.
    std::array<float, 4> color{};
    std::array<float, 4> deltaColor{};
    float size = 0;
    float deltaSize = 0;
    float rotation = 0;
    float deltaRotation = 0;
    float timeToLive = 0;
    /// Free for subclasses: moves along when the particle changes slots, and a newborn inherits that of its slot.
    uint32_t atlasIndex = 0;

    // Gravity mode.
    Vec2 velocity;
    float radialAccel = 0;
    float tangentialAccel = 0;

    // Radius mode, in radians.
    float angle = 0;
    float angularSpeed = 0;
    float radius = 0;
    float deltaRadius = 0;

    /// Moves it and changes its looks; ageing is the system's business.
    void advance(const EmitterConfig& config, float dt);
};

/// Gives newborn particles their values. The same seed gives the same particles.
void spawnParticles(std::span<Particle> particles, const EmitterConfig& config, Vec2 origin, uint32_t seed);

} // namespace engine
