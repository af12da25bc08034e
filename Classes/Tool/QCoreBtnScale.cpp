/*
 * Makes a control button with its own scene file deliver one click per opening. Loading the file
 * connects the click handler and the pressed scale, and leaving the stage disconnects the handler
 * again.
 */
#include "Classes/Tool/QCoreBtnScale.h"

using namespace engine;

namespace {

constexpr float kPressedScale = 0.9f;

} // namespace

QCoreBtnScale* QCoreBtnScale::Layer(const std::string& name) {
    return SceneFile(name).read<QCoreBtnScale>();
}

void QCoreBtnScale::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    _clickHandler = addTarget(this, std::bind_front(&QCoreBtnScale::onButtonClick, this));
    setScaleRatio(kPressedScale);
}

void QCoreBtnScale::onExit() {
    SceneFileNode::onExit();
    removeHandler(_clickHandler);
}

void QCoreBtnScale::onButtonClick(Ref* sender, ControlEvent event) {
    if (!_clickable)
        return;
    _clickable = false;
    // The copy stays valid if the callback installs another one while it runs.
    if (const auto callback = _buttonCallback)
        callback(sender, event);
}
