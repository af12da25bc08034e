/*
 * Provides three separate random streams, seeded from the machine on first use or all from one
 * number by `fixSeed`. Once that has set its flag, `seedShared` does nothing and `freshSeed` draws
 * from the shared stream.
 */
#include "engine/base/Random.h"

#include <random>

namespace engine {
namespace {

// Initialised before any code runs, so a seed fixed during static construction is not overwritten.
constinit std::atomic<bool> seedIsFixed = false;

uint64_t machineSeed() {
    std::random_device device;
    return uint64_t{device()} << 32 | device();
}

} // namespace

Random& Random::shared() {
    static Random stream(machineSeed());
    return stream;
}

Random& Random::board() {
    static Random stream(machineSeed());
    return stream;
}

Random& Random::effects() {
    static Random stream(machineSeed());
    return stream;
}

void Random::seedShared(uint64_t seed) {
    if (!seedIsFixed)
        shared().seed(seed);
}

void Random::fixSeed(uint64_t seed) {
    seedIsFixed = true;
    Random seeds(seed);
    // The order is part of a repeatable run: changing it gives the streams other seeds.
    for (Random* stream : {&shared(), &board(), &effects()})
        stream->seed(seeds.nextUnsigned());
}

uint64_t Random::freshSeed() {
    return seedIsFixed ? shared().nextUnsigned() : machineSeed();
}

uint32_t Random::nextUnsigned() {
    // SplitMix64: its state is a counter, so threads can share a stream without a lock.
    constexpr uint64_t kStep = 0x9e3779b97f4a7c15;
    // `fetch_add` returns the old state, so the step is added again to get the value this call
    // alone has claimed.
    uint64_t bits = _state.fetch_add(kStep, std::memory_order_relaxed) + kStep;
    bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ (bits >> 27)) * 0x94d049bb133111eb;
    return static_cast<uint32_t>((bits ^ (bits >> 31)) >> 32);
}

} // namespace engine
