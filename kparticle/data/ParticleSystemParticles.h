#pragma once

#include "kparticle/data/dynamic_array.h"
#include "kparticle/math/Colors.h"

namespace KKP {

/// How far a particle is through its life, from 0 to 1.
constexpr float normalizedAge(float startLifetime, float remainingLifetime) {
    return startLifetime == 0 ? 0 : (startLifetime - remainingLifetime) / startLifetime;
}

/// One particle taken out of its set.
struct ParticleSystemParticle {
    Vec3 position;
    Vec3 velocity;
    Vec3 addedVelocity;
    Vec3 axisOfRotation = kUnitZ;
    float rotation = 0;
    float rotationalSpeed = 0;
    float size = 0;
    Color4B color;
    uint32_t randomSeed = 0;
    float remainingLifetime = 0;
    float startLifetime = 0;
    float emitAccumulator0 = 0;
    float emitAccumulator1 = 0;

    float age() const { return normalizedAge(startLifetime, remainingLifetime); }
    Vec3 totalVelocity() const { return velocity + addedVelocity; }
};

/// Particles as one array for each attribute, so that a module streams over just those that it needs. All arrays in
/// use are equally long.
struct ParticleSystemParticles {
    static constexpr int kMostEmitAccumulators = 2;

    dynamic_array<Vec3> position;
    dynamic_array<Vec3> velocity;
    /// What the modules add during one step.
    dynamic_array<Vec3> addedVelocity;
    dynamic_array<Vec3> axisOfRotation;
    /// Degrees, clockwise.
    dynamic_array<float> rotation;
    /// Rebuilt by the modules in every step.
    dynamic_array<float> rotationalSpeed;
    dynamic_array<float> size;
    dynamic_array<Color4B> color;
    dynamic_array<uint32_t> randomSeed;
    dynamic_array<float> remainingLifetime;
    dynamic_array<float> startLifetime;
    /// The fraction of a particle that each still owes to the first and second birth sub-emitter.
    dynamic_array<float> emitAccumulator0;
    dynamic_array<float> emitAccumulator1;
    bool usesAxisOfRotation = false;
    bool usesRotationalSpeed = false;
    bool usesCollisionEvents = false;
    int numEmitAccumulators = 0;

    size_t array_size() const { return position.size(); }
    float age(size_t i) const { return normalizedAge(startLifetime[i], remainingLifetime[i]); }
    Vec3 totalVelocity(size_t i) const { return velocity[i] + addedVelocity[i]; }
    dynamic_array<float>& emitAccumulator(int index) { return index == 0 ? emitAccumulator0 : emitAccumulator1; }

    void SetUsesRotationalSpeed();
    /// At most kMostEmitAccumulators.
    void SetUsesEmitAccumulator(int count);

    void array_resize(size_t count);
    void element_swap(size_t i, size_t j);
    void element_assign(size_t target, size_t source);
    /// Copies all of `source` to `offset` and on. What only this set has becomes zero there.
    void array_merge_preallocated(const ParticleSystemParticles& source, size_t offset);

    ParticleSystemParticle get(size_t i) const;
    void set(size_t i, const ParticleSystemParticle& particle);
    /// It starts without added velocity and owes no particles.
    void AddParticle(ParticleSystemParticle particle);

    // For callers outside this repository.
    /// The bytes of a particle when all arrays are in use.
    static constexpr size_t GetParticleSize() { return sizeof(ParticleSystemParticle); }
    void SetUsesAxisOfRotation();
    /// Only kept: nothing collides.
    void SetUsesCollisionEvents(bool uses) { usesCollisionEvents = uses; }
    bool GetUsesCollisionEvents() const { return usesCollisionEvents; }
    void array_assign(const ParticleSystemParticles& other);
    /// Lays the arrays one after the other into the caller's memory, which needs GetParticleSize() bytes a particle.
    void array_assign_external(void* buffer, size_t count);
    /// Blends what moves; the other arrays of `target` are only resized.
    static void array_lerp(ParticleSystemParticles& target, const ParticleSystemParticles& a,
                           const ParticleSystemParticles& b, float t);
    void CopyFromArrayAOS(std::span<const ParticleSystemParticle> records);
    void CopyToArrayAOS(std::span<ParticleSystemParticle> records) const;
};

inline void InitializeEmitAccumulator(dynamic_array<float>& accumulator, size_t count) {
    accumulator.assign(count, 0);
}

/// What particles look like in one frame; their own colours and sizes stay as they were born.
struct ParticleSystemParticlesTempData {
    dynamic_array<Color4B> color;
    dynamic_array<float> size;
    /// From 0 to 1 over the frames of a sheet; empty without one.
    dynamic_array<float> sheetFrame;

    void element_swap(size_t i, size_t j);
};

} // namespace KKP
