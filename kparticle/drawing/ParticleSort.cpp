/*
 * Reorders particles by an integer key for depth or age: it sorts small index entries first, then
 * swaps the particles into place.
 */
#include "kparticle/drawing/ParticleSort.h"

#include <utility>

namespace KKP {
namespace {

// Differences below 0.000025 can share a key, and an int32_t reaches about 53687 units either way.
constexpr float kKeysAUnit = 40000;

struct ParticleSort {
    uint32_t index;
    int32_t key;
};

void GenerateSortIndices(std::vector<ParticleSort>& entries, Vec3 depthAxis, const ParticleSystemParticles& set,
                         ParticleSystemSortMode mode) {
    const auto measureOf = [&](size_t i) {
        if (mode == ParticleSystemSortMode::ByDepth)
            return dot(depthAxis, set.position[i]);
        const float age = set.startLifetime[i] - set.remainingLifetime[i];
        // Keys sort upwards, so ages 2 and 5 put 2 first; negated, -5 comes before -2.
        return mode == ParticleSystemSortMode::YoungestFirst ? age : -age;
    };
    entries.resize(set.array_size());
    for (uint32_t i = 0; i < entries.size(); ++i)
        entries[i] = {i, truncated(measureOf(i) * kKeysAUnit)};
}

} // namespace

void Sort(const Mat4& view, ParticleSystemParticles& set, ParticleSystemSortMode mode,
          ParticleSystemParticlesTempData* temp) {
    if (mode < ParticleSystemSortMode::ByDepth || mode > ParticleSystemSortMode::OldestFirst)
        return;
    static auto& entries = *new std::vector<ParticleSort>;
    // The z row of the matrix. Its translation is left out, as it shifts all depths alike.
    GenerateSortIndices(entries, {view.m[2], view.m[6], view.m[10]}, set, mode);
    std::ranges::sort(entries, {}, &ParticleSort::key);

    // Round each cycle of the permutation; an entry that names its own place is done.
    for (uint32_t start = 0; start < entries.size(); ++start) {
        for (uint32_t place = start;;) {
            // Indices 2, 0, 1 turn A B C into C A B with two swaps, 0 with 2 and 2 with 1.
            const uint32_t source = std::exchange(entries[place].index, place);
            if (source == start)
                break;
            set.element_swap(place, source);
            if (temp)
                temp->element_swap(place, source);
            place = source;
        }
    }
}

} // namespace KKP
