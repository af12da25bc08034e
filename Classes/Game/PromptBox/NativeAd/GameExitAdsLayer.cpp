/*
 * Leaves the game after "save", or stays after "exit", when the box is taken away, the music
 * resumes and a new ad is requested. Both ways go through closeWith(), so the first choice shuts
 * out the other.
 */
#include "Classes/Game/PromptBox/NativeAd/GameExitAdsLayer.h"

#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Tool/Sound.h"
#include "engine/scene/Director.h"

GameExitAdsLayer::GameExitAdsLayer() {
    bindText("lbLoad", "1110");
    bindControl("onOkClick", [this] { closeWith("save", [] { engine::Director::getInstance()->end(); }); });
}

GameExitAdsLayer* GameExitAdsLayer::Layer() {
    auto* box = read<GameExitAdsLayer>("OutGameAd_0", "GameExit");
    if (box)
        box->showAd();
    return box;
}

void GameExitAdsLayer::playCloseAnim() {
    closeWith("exit", [] {
        PromptBoxController::getController()->closeGameExitAdsLayerFinish();
        Sound::Shared()->resumeBackgroundMusic();
        // The next ad is asked for once this one has reported its end.
        engine::postToMainThread([] { reportNativeAd(NativeAdEvent::Reload, "GameExit"); });
    });
}
