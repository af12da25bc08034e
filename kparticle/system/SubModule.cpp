/*
 * Turns each parent particle's step in age into a stretch of a birth sub-emitter's cycle and
 * passes it to RecordEmit.
 */
#include "kparticle/system/SubModule.h"

#include "kparticle/system/KParticleSystem.h"

namespace KKP {

void SubModule::Update(KParticleSystem& system, ParticleSystemParticles& set, size_t first, size_t end, float dt) {
    const auto& births = system._state.subEmittersOf(ParticleSystemSubType::Birth);
    for (int index = 0; index < std::ssize(births); ++index) {
        const float length = births[index].length;
        // Later sub-emitters forget the fractions of their rate from step to step.
        const bool accumulates = index < set.numEmitAccumulators;
        for (size_t i = first; i < end; ++i) {
            // With a start lifetime of 5, 3 remaining, a dt of 0.1 and a delay of 0.5, the step
            // begins at 1.4.
            const float time =
                atLeast(set.startLifetime[i] - set.remainingLifetime[i] - dt, 0) - births[index].startDelay;
            if (!(0 <= time && time < length))
                continue;
            ParticleSystemEmissionState emission{.remainder = accumulates ? set.emitAccumulator(index)[i] : 0};
            system.RecordEmit(emission, ParticleSystemSubType::Birth, index, set, i,
                              {time, std::min(time + dt, length), dt, length});
            // Keeps the fraction for the next step; without it, a rate below one particle per step
            // might never emit.
            if (accumulates)
                set.emitAccumulator(index)[i] = emission.remainder;
        }
    }
}

} // namespace KKP
