#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanInterstitialAd.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <string>

/// The interstitial house-ad placements. Switched off: it keeps the device id and asks for no ads.
class GorvanAdController : public gorvan::Singleton<GorvanAdController> {
public:
    void firstRequestAdMap(const std::string& deviceId) {
        if (!deviceId.empty())
            GorvanFile::getInstance()->setDeviceId(deviceId);
    }
    void addAdInit(const std::string& /*position*/, const std::string& /*placementId*/) {}
    /// Null where there is neither one of that position nor the default one.
    GorvanInterstitialAd* getGorvanInterstitialAd(const std::string& /*position*/) const { return nullptr; }
    /// Callable from any thread.
    bool isHasAd(const std::string& /*position*/) const { return false; }
};
