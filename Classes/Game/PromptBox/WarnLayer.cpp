/*
 * Builds a warning box from a given scene file; its close button plays the closing timeline, after
 * which the controller empties its slot.
 */
#include "Classes/Game/PromptBox/WarnLayer.h"

#include "Classes/Game/PromptBox/PromptBoxController.h"

WarnLayer::WarnLayer() {
    bindWrapper("m_pLyWrapper");
    bindControl("onCloseClick", &WarnLayer::playCloseAnim);
}

WarnLayer* WarnLayer::Layer(const std::string& file) {
    return SceneFile(file).read<WarnLayer>();
}

void WarnLayer::playCloseAnim() {
    closeWith("out", [] { PromptBoxController::getController()->closeWarnLayerFinish(); });
}
