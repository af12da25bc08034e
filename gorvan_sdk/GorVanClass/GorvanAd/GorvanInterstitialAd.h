#pragma once

#include "engine/base/Json.h"

/// One placement of the house interstitials. Switched off: it has no ad.
class GorvanInterstitialAd {
public:
    /// Of the next ad that can be shown; null without one.
    engine::Json getValidAdResData() const { return {}; }
    int getCurShowAdIndex() const { return 0; }
};
