#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdCommonUtils.h"

namespace ad {

/// When a full-screen ad was last on screen in this run, in milliseconds since 1970; 0 before the first.
class AdGlobalData : public gorvan::Singleton<AdGlobalData> {
public:
    std::int64_t getLastInterstitialShowTimeMs() const { return _lastInterstitialShowTimeMs; }
    std::int64_t getLastVideoShowTimeMs() const { return _lastVideoShowTimeMs; }
    std::int64_t getLastAnyAdShowTimeMs() const { return _lastAnyAdShowTimeMs; }

    void updateLastInstersitialAdShowTime() {
        _lastAnyAdShowTimeMs = _lastInterstitialShowTimeMs = AdCommonUtils::millisecondNow();
    }
    void updateLastVideoAdShowTime() { _lastAnyAdShowTimeMs = _lastVideoShowTimeMs = AdCommonUtils::millisecondNow(); }

private:
    std::int64_t _lastInterstitialShowTimeMs = 0;
    std::int64_t _lastVideoShowTimeMs = 0;
    std::int64_t _lastAnyAdShowTimeMs = 0;
};

} // namespace ad
