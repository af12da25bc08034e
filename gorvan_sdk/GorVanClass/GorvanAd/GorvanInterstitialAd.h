#pragma once

#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAd.h"

/// A placement of full-screen house ads, which take turns.
class GorvanInterstitialAd : public GorvanAd {
public:
    using GorvanAd::GorvanAd;

    /// Moves on to the next ad that can be shown, unless it stands on one; null when there is none.
    HouseAdResourceData getValidAdResData();
    int getCurShowAdIndex() const { return _showIndex; }

    void showAd() const { GorvanAd::showAd(_showIndex); }
    void clickAd() const { GorvanAd::clickAd(_showIndex); }
    void closeAd() override { _showIndex = indexAfter(_showIndex); }

private:
    int _showIndex = 0;
};
