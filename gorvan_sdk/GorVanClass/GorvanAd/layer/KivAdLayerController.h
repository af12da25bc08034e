#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

class GorvanInterstitialAd;
namespace ad {
class AdAdapter;
}

/// Opens the house-ad layers. Switched off: no position has an ad to open.
class KivAdLayerController : public gorvan::Singleton<KivAdLayerController> {
public:
    void openCallbackAdLayer(const std::string& /*position*/) {}
    void openInterstitialAdLayer(int /*kind*/, GorvanInterstitialAd*, int /*adIndex*/, ad::AdAdapter* /*unit*/) {}
    void setIsKivInterstitialAdLayerWaitShow(bool waiting) { _interstitialWaiting = waiting; }
    bool isKivInterstitialAdLayerWaitShow() const { return _interstitialWaiting; }

private:
    bool _interstitialWaiting = false;
};
