#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"

namespace ad {

/// The unit of a banner. It may load its next ad while it is on screen, so its state does not say whether it has one.
class AdAdapterBanner : public AdAdapter {
public:
    bool isReady() override;
    bool isExpired() override;
    void releaseRes() override;
    using AdAdapter::preload;
    /// With no listener and no time-out.
    void preload() override;

    void showBanner(AdBannerShowListener* listener) override;
    void visibleShow() override;
    void visibleHide() override;
    void pauseBanner() override;
    void resumeBanner() override;

    void sdkCallbackOnAdLoaded() override;
    void sdkCallbackOnAdLoadError(bool flag, const std::string& message) override;
    void sdkCallbackChangeLoadedState2Failed() override;
    void sdkCallbackOnAdShow() override;

private:
    engine::WeakPtr<AdBannerShowListener> _bannerListener;
    bool _isLoaded = false;
};

} // namespace ad
