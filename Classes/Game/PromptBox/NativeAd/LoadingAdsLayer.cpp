/*
 * Shows the native ad of the "GameBackground" placement; when its closing timeline is over, it
 * empties the controller's slot and resumes the music.
 */
#include "Classes/Game/PromptBox/NativeAd/LoadingAdsLayer.h"

#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Tool/Sound.h"

LoadingAdsLayer* LoadingAdsLayer::Layer() {
    auto* box = read<LoadingAdsLayer>("BackGameAd_0", "GameBackground");
    if (box)
        box->showAd();
    return box;
}

void LoadingAdsLayer::playCloseAnim() {
    closeWith("out", [] {
        PromptBoxController::getController()->closeLoadingAdsLayerFinish();
        Sound::Shared()->resumeBackgroundMusic();
    });
}
