#pragma once

#include "Classes/Game/PromptBox/NativeAd/NativeAdBox.h"

/// The native ad over a finished level.
class FbNativeAds : public NativeAdBox {
public:
    static FbNativeAds* Layer(const std::string& file, const std::string& placement);
    void playCloseAnim() override;
    /// Pops the close button in.
    void playCloseBtnAnim();
};

using FbNativeAdsLoader = LoaderOf<FbNativeAds>;
