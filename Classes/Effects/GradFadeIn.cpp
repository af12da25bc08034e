/*
 * Interpolates the start opacity of a gradient: at t = 0.25 it is 75.
 */
#include "Classes/Effects/GradFadeIn.h"

#include "engine/draw/LayerGradient.h"

using namespace engine;

void GradFadeIn::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    // Set after the base call, so that 100 stands whatever the base has put there.
    _fromOpacity = 100;
}

void GradFadeIn::update(float t) {
    if (auto* gradient = dynamic_cast<LayerGradient*>(_target))
        gradient->setStartOpacity(toByte(std::trunc(std::lerp(float(_fromOpacity), float(_toOpacity), t))));
}
