/*
 * Runs a system through one frame: following its node, moving and emitting in small steps, then
 * taking in what a parent has emitted. `Update0` must come first, because it refreshes the matrix
 * and the emitter's velocity and adds the optional arrays that the steps use. `Update1` gathers
 * time in `pendingTime` and spends it in equal steps; a step brings the old particles up to date
 * before it emits, and new ones are simulated from their own moment of birth. Staged particles are
 * merged between steps, and `Update2` closes the frame and its budget of new particles.
 */
#include "engine/scene/Director.h"
#include "kparticle/math/Transform.h"
#include "kparticle/system/KParticleSystem.h"
#include "kparticle/system/ParticleSystemManager.h"
#include "kparticle/system/SubModule.h"

namespace KKP {
namespace {

constexpr float kLongestStep = 0.03f;
constexpr float kShortestStep = 1e-5f;
/// Seconds that one frame simulates at most, so that no speed can keep it from ending.
constexpr float kLongestFrame = 5;

void move(ParticleSystemParticles& set, size_t first, size_t end, float dt) {
    for (size_t i = first; i < end; ++i)
        set.position[i] += set.totalVelocity(i) * dt;
    if (!set.usesRotationalSpeed)
        return;
    for (size_t i = first; i < end; ++i)
        set.rotation[i] += set.rotationalSpeed[i] * dt;
}

} // namespace

void KParticleSystem::Update0(float dt) {
    // Read before `followNode` overwrites the matrix, since the velocity comes from the
    // difference.
    const Vec3 before = translationOf(_state.localToWorld);
    followNode();
    if (dt > kShortestFrame && _state.playing)
        _state.emitterVelocity =
            _readOnly.useLocalSpace ? Vec3{} : (translationOf(_state.localToWorld) - before) * (1 / dt);

    AddStagingBuffer();
    SetupSubEmitters();
    if (_rotationOverLife.enabled || _rotationBySpeed.enabled)
        SetUsesRotationalSpeed();
    if (const auto& births = _state.subEmittersOf(ParticleSystemSubType::Birth); !births.empty())
        SetUsesEmitAccumulator(static_cast<int>(births.size()));
}

void KParticleSystem::followNode() {
    _readOnly.SetGlobalScale(*this);
    _state.setLocalToWorld(Transform::GetLocalToWorldMatrixNoScale(*this));
    _state.emitterScale = _readOnly.globalScale;
}

void KParticleSystem::SetUsesRotationalSpeed() {
    for (ParticleSystemParticles* set : {&_particles, &_stagingParticles}) {
        if (!set->usesRotationalSpeed)
            set->SetUsesRotationalSpeed();
    }
}

void KParticleSystem::SetUsesEmitAccumulator(int count) {
    _particles.SetUsesEmitAccumulator(count);
    _stagingParticles.SetUsesEmitAccumulator(count);
}

void KParticleSystem::Update1(float dt, bool useUnscaledStep, bool procedural) {
    const float scaledTime = within(dt * atLeast(_readOnly.speed, 0), 0, kLongestFrame);
    // A scaled time of 0.1 s gives ceil(3.33) = 4 steps of 0.025 s.
    const float step = useUnscaledStep             ? engine::Director::getInstance()->getDeltaTime()
                       : scaledTime > kLongestStep ? scaledTime / std::ceil(scaledTime / kLongestStep)
                                                   : scaledTime;
    // Without this, a step of 0 would divide by zero further on and the loop over the steps would
    // not end.
    if (step < kShortestStep)
        return;
    if (_state.playing) {
        _state.pendingTime += scaledTime;
        // A stopped one that is still moved would never run out.
        if (GetIsDistanceEmitter() && !_state.emissionStopped)
            emitOverDistance(scaledTime);
        Update1Incremental(step, procedural);
        if (procedural)
            UpdateProcedural();
    }
    UpdateBounds();
}

void KParticleSystem::emitOverDistance(float dt) {
    const float reached = _state.cycleTime + _state.pendingTime;
    const float length = _readOnly.cycleLength();
    const float time = _readOnly.looping ? std::fmod(reached, length) : std::min(reached, length);
    StartParticles(EmitFromModules(_state.cycleTime, time, dt), time, dt, 0);
}

void KParticleSystem::Update1Incremental(float step, bool procedural) {
    if (_state.delayRemaining > 0) {
        // A delay of 1 s against 1.25 s pending leaves no delay and 0.25 s to simulate; against
        // 0.25 s pending it leaves 0.75 s of delay and nothing to simulate.
        const float left = _state.delayRemaining - _state.pendingTime;
        _state.pendingTime = atLeast(-left, 0);
        _state.delayRemaining = atLeast(left, 0);
    }
    // What is less than a step waits for the next frame: 0.05 s pending at steps of 0.02 s runs
    // with 1 and then 0 steps to follow, and keeps 0.01 s.
    for (int stepsToFollow = truncated(_state.pendingTime / step) - 1; _state.pendingTime >= step; --stepsToFollow) {
        runSubStep(step, stepsToFollow, procedural);
        _state.pendingTime -= step;
        AddStagingBuffer();
    }
}

void KParticleSystem::runSubStep(float step, int stepsToFollow, bool procedural) {
    const float before = _state.cycleTime;
    _state.Tick(_readOnly, step);
    const float now = _state.cycleTime;
    if (!_readOnly.looping && now >= _readOnly.cycleLength())
        Stop();

    if (procedural) {
        for (ParticleSystemEmitReplay& replay : _state.emitReplays)
            replay.age += step;
    } else {
        // Must precede the emission below, whose particles are simulated for their own part of
        // this step and would otherwise be moved twice.
        UpdateModulesIncremental(_particles, 0, step);
    }

    if (GetIsDistanceEmitter() || _state.emissionStopped)
        return;
    const EmissionCount count = EmitFromModules(before, now, step);
    if (procedural)
        StartParticlesProcedural(count, now, step);
    else
        StartParticles(count, now, step, stepsToFollow);
}

EmissionCount KParticleSystem::EmitFromModules(float from, float to, float dt) {
    if (!_emission.enabled)
        return {};
    return EmissionModule::Emit(_readOnly, _state.emissionState, _emission.data, _state.emitterVelocity,
                                {from, to, dt, _readOnly.cycleLength()});
}

void KParticleSystem::StartParticles(EmissionCount count, float cycleTime, float dt, int stepsToFollow) {
    if (count.total == 0)
        return;
    StartModules(_particles, AddNewParticles(_particles, count.total),
                 {_state.emissionState, count, _state.emitterMatrix(_readOnly), _state.emitterVelocity, cycleTime, dt,
                  static_cast<float>(stepsToFollow)});
}

size_t KParticleSystem::AddNewParticles(ParticleSystemParticles& set, size_t count) {
    const size_t before = set.array_size();
    // Two limits hold: the frame's budget of new particles and the system's capacity. The
    // subtraction does not wrap, because a call adds no more to `startedThisFrame` than the budget
    // left.
    set.array_resize(LimitParticleCount(before + std::min(count, kMostParticles - _state.startedThisFrame)));
    // A merge can leave 120 particles where 100 are allowed. The resize then cuts the set to 100
    // and `first` becomes 100, so that none counts as started and the difference does not wrap.
    const size_t first = std::min(before, set.array_size());
    _state.startedThisFrame += set.array_size() - first;
    return first;
}

void KParticleSystem::StartModules(ParticleSystemParticles& set, size_t first, const Birth& birth) {
    _initial.Start(_readOnly, set, birth.emitter, first, birth.cycleTime);
    if (_shape.enabled)
        _shape.Start(_state, set, birth.emitter, first);
    for (size_t i = first; i < set.array_size(); ++i) {
        _initial.applyStartSpeed(_readOnly, set, i, birth.cycleTime);
        set.velocity[i] += birth.emitterVelocity * _initial.inheritVelocity;
    }
    simulateSinceBirth(set, first, birth);
}

// Each particle was born at its own moment of the step, and where the emitter was then. Otherwise they would clump.
void KParticleSystem::simulateSinceBirth(ParticleSystemParticles& set, size_t first, const Birth& birth) {
    const auto [reciprocal, remainder] = birth.emissionState;
    size_t count = set.array_size();
    for (size_t i = first; i < count;) {
        const size_t number = i - first;
        // With remainder 0.5 and reciprocal 0.25, particle 1 gets 0.375, which at a step of 0.02 s
        // is an age of 0.0075 s. Particles past the continuous count get age 0, so they start at
        // the end of the step.
        const float part =
            number < birth.count.continuous ? within((remainder + static_cast<float>(number)) * reciprocal, 0, 1) : 0;
        const float age = part * birth.dt;
        UpdateModulesPreSimulationIncremental(set, i, i + 1, age);
        // Puts the particle back where the emitter was: at velocity 10, part 0.5, 1 step to follow
        // and 0.02 s, that is 0.3 behind.
        set.position[i] += birth.emitterVelocity * (-(part + birth.stepsToFollow) * birth.dt);
        if ((set.remainingLifetime[i] -= age) < 0) {
            // `i` stays, because the loop counts on `KillParticle` to lower `count` and leave
            // another particle in this slot.
            KillParticle(set, i, count);
            continue;
        }
        move(set, i, i + 1, age);
        SubModule::Update(*this, set, i, i + 1, age);
        ++i;
    }
    set.array_resize(count);
}

void KParticleSystem::UpdateModulesIncremental(ParticleSystemParticles& set, size_t first, float dt) {
    UpdateModulesPreSimulationIncremental(set, first, set.array_size(), dt);
    SimulateParticles(set, first, dt);
    UpdateModulesPostSimulationIncremental(set, first, dt);
}

void KParticleSystem::UpdateModulesPostSimulationIncremental(ParticleSystemParticles& set, size_t first, float dt) {
    SubModule::Update(*this, set, first, set.array_size(), dt);
}

void KParticleSystem::UpdateModulesPreSimulationIncremental(ParticleSystemParticles& set, size_t first, size_t end,
                                                            float dt) {
    _initial.Update(_readOnly, _state, set, first, end, dt);
    if (_rotationOverLife.enabled)
        _rotationOverLife.Update(set, first, end);
    if (_velocity.enabled)
        _velocity.Update(_readOnly, _state, set, first, end);
    if (_force.enabled)
        _force.Update(_readOnly, _state, set, first, end, dt);
    // Comes after velocity and force so that the limit covers what they add, and before rotation
    // by speed, which then reads the limited speed.
    if (_clampVelocity.enabled)
        _clampVelocity.Update(_readOnly, _state, set, first, end, dt);
    if (_rotationBySpeed.enabled)
        _rotationBySpeed.Update(_readOnly, set, first, end);
}

void KParticleSystem::SimulateParticles(ParticleSystemParticles& set, size_t first, float dt) {
    size_t count = set.array_size();
    // Ages the whole range first, so that a particle moved into a freed slot below has been aged
    // exactly once.
    for (size_t i = first; i < count; ++i)
        set.remainingLifetime[i] -= dt;
    for (size_t i = first; i < count;) {
        if (set.remainingLifetime[i] < 0)
            KillParticle(set, i, count);
        else
            ++i;
    }
    set.array_resize(count);
    move(set, first, count, dt);
}

void KParticleSystem::Update2() {
    // Must come before the clearing, which drops the commands.
    PlaybackSubEmitterCommandBuffer();
    _state.ClearSubEmitterCommandBuffer();
    _state.startedThisFrame = 0;
    AddStagingBuffer();
}

// What a parent emits may take the system past its own maximum.
void KParticleSystem::AddStagingBuffer() {
    if (_stagingParticles.array_size() == 0)
        return;
    const size_t before = GetParticleCount();
    // With 199,990 particles and 30 staged, 10 are taken and the rest are dropped. The inner min
    // keeps the subtraction from wrapping.
    _stagingParticles.array_resize(
        std::min(_stagingParticles.array_size(), kMostParticles - std::min(before, kMostParticles)));
    _particles.array_resize(before + _stagingParticles.array_size());
    _particles.array_merge_preallocated(_stagingParticles, before);
    _stagingParticles.array_resize(0);
}

} // namespace KKP
