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

private:
    void announce() override;
    GorvanInterstitialAd* placement() const;

    bool _isReady = false;
};

} // namespace ad
