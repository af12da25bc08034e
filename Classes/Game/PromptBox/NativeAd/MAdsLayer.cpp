/*
 * Shows a native ad from content passed to Layer(), which reports Built itself because
 * showContent() does not.
 */
#include "Classes/Game/PromptBox/NativeAd/MAdsLayer.h"

#include "Classes/Game/PromptBox/PromptBoxController.h"

MAdsLayer* MAdsLayer::Layer(const std::string& placement, const std::string& content) {
    auto* box = read<MAdsLayer>("MAdsLayer", placement);
    if (box) {
        box->report(NativeAdEvent::Built);
        box->showContent(content);
    }
    return box;
}

void MAdsLayer::onAdClicked() {
    NativeAdBox::onAdClicked();
    // Keeps the flag set that isAdsLayerShow() asks for once the first launch ad has been shown.
    PromptBoxController::getController()->setIsIsAdsLayerShow(true);
}

void MAdsLayer::playCloseAnim() {
    closeWith("out", [] { PromptBoxController::getController()->closeAdsLayerFinish(); });
}
