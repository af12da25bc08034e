#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad::event {

/// Sends the ad-worth events that are due. Switched off: none ever is.
class AdWorthEventUtils : public gorvan::Singleton<AdWorthEventUtils> {
public:
    void sendTotalWorthForEventByGame() {}
};

} // namespace ad::event
