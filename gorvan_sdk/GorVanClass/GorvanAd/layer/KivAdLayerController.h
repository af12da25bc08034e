#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAd.h"

namespace ad {
class AdAdapterGorvan;
}

enum class GorvanAdType { Interstitial = 0, MapIcon = 1, GameOverTable = 2 };

/// Opens every full-screen house ad, holds its files in the engine's caches meanwhile, and passes its show, click and
/// close on: to the placement, and to the unit that asked for it or else to the game.
class KivAdLayerController : public gorvan::Singleton<KivAdLayerController> {
public:
    // The roads to an ad. A unit always hears the end: of the close, or that nothing could be shown.
    void openInterstitialAdLayer(GorvanAdType kind, GorvanAd* placement, int adIndex, ad::AdAdapterGorvan* unit);
    void openCallbackAdLayer(const std::string& position);
    void openIconAdLayer();
    void openTableViewAdLayer(int cellIndex);
    /// Another ad of the same placement. Like all of the above, it appears a tenth of a second later.
    void changeInterstitialAdIndexLayer(int adIndex);

    // From the layer.
    void showInterstitial();
    void clickInterstitial();
    void closeInterstitial();

    // Of the ad that was opened last.
    GorvanAd* getGorvanAd() const { return _placement; }
    int getCurAdIndex() const { return _adIndex; }
    GorvanAdType getAdType() const { return _kind; }
    const std::string& getPosition() const { return _position; }

    void setIsKivInterstitialAdLayerWaitShow(bool waiting) { _interstitialWaiting = waiting; }
    bool isKivInterstitialAdLayerWaitShow() const { return _interstitialWaiting; }

private:
    void open();
    /// Ends an opening that cannot go on, so that nobody waits for it.
    void abandon();
    /// Gives the unit that is still to be told.
    ad::AdAdapterGorvan* endOpening();
    void cacheAdRes();
    void removeAdRes();

    HouseAdResourceData _resources;
    std::string _position;
    GorvanAdType _kind = GorvanAdType::Interstitial;
    GorvanAd* _placement = nullptr;
    ad::AdAdapterGorvan* _unit = nullptr;
    int _adIndex = 0;
    /// A show has been reported, and its close has not.
    bool _isShown = false;
    bool _interstitialWaiting = false;
};
