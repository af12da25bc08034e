#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Counts the seconds of play that the ad rules ask for. Switched off.
class AdTimeCountUtils : public gorvan::Singleton<AdTimeCountUtils> {
public:
    void onAppPause() {}
    void onAppResume() {}
};

} // namespace ad
