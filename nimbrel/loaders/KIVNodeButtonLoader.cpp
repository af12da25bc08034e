/*
 * Creates KIVNodeButton nodes and sets their touch behaviour and the audio events for touch down
 * and touch up inside, leaving the remaining properties to ControlLoader.
 */
#include "nimbrel/loaders/KIVNodeButtonLoader.h"

#include "nimbrel/nodes/KIVNodeButton.h"

using namespace engine;

namespace nimbrel {

Node* KIVNodeButtonLoader::createNode(Node*, KIVReader&) {
    return KIVNodeButton::create();
}

// One setter takes both the cancel switch and its distance, so the button's current distance is
// passed along. Without that, reading the switch would overwrite a distance that came earlier in
// the file.
void KIVNodeButtonLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    auto& button = property.nodeAs<KIVNodeButton>();
    if (property.name == "touchMoveCancel")
        button.setTouchMovedCanceled(value, button.getTouchMoveCancelDistance());
    else if (property.name == "swallowTouches")
        button.setSwallowsTouches(value);
    else
        ControlLoader::onHandlePropTypeCheck(property, value);
}

// Counterpart of the check handler: the switch is handed back in its current state while the
// distance changes.
void KIVNodeButtonLoader::onHandlePropTypeFloat(const Property& property, float value) {
    auto& button = property.nodeAs<KIVNodeButton>();
    if (property.name == "touchMoveCancelDistance")
        button.setTouchMovedCanceled(button.isTouchMoveCancel(), value);
    else
        ControlLoader::onHandlePropTypeFloat(property, value);
}

void KIVNodeButtonLoader::onHandlePropTypeWise(const Property& property, const WiseEventData& event) {
    if (property.name == "wiseOnTouchDown")
        property.nodeAs<KIVNodeButton>().setTouchDownAudioData(event);
    else if (property.name == "wiseOnTouchUpInside")
        property.nodeAs<KIVNodeButton>().setTouchUpInsideAudioData(event);
    else
        ControlLoader::onHandlePropTypeWise(property, event);
}

} // namespace nimbrel
