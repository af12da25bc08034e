#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Reads an embedded scene file into its placeholder.
class KIVFileLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeKIVFile(const Property& property, engine::Node* root) override;
};

} // namespace nimbrel
