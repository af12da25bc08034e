#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

/// Opens the house-ad layers. Switched off: no position has an ad to open.
class KivAdLayerController : public gorvan::Singleton<KivAdLayerController> {
public:
    void openCallbackAdLayer(const std::string& /*position*/) {}
    void setIsKivInterstitialAdLayerWaitShow(bool waiting) { _interstitialWaiting = waiting; }
    bool isKivInterstitialAdLayerWaitShow() const { return _interstitialWaiting; }

private:
    bool _interstitialWaiting = false;
};
