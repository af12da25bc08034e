#pragma once

#include "Classes/Game/PromptBox/NativeAd/NativeAdBox.h"

/// The native ad on return from the background. The music goes on when it closes.
class LoadingAdsLayer : public NativeAdBox {
public:
    LoadingAdsLayer() { bindText("lbLoad", "1110"); }

    static LoadingAdsLayer* Layer();
    void playCloseAnim() override;
};

using LoadingAdsLayerLoader = LoaderOf<LoadingAdsLayer>;
