/*
 * Creates matte nodes through createFromNimbrel and sets their algorithm; other labelled integers
 * go to NodeLoader.
 */
#include "nimbrel/loaders/MatteNodeLoader.h"

#include "nimbrel/nodes/MatteNode.h"

namespace nimbrel {

engine::Node* MatteNodeLoader::createNode(engine::Node*, KIVReader&) {
    return MatteNode::createFromNimbrel();
}

// The file's number becomes the AlgorithmType value as it is, so the numbering of that type is
// part of the file format.
void MatteNodeLoader::onHandlePropTypeIntegerLabeled(const Property& property, int value) {
    if (property.name == "algorithmType")
        property.nodeAs<MatteNode>().setAlgorithmType(MatteNode::AlgorithmType(value));
    else
        NodeLoader::onHandlePropTypeIntegerLabeled(property, value);
}

} // namespace nimbrel
