/*
 * Turns a click on a button read from a scene file into the closing of the home settings.
 * onNodeLoaded hangs up the click handler, and onButtonClick takes it down before it calls
 * MSettingController.
 */
#include "Classes/Game/Setting/EvaluateButton.h"

#include "Classes/Game/Setting/MSettingController.h"

using namespace engine;

namespace {

constexpr float kPressedScale = 0.9f;

} // namespace

EvaluateButton* EvaluateButton::LoadFromSBXI() {
    return SceneFile("EvaluateButton").read<EvaluateButton>();
}

bool EvaluateButton::onAssignKIVMemberVariable(Ref* target, const std::string& name, Node* node) {
    if (target == this && name == "controlNode")
        return SceneFileNode::onAssignKIVMemberVariable(target, name, node);
    MSettingController::getController()->closeViewByEvaluate();
    return false;
}

void EvaluateButton::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    removeHandler(_clickHandler);
    _clickHandler = addTarget(this, [this](Ref*, ControlEvent) { onButtonClick(); });
    setScaleRatio(kPressedScale);
}

void EvaluateButton::onButtonClick() {
    // Gone first, so a second click during the closing timeline does not start it again.
    removeHandler(_clickHandler);
    MSettingController::getController()->closeViewByEvaluate();
}
