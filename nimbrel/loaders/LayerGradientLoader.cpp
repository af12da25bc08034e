/*
 * Creates LayerGradient nodes and sets the start and end colours, their opacities and the
 * gradient's vector; other names go to LayerLoader.
 */
#include "nimbrel/loaders/LayerGradientLoader.h"

#include "engine/draw/LayerGradient.h"

using namespace engine;

namespace nimbrel {

Node* LayerGradientLoader::createNode(Node*, KIVReader&) {
    return engine::create<LayerGradient>();
}

void LayerGradientLoader::onHandlePropTypeColor3(const Property& property, Color3B value) {
    if (property.name == "startColor")
        property.nodeAs<LayerGradient>().setStartColor(value);
    else if (property.name == "endColor")
        property.nodeAs<LayerGradient>().setEndColor(value);
    else
        LayerLoader::onHandlePropTypeColor3(property, value);
}

// A Color3B has no alpha, so the opacity of each end is a byte property of its own, from 0 to 255.
void LayerGradientLoader::onHandlePropTypeByte(const Property& property, uint8_t value) {
    if (property.name == "startOpacity")
        property.nodeAs<LayerGradient>().setStartOpacity(value);
    else if (property.name == "endOpacity")
        property.nodeAs<LayerGradient>().setEndOpacity(value);
    else
        LayerLoader::onHandlePropTypeByte(property, value);
}

// The vector is handed on as read; nothing is normalized here.
void LayerGradientLoader::onHandlePropTypePoint(const Property& property, Vec2 value) {
    if (property.name == "vector")
        property.nodeAs<LayerGradient>().setVector(value);
    else
        LayerLoader::onHandlePropTypePoint(property, value);
}

} // namespace nimbrel
