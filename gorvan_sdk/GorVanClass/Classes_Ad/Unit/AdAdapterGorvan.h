#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"

class GorvanInterstitialAd;

namespace ad {

/// The unit of a house ad. The Java side has no part in it: a load is answered before `preload` returns, and the house
/// ads' layer reports the show.
class AdAdapterGorvan : public AdAdapter {
public:
    bool isHasAd() const;
    bool isReady() override { return _isReady; }
    using AdAdapter::preload;
    void preload(AdPreloadListener* listener) override;
    void show(AdIntersitialShowListener* listener) override;
    /// Once more for each ad that the player moves on to. The layer never repeats itself, as networks do.
    void sdkCallbackOnAdShow() override;

private:
    void announce() override;
    GorvanInterstitialAd* placement() const;

    bool _isReady = false;
};

} // namespace ad
