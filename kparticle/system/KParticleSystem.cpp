/*
 * Starts, stops and clears particle systems, singly, as trees or as groups. Three things have to
 * agree: the flags `playing` and `emissionStopped`, the particle sets, and the registration with
 * the manager that runs the frames. `Stop` only ends emission; `Clear` on a stopped system also
 * ends play and unregisters it, so the order of the two matters. Group calls climb to the topmost
 * system and work down from there.
 */
#include "kparticle/system/KParticleSystem.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "kparticle/math/Transform.h"
#include "kparticle/system/ParticleSystemManager.h"

namespace KKP {

KParticleSystem::KParticleSystem() = default;

KParticleSystem::~KParticleSystem() {
    RemoveFromManager();
}

void KParticleSystem::onEnter() {
    AwakeFromLoad();
    Node::onEnter();
}

void KParticleSystem::onExit() {
    RemoveFromManager();
    Node::onExit();
}

void KParticleSystem::triggerNimbrelTimelineEvent(int event) {
    switch (event) {
    case kPlayEvent: return ClearAndPlayGroup();
    case kClearEvent: return ClearGroup();
    case kPauseEvent: return PauseGroup();
    case kResumeEvent: return ResumeGroup();
    }
}

void KParticleSystem::AwakeFromLoad() {
    _initial.ResetSeed(_readOnly);
    _shape.ResetSeed(_readOnly);
    _state.setLocalToWorld(Transform::GetLocalToWorldMatrixNoScale(*this));
    _state.proceduralInvalid = false;
    if (_readOnly.playOnAwake)
        Play();
    if (GetParticleCount() > 0 || _state.playing)
        AddToManager();
}

void KParticleSystem::Play() {
    if (_state.isSubEmitter)
        return;
    _state.emissionStopped = false;
    _state.playing = true;
    if (!_readOnly.prewarm)
        _state.delayRemaining = _readOnly.startDelay;
    _state.cycleTime = _state.pendingTime = 0;
    _state.emissionState = {};
    _state.proceduralInvalid = false;

    // `playing` stays set through `Cull`, since emission has just been switched on and `Clear`
    // ends play only when it is off.
    if (_state.culled && CheckSupportsProcedural())
        Cull();
    else
        AddToManager();
}

void KParticleSystem::Stop() {
    _state.emissionStopped = true;
}

void KParticleSystem::Clear(bool updateBounds) {
    _particles.array_resize(0);
    _stagingParticles.array_resize(0);
    _state.emitReplays.clear();
    if (_state.emissionStopped) {
        _state.playing = false;
        RemoveFromManager();
    }
    if (updateBounds) {
        UpdateBounds();
        Update2();
    }
}

void KParticleSystem::Cull() {
    _state.culled = true;
    Clear(false);
    RemoveFromManager();
}

void KParticleSystem::KeepUpdating() {
    // With emission off as well, `hasRunOut` becomes true as soon as the last particle is gone.
    _state.playing = _state.emissionStopped = true;
    AddToManager();
}

void KParticleSystem::AddToManager() {
    gParticleSystemManager().add(*this);
}

void KParticleSystem::RemoveFromManager() {
    if (isRegistered())
        gParticleSystemManager().remove(*this);
}

// Staged particles count too, since they join the main set at the next merge.
bool KParticleSystem::hasRunOut() const {
    return _state.playing && _state.emissionStopped && GetParticleCount() + _stagingParticles.array_size() == 0;
}

void KParticleSystem::AwakeFromLoadTree() {
    if (!isVisible())
        return;
    AwakeFromLoad();
    forEachChildSystem([](KParticleSystem& child) { child.AwakeFromLoadTree(); });
}

void KParticleSystem::applyToTree(void (KParticleSystem::*operation)()) {
    (this->*operation)();
    forEachChildSystem([operation](KParticleSystem& child) { child.applyToTree(operation); });
}

void KParticleSystem::stopAndClear() {
    Stop();
    Clear(true);
}

void KParticleSystem::clearAndPlay() {
    Clear(true);
    // Makes `AwakeFromLoad` call `Play` even for a system that does not play on awake; the setting
    // is given back afterwards.
    const bool playsOnAwake = std::exchange(_readOnly.playOnAwake, true);
    AwakeFromLoad();
    _readOnly.playOnAwake = playsOnAwake;
}

KParticleSystem& KParticleSystem::FindGroupRoot() {
    auto* parent = dynamic_cast<KParticleSystem*>(getParent());
    // A missing parent, or one of another kind, ends the climb.
    return parent ? parent->FindGroupRoot() : *this;
}

// A negative maximum counts as 0, since the cast to size_t would otherwise make it huge.
size_t KParticleSystem::LimitParticleCount(size_t wanted) const {
    return std::min({wanted, static_cast<size_t>(std::max(_initial.maxNumParticles, 0)), kMostParticles});
}

} // namespace KKP
