#pragma once

#include "kparticle/math/Vectors.h"

#include <cstdint>

namespace engine {
class Node;
}

namespace KKP {

/// Whose scale the sizes, speeds and shapes of a system follow.
enum class ScalingMode { Hierarchy, Local, None };

/// The settings of a system as a whole, which the simulation only reads.
struct ParticleSystemReadOnlyState {
    /// As it was set; the simulation goes by `cycleLength`.
    float lengthInSec = 5;
    float startDelay = 0;
    float speed = 1;
    /// With 0, every start takes the next global seed.
    uint32_t randomSeed = 0;
    bool looping = true;
    /// Skips the start delay.
    bool prewarm = false;
    ScalingMode scalingMode = ScalingMode::Hierarchy;
    bool playOnAwake = true;
    /// Particles move along with their emitter.
    bool useLocalSpace = true;
    float rendererScale = 1;
    Vec3 globalScale;

    float cycleLength() const { return within(lengthInSec, 0.1f, 100000); }
    /// The fixed seed, or a new one.
    uint32_t takeSeed() const;
    float GetRenderScale() const;
    void SetGlobalScale(const engine::Node& node);
    void CheckConsistency();

    void Transfer(auto& transfer) {
        transfer.Transfer(lengthInSec, "lengthInSec");
        transfer.Transfer(startDelay, "startDelay");
        transfer.Transfer(speed, "speed");
        transfer.Transfer(randomSeed, "randomSeed");
        transfer.Transfer(looping, "looping");
        transfer.Transfer(prewarm, "prewarm");
        transfer.Transfer(playOnAwake, "playOnAwake");
        transfer.Transfer(useLocalSpace, "moveWithTransform");
    }
};

/// Seeds count up, so systems started in the same order repeat from run to run.
uint32_t GetGlobalRandomSeed();
void ResetGlobalRandomSeed();

} // namespace KKP
