/*
 * Applies the properties that plain nodes have, picking the setter by property name. Each handler
 * takes one type of value, and derived loaders pass on the names they do not know. What remains
 * unknown here is either written to the custom properties or logged, depending on the type.
 */
#include "nimbrel/reader/NodeLoader.h"

#include "engine/base/Log.h"
#include "engine/render/BlendFunc.h"
#include "engine/scene/Node.h"

using namespace engine;

namespace nimbrel {

NodeLoader* NodeLoader::create() {
    return engine::create<NodeLoader>();
}

Node* NodeLoader::createNode(Node*, KIVReader&) {
    return Node::create();
}

// Reports the name and lets loading go on; the value is lost.
void NodeLoader::logUnexpected(const Property& property) {
    log::warn("Unexpected property: '%s'!", property.name.c_str());
}

void NodeLoader::onHandlePropTypePosition(const Property& property, Vec2 value) {
    if (property.name == "position")
        property.node->setPosition(value);
    else
        logUnexpected(property);
}

// Position and anchor point are both Vec2 but arrive as different property types, so "anchorPoint"
// is not accepted by the position handler, nor "position" here.
void NodeLoader::onHandlePropTypePoint(const Property& property, Vec2 value) {
    if (property.name == "anchorPoint")
        property.node->setAnchorPoint(value);
    else
        logUnexpected(property);
}

void NodeLoader::onHandlePropTypeSize(const Property& property, Size value) {
    if (property.name == "contentSize")
        property.node->setContentSize(value);
    else
        logUnexpected(property);
}

// Both axes are set on their own: (2, 0.5) doubles the width and halves the height.
void NodeLoader::onHandlePropTypeScaleLock(const Property& property, Vec2 value) {
    if (property.name != "scale")
        return logUnexpected(property);
    property.node->setScaleX(value.x);
    property.node->setScaleY(value.y);
}

// No float is known to a plain node, so each one is kept as a custom property. The map is a
// reference inside Property, which is why a const Property can still be written through; a
// repeated name overwrites the earlier value.
void NodeLoader::onHandlePropTypeFloat(const Property& property, float value) {
    property.customProperties[property.name] = value;
}

// "rotation" turns the node as a whole, while the X and Y variants go to the rotation skew of one
// axis.
void NodeLoader::onHandlePropTypeDegrees(const Property& property, float value) {
    if (property.name == "rotation")
        property.node->setRotation(value);
    else if (property.name == "rotationX")
        property.node->setRotationSkewX(value);
    else if (property.name == "rotationY")
        property.node->setRotationSkewY(value);
    else
        logUnexpected(property);
}

void NodeLoader::onHandlePropTypeInteger(const Property& property, int value) {
    if (property.name == "tag")
        property.node->setTag(value);
    else
        property.customProperties[property.name] = value;
}

void NodeLoader::onHandlePropTypeFloatXY(const Property& property, Vec2 value) {
    if (property.name != "skew")
        return logUnexpected(property);
    property.node->setSkewX(value.x);
    property.node->setSkewY(value.y);
}

// An unknown flag is stored without a warning, so a derived loader that wants to ignore one must
// stop it before it gets here.
void NodeLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "visible")
        property.node->setVisible(value);
    else if (property.name == "ignoreAnchorPointForPosition")
        property.node->setIgnoreAnchorPointForPosition(value);
    else if (property.name == "cascadeOpacityEnabled")
        property.node->setCascadeOpacityEnabled(value);
    else if (property.name == "cascadeColorEnabled")
        property.node->setCascadeColorEnabled(value);
    else
        property.customProperties[property.name] = value;
}

void NodeLoader::onHandlePropTypeByte(const Property& property, uint8_t value) {
    if (property.name == "opacity")
        property.node->setOpacity(value);
    else
        logUnexpected(property);
}

void NodeLoader::onHandlePropTypeColor3(const Property& property, Color3B value) {
    if (property.name == "color")
        property.node->setColor(value);
    else
        logUnexpected(property);
}

void NodeLoader::onHandlePropTypeString(const Property& property, const std::string& value) {
    property.customProperties[property.name] = value;
}

void NodeLoader::onHandlePropTypeBlendFunc(const Property& property, const BlendFunc& value) {
    // Blending is not part of Node, so the cast finds out whether this node supports it. A node
    // that does not is logged even when the name is right.
    if (auto* blended = dynamic_cast<BlendProtocol*>(property.node); blended && property.name == "blendFunc")
        blended->setBlendFunc(value);
    else
        logUnexpected(property);
}

} // namespace nimbrel
