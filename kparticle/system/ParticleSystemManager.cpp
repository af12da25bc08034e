#include "kparticle/system/ParticleSystemManager.h"

#include "engine/scene/Director.h"
#include "kparticle/system/KParticleSystem.h"

using namespace engine;

// Sub-emitters join while the list is walked, so it is walked by index.
namespace KKP {

ParticleSystemManager& gParticleSystemManager() {
    static auto* manager = new ParticleSystemManager;
    return *manager;
}

ParticleSystemManager::ParticleSystemManager() {
    const auto update = [this](float) {
        BeginUpdateAll();
        EndUpdateAll();
    };
    Scheduler::getInstance()->schedule(this, "ParticleSystemManager_update", update, {});
}

void ParticleSystemManager::add(KParticleSystem& system) {
    if (system.isRegistered())
        return;
    system._managerIndex = static_cast<int>(_systems.size());
    _systems.push_back(&system);
}

void ParticleSystemManager::remove(KParticleSystem& system) {
    _systems[system._managerIndex] = _systems.back();
    _systems.back()->_managerIndex = system._managerIndex;
    _systems.pop_back();
    system._managerIndex = -1;
    // No third phase will do it now, yet a parent may emit into it when a child of its own is long gone.
    system._state.forgetSubEmitters();
}

void ParticleSystemManager::BeginUpdateAll() {
    const float dt = Director::getInstance()->getDeltaTime();
    // One that joins meanwhile has had no first phase, and begins with the next frame.
    const size_t count = _systems.size();
    for (size_t i = 0; i < count; ++i) {
        _systems[i]->_state.deferSubEmission = false;
        _systems[i]->Update0(dt);
    }
    _syncPending = true;
    for (size_t i = 0; i < count; ++i)
        _systems[i]->Update1(dt);
}

void ParticleSystemManager::EndUpdateAll() {
    SyncJobs();
    for (size_t i = 0; i < _systems.size();) {
        KParticleSystem& system = *_systems[i];
        if (system.hasRunOut()) {
            system._state.playing = false;
            remove(system);
        } else {
            ++i;
        }
    }
}

void ParticleSystemManager::SyncJobs() {
    if (!_syncPending || Director::getInstance()->getDeltaTime() < kShortestFrame)
        return;
    for (size_t i = 0; i < _systems.size(); ++i)
        _systems[i]->Update2();
    _syncPending = false;
}

} // namespace KKP
