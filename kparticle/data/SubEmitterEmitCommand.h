#pragma once

#include "kparticle/data/ParticleSystemEmissionData.h"
#include "kparticle/math/Colors.h"

namespace KKP {

class KParticleSystem;

/// The moment in a parent's particle at which a sub-emitter emits. Nothing collides yet.
enum class ParticleSystemSubType : int32_t { Birth, Collision, Death };

enum InheritFlag : uint32_t {
    InheritColor = 1,
    InheritSize = 2,
    InheritRotation = 4,
    InheritLifetime = 8,
    InheritDuration = 16,
};

/// What a particle hands down to those it causes; nothing at first.
struct SubEmitterInheritValues {
    Color4B color = kWhite;
    /// Size and lifetime are factors, the rotation is added.
    float size = 1;
    float rotation = 0;
    Vec3 axisOfRotation = kUnitZ;
    float lifetime = 1;
    /// When finite, the time at which the start curves are read.
    float duration = kInfinity;
};

/// A sub-emitter as its parent sees it during one frame.
struct ParticleSystemSubEmitterData {
    KParticleSystem* system = nullptr;
    const ParticleSystemEmissionData* emissionData = nullptr;
    float startDelay = 0;
    /// Without end when it loops.
    float length = 0;
    uint32_t inheritFlags = 0;
};

/// One emission into a sub-emitter.
struct SubEmitterEmitCommand {
    ParticleSystemEmissionState emissionState;
    /// Of the parent particle, in the world.
    Vec3 position;
    Vec3 velocity;
    SubEmitterInheritValues inherited;
    ParticleSystemSubType kind = ParticleSystemSubType::Birth;
    /// Among the parent's sub-emitters of that kind.
    size_t index = 0;
    EmissionCount count;
    float dt = 0;
    /// In the sub-emitter's cycle.
    float time = 0;
    /// How long it has waited in a buffer.
    float age = 0;
};

/// Emissions put off until the end of the frame.
struct ParticleSystemSubEmitCmdBuffer {
    std::vector<SubEmitterEmitCommand> commands;
    size_t capacity = 0;

    /// Drops what has no room.
    void AddCommand(const SubEmitterEmitCommand& command) {
        if (commands.size() < capacity)
            commands.push_back(command);
    }
};

} // namespace KKP
