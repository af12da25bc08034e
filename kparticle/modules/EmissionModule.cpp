/*
 * Turns the stretch of cycle that a step covers into a count of new particles. Emit takes a rate
 * over time and adds the bursts that fall in the stretch, or a rate over distance without bursts.
 * It keeps nothing itself: the fraction of a particle that a step leaves over waits in the
 * caller's emission state, so the same state must come back with each step.
 */
#include "kparticle/modules/EmissionModule.h"

namespace KKP {
namespace {

constexpr float kSlack = 0.0001f;
/// Far more than a system holds, and still exact as a float.
constexpr float kLargestAmount = 1 << 24;

float rateAt(const ParticleSystemEmissionData& data, float curveTime) {
    return atLeast(Evaluate(data.rate, curveTime, 1), 0);
}

size_t burstsBetween(const ParticleSystemEmissionData& data, float from, float to) {
    size_t total = 0;
    for (int i = 0; i < data.burstCount; ++i) {
        if (const float time = data.burstTimes[i]; time == to || (time < to && time - from > -kSlack))
            total += data.burstCounts[i];
    }
    return total;
}

// With 0.7 left over and an amount of 0.6, 1.3 are owed: 1 is returned and 0.3 stays. The state
// also gets 1 / amount, or 1 when the amount is too small to divide by.
size_t takeWholeParticles(ParticleSystemEmissionState& state, float amount) {
    amount = within(amount, 0, kLargestAmount);
    const float owed = state.remainder + amount;
    const int whole = truncated(owed);
    state = {amount < kSlack ? 1 : 1 / amount, owed - static_cast<float>(whole)};
    return whole;
}

} // namespace

EmissionCount EmissionModule::Emit(const ParticleSystemReadOnlyState& readOnly,
                                   ParticleSystemEmissionState& emissionState, const ParticleSystemEmissionData& data,
                                   Vec3 velocity, const CycleStep& step) {
    const float length = step.cycleLength;
    if (data.isOverDistance()) {
        const float speed = unscaled(velocity, readOnly.globalScale).length();
        const size_t count = takeWholeParticles(emissionState, rateAt(data, step.to / length) * step.dt * speed);
        return {count, count};
    }

    // A step from -0.2 to 0.3 emits for 0.3 seconds only.
    const float from = atLeast(step.from, 0);
    const float to = atLeast(step.to, 0);
    const float rate = rateAt(data, to / length);
    const bool wrapped = to < from;
    // With a cycle of 5, a step from 4.9 to 0.1 has 0.1 seconds at the new cycle's rate and 0.1 at
    // the rate of the curve's end.
    const size_t continuous =
        takeWholeParticles(emissionState, wrapped ? to * rate + (length - from) * rateAt(data, 1) : (to - from) * rate);
    // The slack lets a burst at the cycle's end fire despite rounding.
    const size_t bursts = wrapped ? burstsBetween(data, 0, to) + burstsBetween(data, from, length + kSlack)
                                  : burstsBetween(data, from, to);
    return {continuous + bursts, continuous};
}

void EmissionModule::CheckConsistency() {
    data.rate.limitScalar(0, kInfinity);
    for (float& time : std::span(data.burstTimes).first(data.burstCount))
        time = atLeast(time, 0);
}

} // namespace KKP
