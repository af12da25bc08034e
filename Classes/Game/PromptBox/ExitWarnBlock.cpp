/*
 * Either ends the game through the Director or plays "out" and lets PromptBoxController take the
 * dialog away. The keyboard stays on as Dialog sets it, so a key means staying in the game.
 * Layer() does not add the character; a caller that wants it calls addRole() on the finished
 * dialog.
 */
#include "Classes/Game/PromptBox/ExitWarnBlock.h"

#include "Classes/Game/GameUI/Shooter/CosPlayRole.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/scene/Director.h"

using namespace engine;

ExitWarnBlock::ExitWarnBlock() {
    bindText("lbStr", "1100");
    bindOptionalMember("roleNode", _roleHolder);
    bindWrapper("m_pLyWrapper");
    bindControl("onOkClick", &ExitWarnBlock::onOkClick);
    bindControl("onCloseClick", &ExitWarnBlock::onCloseClick);
}

ExitWarnBlock* ExitWarnBlock::Layer() {
    return SceneFile("ExitWarnBlock").read<ExitWarnBlock>();
}

void ExitWarnBlock::onOkClick(Ref* button) {
    screen::setEnabled(button, false);
    Director::getInstance()->end();
    umEvent("OnMainLayerExitCLickOK");
}

void ExitWarnBlock::onCloseClick(Ref* button) {
    screen::setEnabled(button, false);
    playCloseAnim();
}

void ExitWarnBlock::playCloseAnim() {
    closeWith("out", [] { PromptBoxController::getController()->closeExitWarnBlockFinish(); });
}

void ExitWarnBlock::addRole() {
    // The holder is optional in the scene file, so the character is loaded only when there is a
    // place for it, and a failed load adds nothing.
    if (Node* role = _roleHolder ? CosPlayRole::LoadFromSBXI(1, CosPlayRole::kGameOver) : nullptr)
        _roleHolder->addChild(role);
}
