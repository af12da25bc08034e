#pragma once

#include "Classes/Game/PromptBox/NativeAd/NativeAdBox.h"

/// The native ad at launch, whose content the Java side hands over.
class MAdsLayer : public NativeAdBox {
public:
    MAdsLayer() { bindWrapper("m_pLyWrapper"); }

    static MAdsLayer* Layer(const std::string& placement, const std::string& content);
    void playCloseAnim() override;

private:
    void onAdClicked() override;
};

using MAdsLayerLoader = LoaderOf<MAdsLayer>;
