#pragma once

#include "Classes/Game/PromptBox/NativeAd/NativeAdBox.h"

/// A native ad with the question whether to leave the game.
class GameExitAdsLayer : public NativeAdBox {
public:
    GameExitAdsLayer();

    static GameExitAdsLayer* Layer();
    void playCloseAnim() override;
};

using GameExitAdsLayerLoader = LoaderOf<GameExitAdsLayer>;
