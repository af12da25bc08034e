#pragma once

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdCommonUtils.h"

#include <cstdint>
#include <optional>

namespace ad {

/// When an ad was last on screen in this run.
class ShowTime {
public:
    void setNow() {
        _wallMs = AdCommonUtils::millisecondNow();
        _at = engine::Clock::monotonicSeconds();
    }
    /// Since 1970; 0 before the first.
    std::int64_t wallMs() const { return _wallMs; }
    /// Whatever the player does to the device's clock; nothing before the first.
    std::optional<std::int64_t> millisecondsAgo() const {
        if (!_at)
            return std::nullopt;
        return std::llround((engine::Clock::monotonicSeconds() - *_at) * 1000);
    }

private:
    std::int64_t _wallMs = 0;
    std::optional<double> _at;
};

/// The last shows of full-screen ads.
class AdGlobalData : public gorvan::Singleton<AdGlobalData> {
public:
    const ShowTime& lastInterstitial() const { return _lastInterstitial; }
    const ShowTime& lastVideo() const { return _lastVideo; }
    const ShowTime& lastAnyAd() const { return _lastAnyAd; }

    std::int64_t getLastInterstitialShowTimeMs() const { return _lastInterstitial.wallMs(); }
    std::int64_t getLastVideoShowTimeMs() const { return _lastVideo.wallMs(); }
    std::int64_t getLastAnyAdShowTimeMs() const { return _lastAnyAd.wallMs(); }

    void updateLastInstersitialAdShowTime() {
        _lastInterstitial.setNow();
        _lastAnyAd = _lastInterstitial;
    }
    void updateLastVideoAdShowTime() {
        _lastVideo.setNow();
        _lastAnyAd = _lastVideo;
    }

private:
    ShowTime _lastInterstitial;
    ShowTime _lastVideo;
    ShowTime _lastAnyAd;
};

} // namespace ad
