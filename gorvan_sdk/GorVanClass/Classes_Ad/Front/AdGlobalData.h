#pragma once

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// When a full-screen ad was last on screen in this run, in milliseconds since 1970; 0 before the first.
class AdGlobalData : public gorvan::Singleton<AdGlobalData> {
public:
    std::int64_t getLastInterstitialShowTimeMs() const { return _lastInterstitialShowTimeMs; }
    std::int64_t getLastVideoShowTimeMs() const { return _lastVideoShowTimeMs; }
    std::int64_t getLastAnyAdShowTimeMs() const { return _lastAnyAdShowTimeMs; }

    void updateLastInstersitialAdShowTime() {
        _lastAnyAdShowTimeMs = _lastInterstitialShowTimeMs = engine::Clock::wallMilliseconds();
    }
    void updateLastVideoAdShowTime() {
        _lastAnyAdShowTimeMs = _lastVideoShowTimeMs = engine::Clock::wallMilliseconds();
    }

private:
    std::int64_t _lastInterstitialShowTimeMs = 0;
    std::int64_t _lastVideoShowTimeMs = 0;
    std::int64_t _lastAnyAdShowTimeMs = 0;
};

} // namespace ad
