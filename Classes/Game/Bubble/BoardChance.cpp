/*
 * Draws from the board's random stream, with every helper going through `below`.
 */
#include "Classes/Game/Bubble/BoardChance.h"

#include "engine/base/Random.h"

#include <numeric>

namespace chance {

int below(int count) {
    return engine::Random::board().below(count);
}

bool coinFlip() {
    return below(2) == 0;
}

int weightedIndex(std::span<const int> weights) {
    const int total = std::accumulate(weights.begin(), weights.end(), 0);
    if (total <= 0)
        return -1;
    // With weights 1, 0, 3, a draw of 0 gives index 0 and draws 1 to 3 give index 2; a zero weight
    // is never picked.
    int index = 0;
    for (int rest = below(total); rest >= weights[index]; ++index)
        rest -= weights[index];
    return index;
}

} // namespace chance
