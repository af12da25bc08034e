#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads matte nodes; their two render nodes follow as children in the file.
class MatteNodeLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeIntegerLabeled(const Property& property, int value) override;
};

} // namespace nimbrel
