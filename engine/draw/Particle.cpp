/*
 * Gives newborn particles their start values and rates of change, then moves them on step by step.
 * All chance comes from one Dice whose state runs through every loop, so the order of the loops
 * and rolls decides what a seed produces. The lifetime must be rolled first, because the rates are
 * divided by it, and the looks come before the flight, which may replace the rotation. From then
 * on advance needs no chance, only the stored rates and the config.
 */
#include "engine/draw/Particle.h"

#include <bit>

namespace engine {
namespace {

/// The chance of one emission.
class Dice {
public:
    explicit Dice(uint32_t seed) : _seed(seed) {}

    // Steps a linear congruential generator, wrapping at 32 bits, and places its low fifteen bits
    // at the top of the mantissa. Bits of 0 give 2 - 3 = -1, 0x4000 gives 3 - 3 = 0, and 0x7FFF
    // gives just under 1, so the upper end of the variance is never quite reached.
    float roll(Varied<float> varied) {
        _seed = _seed * 134775813 + 1;
        // Fifteen bits as the fraction of a float from 2 to 4.
        const float fromMinusOneToOne = std::bit_cast<float>((_seed & 0x7FFF) << 8 | 0x40000000) - 3;
        return varied.value + varied.variance * fromMinusOneToOne;
    }
    float rollAtLeastZero(Varied<float> varied) { return std::max(0.0f, roll(varied)); }
    // The channel order matches that of Particle::color. A roll outside 0 to 1 is cut off, not
    // repeated.
    float rollChannel(const Varied<Color4F>& color, size_t channel) {
        constexpr float Color4F::*kChannels[] = {&Color4F::r, &Color4F::g, &Color4F::b, &Color4F::a};
        return std::clamp(roll({color.value.*kChannels[channel], color.variance.*kChannels[channel]}), 0.0f, 1.0f);
    }

private:
    uint32_t _seed;
};

// From 10 to 4 over 2 seconds gives -3 a second. A particle without lifetime gets 0 instead of a
// division by zero.
float changeOverLife(const Particle& particle, float from, float to) {
    return particle.timeToLive > 0 ? (to - from) / particle.timeToLive : 0;
}

// Each loop finishes one field for all particles before the next begins. Merging loops would hand
// the rolls out differently and change the particles of a given seed.
void spawnLooks(std::span<Particle> particles, const EmitterConfig& config, Dice& dice) {
    constexpr size_t kChannels = 4;
    for (size_t c = 0; c < kChannels; ++c) {
        for (Particle& p : particles)
            p.color[c] = dice.rollChannel(config.startColor, c);
    }
    for (size_t c = 0; c < kChannels; ++c) {
        for (Particle& p : particles)
            p.deltaColor[c] = changeOverLife(p, p.color[c], dice.rollChannel(config.endColor, c));
    }
    for (Particle& p : particles)
        p.size = dice.rollAtLeastZero(config.startSize);
    // When the size is kept, the end size takes no rolls, so the fields after it get other numbers
    // from the same seed.
    const bool keepsSize = config.endSize.value == EmitterConfig::kSameAsStart;
    for (Particle& p : particles)
        p.deltaSize = keepsSize ? 0 : changeOverLife(p, p.size, dice.rollAtLeastZero(config.endSize));
    for (Particle& p : particles)
        p.rotation = dice.roll(config.startSpin);
    for (Particle& p : particles)
        p.deltaRotation = changeOverLife(p, p.rotation, dice.roll(config.endSpin));
}

void spawnFlying(std::span<Particle> particles, const EmitterConfig& config, Dice& dice) {
    for (Particle& p : particles)
        p.radialAccel = dice.roll(config.radialAccel);
    for (Particle& p : particles)
        p.tangentialAccel = dice.roll(config.tangentialAccel);
    for (Particle& p : particles) {
        const float angle = toRadians(dice.roll(config.angle));
        // Angle and speed are rolled in turn for each particle, unlike the fields that have a loop
        // of their own.
        p.velocity = Vec2(std::cos(angle), std::sin(angle)) * dice.roll(config.speed);
        // Replaces the rotation from spawnLooks, while deltaRotation remains the one worked out
        // from the rolled spin.
        if (config.rotationIsDir)
            p.rotation = -toDegrees(p.velocity.angle());
    }
}

// Angles turn from degrees into radians here, once, so that advance can add them up without
// converting.
void spawnCircling(std::span<Particle> particles, const EmitterConfig& config, Dice& dice) {
    for (Particle& p : particles)
        p.radius = dice.roll(config.startRadius);
    for (Particle& p : particles)
        p.angle = toRadians(dice.roll(config.angle));
    for (Particle& p : particles)
        p.angularSpeed = toRadians(dice.roll(config.rotatePerSecond));
    const bool keepsRadius = config.endRadius.value == EmitterConfig::kSameAsStart;
    for (Particle& p : particles)
        p.deltaRadius = keepsRadius ? 0 : changeOverLife(p, p.radius, dice.roll(config.endRadius));
}

} // namespace

void spawnParticles(std::span<Particle> particles, const EmitterConfig& config, Vec2 origin, uint32_t seed) {
    Dice dice(seed);
    // Assigning a whole new particle wipes what the slot's former owner left, such as the values
    // of the other mode.
    for (Particle& p : particles)
        p = {.origin = origin, .timeToLive = dice.rollAtLeastZero(config.life), .atlasIndex = p.atlasIndex};
    for (Particle& p : particles)
        p.position.x = dice.roll({config.sourcePosition.x, config.posVar.x});
    for (Particle& p : particles)
        p.position.y = dice.roll({config.sourcePosition.y, config.posVar.y});
    spawnLooks(particles, config, dice);
    if (config.mode == EmitterMode::Gravity)
        spawnFlying(particles, config, dice);
    else
        spawnCircling(particles, config, dice);
}

void Particle::advance(const EmitterConfig& config, float dt) {
    const float sign = float(config.yCoordFlipped);
    if (config.mode == EmitterMode::Gravity) {
        const Vec2 outwards = position.normalized();
        // The velocity changes first, so the new position already includes this step's
        // acceleration. The sign applies only to the movement; the stored velocity stays
        // unflipped.
        velocity += (outwards * radialAccel + Vec2(-outwards.y, outwards.x) * tangentialAccel + config.gravity) * dt;
        position += velocity * (dt * sign);
    } else {
        angle += angularSpeed * dt;
        radius += deltaRadius * dt;
        // Overwrites the position rolled at birth. The particle lies opposite its angle: a radius
        // of 10 at angle 0 puts it at x = -10.
        position = Vec2(std::cos(angle), std::sin(angle) * sign) * -radius;
    }
    for (size_t c = 0; c < color.size(); ++c)
        color[c] += deltaColor[c] * dt;
    size = std::max(0.0f, size + deltaSize * dt);
    rotation += deltaRotation * dt;
}

} // namespace engine
