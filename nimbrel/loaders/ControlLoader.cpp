/*
 * Applies the properties that buttons share and passes the rest to NodeLoader. The switches
 * "enabled" and "selected" and the handlers need only a Control, while zoom, scale ratio and size
 * are set on a PressControl, so a loader derived from this one must create a node that fits the
 * properties it gets.
 */
#include "nimbrel/loaders/ControlLoader.h"

#include "engine/ui/PressControl.h"

using namespace engine;

namespace nimbrel {

void ControlLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "enabled")
        property.nodeAs<Control>().setEnabled(value);
    else if (property.name == "selected")
        property.nodeAs<Control>().setSelected(value);
    else if (property.name == "zoomOnTouchDown")
        property.nodeAs<PressControl>().setZoomOnTouchDown(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void ControlLoader::onHandlePropTypeSize(const Property& property, Size value) {
    // The name is compared exactly as spelled here; a property spelled otherwise goes to
    // NodeLoader.
    if (property.name == "preferedSize")
        property.nodeAs<PressControl>().setPreferredSize(value);
    else
        NodeLoader::onHandlePropTypeSize(property, value);
}

void ControlLoader::onHandlePropTypeFloat(const Property& property, float value) {
    if (property.name == "scaleRatio")
        property.nodeAs<PressControl>().setScaleRatio(value);
    else
        NodeLoader::onHandlePropTypeFloat(property, value);
}

void ControlLoader::onHandlePropTypeBlockControl(const Property& property, const BlockControlData& block) {
    // The events arrive as a plain number and are cast without a check of its value.
    if (property.name == "kivControl")
        property.nodeAs<Control>().addTarget(block.target, block.handler,
                                             static_cast<ControlEvent>(block.controlEvents));
    else
        NodeLoader::onHandlePropTypeBlockControl(property, block);
}

} // namespace nimbrel
