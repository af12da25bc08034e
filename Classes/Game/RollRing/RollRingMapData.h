#pragma once

#include "Classes/Game/RollRing/RollRingData.h"

/// One level of the ring mode.
struct RollRingMapData {
    /// From the centre outward.
    std::vector<RollRingData> rings;
    /// What the launcher is loaded with before chance takes over.
    std::vector<int> shooterQueue;

    // For callers outside this repository.
    /// Null when there is no such ring.
    const RollRingData* getRing(int index) const {
        return index >= 0 && index < std::ssize(rings) ? &rings[index] : nullptr;
    }
};
