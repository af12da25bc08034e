/*
 * Takes the player's choice and hands it to EvaluateController. Both answers close the dialog,
 * open the rating flow and store that the player has answered. The close button stores nothing, so
 * the map may ask again later.
 */
#include "Classes/Game/PromptBox/EvaluateLayer.h"

#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Tool/NativeUtils.h"

EvaluateLayer::EvaluateLayer() {
    bindText("lbDescribe", "1094");
    bindText("lbLike", "1104");
    // Both captions exist twice in the scene, under a plain and a "_down" name, and the two must
    // carry the same text.
    bindText("lbLike_down", "1104");
    bindText("lbUnLike", "1105");
    bindText("lbUnLike_down", "1105");
    bindWrapper("m_pLyWrapper");
    bindControl("onCloseClick", &EvaluateLayer::onCloseClick);
    bindControl("onLikeClick", [this] { answer("EvaluateLike"); });
    bindControl("onUnlikeClick", [this] { answer("EvaluateUnLike"); });
}

EvaluateLayer* EvaluateLayer::Layer(bool outsideMap) {
    auto* dialog = SceneFile("EvaluateLayer").read<EvaluateLayer>();
    if (dialog)
        dialog->_outsideMap = outsideMap;
    return dialog;
}

void EvaluateLayer::onEnter() {
    Dialog::onEnter();
    SetBannerOffsetForPosition("105");
}

void EvaluateLayer::playCloseAnim() {
    closeWith("close", [] { EvaluateController::getInstance()->closeEvaluateFinish(); });
}

void EvaluateLayer::onCloseClick() {
    playCloseAnim();
    umEvent(_outsideMap ? "EvaluateClose_Nomap" : "EvaluateClose_map");
}

void EvaluateLayer::answer(const std::string& event) {
    playCloseAnim();
    EvaluateController::getInstance()->showEvaluateGame();
    EvaluateController::getInstance()->setAnswered();
    // "EvaluateLike" is sent as "EvaluateLike_Nomap" or, on the map, as "EvaluateLike_Map". The
    // close button's event ends in a small "_map", so the two spellings are separate names in the
    // statistics.
    umEvent(event + (_outsideMap ? "_Nomap" : "_Map"));
}
