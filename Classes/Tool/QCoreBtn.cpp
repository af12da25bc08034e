/*
 * Turns a whole scene-file layer into a button that passes on one click, at once or after a delay.
 * An accepted click closes the button, stores its sender and event, and goes through
 * `deliverClick` to the callback. Loading the file opens the button for the first time.
 */
#include "Classes/Tool/QCoreBtn.h"

#include "engine/draw/ParticleSystem.h"

using namespace engine;

QCoreBtn* QCoreBtn::Layer(const std::string& name) {
    return SceneFile(name).read<QCoreBtn>();
}

QCoreBtn::QCoreBtn() {
    // The base constructor has already bound this name; removing it keeps the file's
    // "onButtonClick" from reaching the base's click callback.
    unbindControl("onButtonClick");
    bindControl("OnClickSBXButton", &QCoreBtn::OnClickSBXButton);
}

void QCoreBtn::resetParticle(const std::string& name) {
    if (auto* particles = dynamic_cast<ParticleSystem*>(namedNode(name)))
        particles->resetSystem();
}

void QCoreBtn::OnClickSBXButton(Ref* sender, ControlEvent event) {
    if (!_clickable)
        return;
    // Closed before delivery, so that a callback may call `ResetButton` and have it last.
    _clickable = false;
    _sender = sender;
    _event = event;
    if (_clickDelay > 0)
        clScheduOnce(_clickDelay);
    else
        deliverClick();
}

void QCoreBtn::clScheduOnce(float delay) {
    scheduleOnce([this](float) { deliverClick(); }, delay, "scheduOnce");
}

void QCoreBtn::deliverClick() {
    if (const auto callback = _buttonCallback)
        callback(_sender, _event);
}
