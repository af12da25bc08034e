#pragma once

#include <vector>

namespace KKP {

class KParticleSystem;

/// Seconds. A shorter frame measures no velocity and leaves its third phase for later.
inline constexpr float kShortestFrame = 1e-4f;

/// Runs the systems that play or have particles, once a frame and by the director's own time, so that an idle system
/// costs nothing. It only points to them: a system leaves before it dies.
class ParticleSystemManager {
public:
    /// Nothing for a system that is there already.
    void add(KParticleSystem& system);
    /// The last system takes its place.
    void remove(KParticleSystem& system);

    /// The first and second phase.
    void BeginUpdateAll();
    /// The third phase; then those that have run out leave.
    void EndUpdateAll();
    /// The third phase, if it is still due.
    void SyncJobs();

private:
    friend ParticleSystemManager& gParticleSystemManager();
    ParticleSystemManager();

    std::vector<KParticleSystem*> _systems;
    bool _syncPending = false;
};

ParticleSystemManager& gParticleSystemManager();

} // namespace KKP
