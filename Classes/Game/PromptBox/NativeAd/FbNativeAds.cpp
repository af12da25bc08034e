/*
 * Reads the box from a given file, starts its ad only if the read worked, and leaves its removal
 * to PromptBoxController once "out" has played.
 */
#include "Classes/Game/PromptBox/NativeAd/FbNativeAds.h"

#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/action/Actions.h"

using namespace engine;

FbNativeAds* FbNativeAds::Layer(const std::string& file, const std::string& placement) {
    auto* box = read<FbNativeAds>(file, placement);
    if (box)
        box->showAd();
    return box;
}

void FbNativeAds::playCloseAnim() {
    screen::setEnabled(closeButton(), false);
    closeWith("out", [] { PromptBoxController::getController()->closeFbGameOverAdsFinish(); });
}

void FbNativeAds::playCloseBtnAnim() {
    // The easing overshoots full size before it settles there.
    if (Node* group = getSbxVarByName("closeBtnNode"))
        group->runAction(act::easeBackOut(act::scaleTo(0.5f, 1)));
}
