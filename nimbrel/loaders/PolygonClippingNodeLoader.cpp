/*
 * Creates polygon clipping nodes and hands each of three properties to the matching setter. A
 * handler compares the property's name first and passes a value whose name it does not know to the
 * same handler of NodeLoader.
 */
#include "nimbrel/loaders/PolygonClippingNodeLoader.h"

#include "nimbrel/nodes/PolygonClippingNode.h"

using namespace engine;

namespace nimbrel {

Node* PolygonClippingNodeLoader::createNode(Node*, KIVReader&) {
    return PolygonClippingNode::create();
}

void PolygonClippingNodeLoader::onHandlePropTypeCheck(const Property& property, bool value) {
    if (property.name == "Inverted")
        property.nodeAs<PolygonClippingNode>().setInverted(value);
    else
        NodeLoader::onHandlePropTypeCheck(property, value);
}

void PolygonClippingNodeLoader::onHandlePropTypePolygonFile(const Property& property, const std::string& file) {
    if (property.name == "PolygonFile")
        property.nodeAs<PolygonClippingNode>().setPolygonFile(file);
    else
        NodeLoader::onHandlePropTypePolygonFile(property, file);
}

// This name starts with a small letter, unlike "Inverted" and "PolygonFile". The comparison is
// case-sensitive, so "PolygonVerts" would go to the base.
void PolygonClippingNodeLoader::onHandlePropTypePolygonVerts(const Property& property, const std::vector<Vec2>& verts) {
    if (property.name == "polygonVerts")
        property.nodeAs<PolygonClippingNode>().setPolygonVerts(verts);
    else
        NodeLoader::onHandlePropTypePolygonVerts(property, verts);
}

} // namespace nimbrel
