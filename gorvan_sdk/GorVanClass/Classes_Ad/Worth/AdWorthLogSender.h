#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Builds the lifecycle records of the ad log. Switched off.
class AdWorthLogSender : public gorvan::Singleton<AdWorthLogSender> {
public:
    void onAppPause() {}
    void onAppResume() {}
};

} // namespace ad
