#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <string>

/// The interstitial house-ad placements. Switched off: it keeps the device id and asks for no ads.
class GorvanAdController : public gorvan::Singleton<GorvanAdController> {
public:
    void firstRequestAdMap(const std::string& deviceId) {
        if (!deviceId.empty())
            GorvanFile::getInstance()->setDeviceId(deviceId);
    }
    /// Callable from any thread.
    bool isHasAd(const std::string& /*position*/) const { return false; }
};
