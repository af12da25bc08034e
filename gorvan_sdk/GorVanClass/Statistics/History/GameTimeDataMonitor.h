#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

/// The history of play time and sessions. Switched off: it keeps none.
class GameTimeDataMonitor : public gorvan::Singleton<GameTimeDataMonitor> {
public:
    void onApplicationPause() {}
    void onApplicationResume() {}
    void onLeverStartOrEnd() {}
};
