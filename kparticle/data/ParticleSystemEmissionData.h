#pragma once

#include "kparticle/math/MinMaxCurve.h"

namespace KKP {

/// Every code but 0 counts as distance.
enum class EmissionType : int32_t { Time, Distance };

/// How many particles a system emits, and when.
struct ParticleSystemEmissionData {
    static constexpr uint8_t kMostBursts = 4;

    EmissionType type = EmissionType::Time;
    /// Particles a second or a unit of distance, over the cycle.
    MinMaxCurve rate;
    std::array<float, kMostBursts> burstTimes{};
    std::array<uint16_t, kMostBursts> burstCounts{30, 30, 30, 30};
    uint8_t burstCount = 0;

    bool isOverDistance() const { return type != EmissionType::Time; }
};

/// What one step of continuous emission leaves for placing its particles, and for the next step.
struct ParticleSystemEmissionState {
    /// The part of the step between two particles.
    float reciprocal = 0;
    /// The fraction of a particle that is still owed.
    float remainder = 0;
};

/// The particles of one step. The continuous ones come first and are spread over it; the rest are bursts.
struct EmissionCount {
    size_t total = 0;
    size_t continuous = 0;
};

/// One emission that the procedural mode plays again in every frame.
struct ParticleSystemEmitReplay {
    /// In the cycle.
    float time = 0;
    float age = 0;
    float remainder = 0;
    /// Seconds between two of its continuous particles.
    float spacing = 0;
    EmissionCount count;

    float ageOf(size_t particle) const {
        return particle < count.continuous ? age + (static_cast<float>(particle) + remainder) * spacing : age;
    }
};

} // namespace KKP
