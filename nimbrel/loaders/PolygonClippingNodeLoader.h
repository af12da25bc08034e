#pragma once

#include "nimbrel/reader/NodeLoader.h"

namespace nimbrel {

/// Loads polygon clipping nodes, from a vertex list or a polygon file.
class PolygonClippingNodeLoader : public NodeLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
    void onHandlePropTypeCheck(const Property& property, bool value) override;
    void onHandlePropTypePolygonFile(const Property& property, const std::string& file) override;
    void onHandlePropTypePolygonVerts(const Property& property, const std::vector<engine::Vec2>& verts) override;
};

} // namespace nimbrel
