#pragma once

#include "Classes/Game/RollRing/RollRingMapData.h"

#include <map>

/// The levels of the ring mode, which are built into the program.
class RollRingConfig {
public:
    static RollRingConfig* getInstance();

    /// Levels count from 0; null for one that the table lacks.
    const RollRingMapData* getData(int level) const;

private:
    RollRingConfig();

    std::map<int, RollRingMapData> _levels;
};
