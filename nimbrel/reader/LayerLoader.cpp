/*
 * Makes plain layers and applies their touch and accelerometer flags, leaving other flags to
 * NodeLoader.
 */
#include "nimbrel/reader/LayerLoader.h"

#include "engine/scene/Layer.h"

using namespace engine;

namespace nimbrel {

LayerLoader* LayerLoader::create() {
    return engine::create<LayerLoader>();
}

Node* LayerLoader::createNode(Node*, KIVReader&) {
    return Layer::create();
}

void LayerLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    // The game also makes nodes that are no layers with this loader.
    auto* layer = dynamic_cast<Layer*>(property.node);
    // On a node that is no layer these two flags fall through to the base and end as custom
    // properties. The mouse and keyboard flags are dropped here for the same reason: the base
    // would store them.
    if (layer && property.name == "isTouchEnabled")
        layer->setTouchEnabled(value);
    else if (layer && property.name == "isAccelerometerEnabled")
        layer->setAccelerometerEnabled(value);
    else if (property.name != "isMouseEnabled" && property.name != "isKeyboardEnabled")
        NodeLoader::onHandlePropTypeCheck(property, value);
}

} // namespace nimbrel
