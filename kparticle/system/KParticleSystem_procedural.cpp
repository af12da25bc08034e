/*
 * Rebuilds particles from a list of past emissions instead of moving them step by step.
 * `StartParticlesProcedural` only records an emission, with the emission state it needs.
 * `UpdateProcedural` empties the main set and makes it again from those records, dropping the ones
 * with no living particle. `UpdateBounds` takes the box from the settings when the system supports
 * it, and otherwise from the particle positions.
 */
#include "kparticle/system/KParticleSystem.h"

// What can be worked out from the settings in closed form: all particles from their past emissions, and their bounds.
namespace KKP {

void KParticleSystem::StartParticlesProcedural(EmissionCount count, float cycleTime, float dt) {
    size_t alive = 0;
    for (const ParticleSystemEmitReplay& replay : _state.emitReplays)
        alive += replay.count.total;
    const size_t allowed = LimitParticleCount(alive + count.total);
    if (allowed <= alive)
        return;
    // With 90 recorded, 20 wanted and a maximum of 100, this emission gets 10.
    _state.emitReplays.push_back({.time = cycleTime,
                                  .remainder = _state.emissionState.remainder,
                                  .spacing = _state.emissionState.reciprocal * dt,
                                  .count = {allowed - alive, count.continuous}});
}

void KParticleSystem::UpdateProcedural() {
    _particles.array_resize(0);
    auto& replays = _state.emitReplays;
    for (size_t i = 0; i < replays.size();) {
        if (regenerate(replays[i])) {
            ++i;
        } else {
            // The last record takes this place, so `i` stays put to look at it next.
            replays[i] = replays.back();
            replays.pop_back();
        }
    }
    // These modules go over the whole set and add to it, so they run once after all records;
    // inside the loop they would add to earlier particles again.
    if (_rotationOverLife.enabled)
        _rotationOverLife.UpdateProcedural(_particles);
    if (_velocity.enabled)
        _velocity.UpdateProcedural(_readOnly, _state, _particles);
    if (_force.enabled)
        _force.UpdateProcedural(_readOnly, _state, _particles);
}

// False when none of its particles lives any more.
bool KParticleSystem::regenerate(const ParticleSystemEmitReplay& replay) {
    const size_t first = GetParticleCount();
    _initial.GenerateProcedural(_readOnly, _state, _particles, replay);
    if (_shape.enabled)
        _shape.Start(_state, _particles, _state.emitterMatrix(_readOnly), first);

    const Vec3 gravity = _initial.GetGravity(_readOnly, _state);
    for (size_t i = first; i < GetParticleCount(); ++i) {
        const float age = replay.ageOf(i - first);
        _initial.applyStartSpeed(_readOnly, _particles, i, replay.time);
        // Uses the velocity from before gravity, so the next line must stay after it: at age 3 and
        // gravity -10, gravity adds -45 here and -30 to the velocity.
        _particles.position[i] += _particles.velocity[i] * age + gravity * (age * age / 2);
        _particles.velocity[i] += gravity * age;
    }
    return GetParticleCount() > first;
}

void KParticleSystem::UpdateBounds() {
    if (GetParticleCount() == 0) {
        _state.bounds = {};
    } else if (CheckSupportsProcedural()) {
        _state.bounds = estimateBounds();
    } else {
        Box box = kEmptyBox;
        for (const Vec3 position : _particles.position)
            encapsulate(box, position);
        _state.bounds = box;
    }
}

Box KParticleSystem::estimateBounds() const {
    const float lifetime = _initial.startLifetime.FindMinMax().y;
    const Vec2 reach = _initial.startSpeed.FindMinMax() * lifetime * _readOnly.GetRenderScale();
    Box box = kEmptyBox;
    encapsulate(box, kUnitZ * reach.x);
    encapsulate(box, kUnitZ * reach.y);
    if (_shape.enabled)
        _shape.CalculateProceduralBounds(box, _state.emitterScale, reach);

    // Adds corner to corner, since a shift can meet a particle anywhere in the box: -1 to 2
    // extended by 0 to 3 gives -1 to 5.
    const auto extend = [&box](const Box& by) { box = {box.min + by.min, box.max + by.max}; };
    const Vec3 fall = _initial.GetGravity(_readOnly, _state) * (lifetime * lifetime / 2);
    extend({isBelowInAll(fall, {}) ? fall : Vec3{}, isBelowInAll({}, fall) ? fall : Vec3{}});
    if (_velocity.enabled)
        extend(_velocity.CalculateProceduralBounds(_state.localToWorld, lifetime));
    if (_force.enabled)
        extend(_force.CalculateProceduralBounds(_state.localToWorld, lifetime));
    return box;
}

} // namespace KKP
