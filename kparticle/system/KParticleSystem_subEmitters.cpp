/*
 * Carries emission from a parent system's particles into its child systems. SetupSubEmitters sorts
 * the children by kind and has to run before KillParticle or RecordEmit can index those lists.
 * RecordEmit turns one parent particle's step into a command, which goes straight to the child's
 * Emit or waits in the parent's buffer for PlaybackSubEmitterCommandBuffer. Emit runs on the child
 * and starts the new particles with the child's own modules.
 */
#include "engine/scene/Director.h"
#include "kparticle/system/KParticleSystem.h"
#include "kparticle/system/ParticleSystemManager.h"

namespace KKP {
namespace {

/// A death is one instant at the start of the sub-emitter's cycle, in which only bursts have time to fire.
constexpr CycleStep kInstantOfDeath{.from = 0, .to = 1e-4f, .dt = 1e-4f, .cycleLength = 1};

/// The z axis looks along the velocity.
Mat4 emitterFlyingAlong(Vec3 velocity, Vec3 position) {
    const Vec3 direction = normalized(velocity);
    Matrix3x3f basis;
    LookRotationToMatrix(direction, LerpV(kUnitZ, kUnitY, std::abs(direction.z)), basis);
    return converterMatrix(basis, position);
}

} // namespace

void KParticleSystem::SetupSubEmitters() {
    // The last frame may have been too short for its third phase, and a child may be gone since.
    _state.forgetSubEmitters();
    forEachChildSystem([this](KParticleSystem& child) {
        const auto kind = static_cast<size_t>(child._subEmitter.subEmitterType);
        if (child.isVisible() && child._subEmitter.enabled && kind < _state.subEmitters.size())
            _state.subEmitters[kind].push_back(child.serveAsSubEmitter());
    });
}

ParticleSystemSubEmitterData KParticleSystem::serveAsSubEmitter() {
    _state.emissionStopped = _state.proceduralInvalid = _state.isSubEmitter = true;
    // The delay counts from the birth of each parent particle; it must not also hold the emitted ones still.
    _state.delayRemaining = 0;
    // An idle system has no first phase, but what it is about to emit needs its place and scale.
    if (!isRegistered())
        followNode();
    // The emission data is pointed to, not copied, so the entry is good only while the child
    // lives. A looping child gets a length that no parent's age outruns.
    return {this, &_emission.data, _readOnly.startDelay,
            _readOnly.looping ? std::numeric_limits<float>::max() : _readOnly.cycleLength(), _subEmitter.inheritFlags};
}

// The last particle takes the place; the caller resizes the set when it is through.
void KParticleSystem::KillParticle(ParticleSystemParticles& set, size_t i, size_t& count) {
    // The dying particle must be read before its slot is overwritten below. A fresh emission state
    // for each sub-emitter keeps fractions from passing between deaths.
    for (size_t index = 0; index < _state.subEmittersOf(ParticleSystemSubType::Death).size(); ++index) {
        ParticleSystemEmissionState emission;
        RecordEmit(emission, ParticleSystemSubType::Death, index, set, i, kInstantOfDeath);
    }
    // With five particles and i = 1, slot 4 moves into slot 1 and count becomes 4. A caller
    // walking upwards must look at slot i again.
    set.element_assign(i, --count);
}

void KParticleSystem::RecordEmit(ParticleSystemEmissionState& emissionState, ParticleSystemSubType kind, size_t index,
                                 const ParticleSystemParticles& set, size_t i, const CycleStep& step) {
    const ParticleSystemSubEmitterData& target = _state.subEmittersOf(kind)[index];
    const auto [position, velocity] = CalculatePositionAndVelocity(_readOnly, _state, set, i);
    // Comes before the early return, so that a step which emits nothing still updates the fraction
    // that SubModule::Update reads back from emissionState.
    const EmissionCount count = EmissionModule::Emit(_readOnly, emissionState, *target.emissionData, velocity, step);
    if (count.total == 0)
        return;

    // Position and velocity are in world space; Emit converts them if the child simulates in local
    // space.
    const SubEmitterEmitCommand command{.emissionState = emissionState,
                                        .position = position,
                                        .velocity = velocity,
                                        .inherited = inheritanceOf(set.get(i), target.inheritFlags, step.from),
                                        .kind = kind,
                                        .index = index,
                                        .count = count,
                                        .dt = step.dt,
                                        .time = step.from};
    if (_state.deferSubEmission)
        _state.subEmitterCommands.AddCommand(command);
    else
        target.system->Emit(command, ParticleSystemEmitMode::Staging);
}

SubEmitterInheritValues KParticleSystem::inheritanceOf(ParticleSystemParticle particle, uint32_t flags,
                                                       float time) const {
    // A particle hands down the look that it would have at rest.
    particle.velocity = particle.addedVelocity = {};
    SubEmitterInheritValues values;
    if (flags & InheritColor) {
        values.color = particle.color;
        if (_colorOverLife.enabled)
            _colorOverLife.UpdateSingle(particle, values.color);
        if (_colorBySpeed.enabled)
            _colorBySpeed.UpdateSingle(_readOnly, particle, values.color);
    }
    if (flags & InheritSize) {
        values.size = unscaled(particle.size, _readOnly.GetRenderScale());
        if (_sizeOverLife.enabled)
            _sizeOverLife.UpdateSingle(particle, values.size);
        if (_sizeBySpeed.enabled)
            _sizeBySpeed.UpdateSingle(_readOnly, particle, values.size);
    }
    if (flags & InheritRotation) {
        values.rotation = particle.rotation;
        values.axisOfRotation = particle.axisOfRotation;
    }
    // Hands down the life still left: a parent that started with 5 seconds and has spent 3 gives
    // 2.
    if (flags & InheritLifetime)
        values.lifetime = particle.remainingLifetime;
    if (flags & InheritDuration)
        values.duration = time;
    return values;
}

void KParticleSystem::Emit(const SubEmitterEmitCommand& command, ParticleSystemEmitMode mode) {
    if (command.count.total == 0)
        return;
    const Mat4 fromWorld = _readOnly.useLocalSpace ? _state.worldToLocal : Mat4();
    // The 3x3 part turns the velocity without adding the system's position. A looping child with a
    // cycle of 5 seconds takes time 12 as 2.
    const Birth birth{.emissionState = command.emissionState,
                      .count = command.count,
                      .emitter = MultiplyMatrices3x4(fromWorld, emitterFlyingAlong(command.velocity, command.position)),
                      .emitterVelocity = Matrix3x3f(fromWorld) * command.velocity,
                      .cycleTime = _readOnly.looping ? std::fmod(command.time, _readOnly.cycleLength()) : command.time,
                      .dt = command.dt};

    ParticleSystemParticles& set = mode == ParticleSystemEmitMode::Staging ? _stagingParticles : _particles;
    const size_t first = AddNewParticles(set, command.count.total);
    // The inherited values stay in the module only while this batch starts; left there, they would
    // reach later particles too.
    _initial.SetInheritedParams(command.inherited);
    StartModules(set, first, birth);
    _initial.SetInheritedParams({});
    // A system whose set was empty may have left the manager's list and would then not be updated.
    if (first == 0)
        KeepUpdating();

    const float frame = engine::Director::getInstance()->getDeltaTime();
    // Catches up in whole frames: 0.05 seconds behind at 0.02 a frame makes two steps, and the
    // last 0.01 is dropped. Without the test on the frame, a frame of zero would loop forever.
    for (float behind = command.age; frame > kShortestFrame && behind >= frame; behind -= frame)
        UpdateModulesIncremental(set, first, frame);
}

void KParticleSystem::PlaybackSubEmitterCommandBuffer() {
    // Taking the list out first empties the buffer and keeps the loop clear of commands added
    // meanwhile.
    for (const SubEmitterEmitCommand& command : std::exchange(_state.subEmitterCommands.commands, {})) {
        size_t index = 0;
        forEachChildSystem([&](KParticleSystem& child) {
            if (child._subEmitter.enabled && child._subEmitter.subEmitterType == command.kind &&
                index++ == command.index)
                child.Emit(command, ParticleSystemEmitMode::Main);
        });
    }
}

} // namespace KKP
