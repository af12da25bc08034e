#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

/// The history of played levels. Switched off: it keeps none.
class LevelActionStatistics : public gorvan::Singleton<LevelActionStatistics> {
public:
    void onPause() {}
};
