#pragma once

#include <atomic>
#include <cstdint>

namespace engine {

/// A stream of chance. All of the program's chance comes from the named streams, so one seed repeats a whole run.
class Random {
public:
    static constexpr int kMax = 0x7fffffff;

    explicit Random(uint64_t seed) : _state(seed) {}

    /// For everything without a stream of its own; any thread.
    static Random& shared();
    /// What decides a level: nothing else draws from it or reseeds it.
    static Random& board();
    /// Particles and other decoration, whose draws depend on what is on screen.
    static Random& effects();

    /// The application's seeding of the shared stream; it gives way to `fixSeed`.
    static void seedShared(uint64_t seed);
    /// Seeds all three streams for a repeatable run.
    static void fixSeed(uint64_t seed);
    /// A seed for a generator of the caller's: from the machine, or from the shared stream in a repeatable run.
    static uint64_t freshSeed();

    void seed(uint64_t seed) { _state = seed; }

    uint32_t nextUnsigned();
    /// From 0 to `max`, as `rand()`.
    int next() { return static_cast<int>(nextUnsigned() >> 1); }
    /// From 0 to `count` - 1; 0 when there is nothing to choose from.
    int below(int count) { return count > 0 ? next() % count : 0; }
    /// Both ends included.
    int between(int low, int high) { return low + below(high - low + 1); }
    /// From 0 up to, but not including, 1.
    float unit() { return static_cast<float>(nextUnsigned() >> 8) / (1 << 24); }
    float range(float low, float high) { return low + (high - low) * unit(); }

private:
    std::atomic<uint64_t> _state;
};

} // namespace engine
