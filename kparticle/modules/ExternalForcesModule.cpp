/*
 * Adds a pull towards a point, or a push along a direction, to the velocities of a range of
 * particles; moving them is left to the caller.
 */
#include "kparticle/modules/ExternalForcesModule.h"

namespace KKP {

void ApplyRadialForce(ParticleSystemParticles& set, size_t first, size_t end, Vec3 centre, float radius, float strength,
                      float dt) {
    for (size_t i = first; i < end; ++i) {
        const Vec3 way = centre - set.position[i];
        // At half the radius the share is 0.5, which leaves 1 - 0.25 = 0.75 of the strength. From
        // the radius on it stays 1, so nothing is added.
        const float distance = within(way.length() / radius, 0, 1);
        set.velocity[i] += normalized(way) * (strength * (1 - distance * distance) * dt);
    }
}

void ApplyDirectionalForce(ParticleSystemParticles& set, size_t first, size_t end, Vec3 direction, float strength,
                           float dt) {
    for (size_t i = first; i < end; ++i)
        set.velocity[i] += direction * (strength * dt);
}

} // namespace KKP
