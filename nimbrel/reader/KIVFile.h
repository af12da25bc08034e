#pragma once

#include "engine/scene/Node.h"

namespace nimbrel {

/// Stands for an embedded scene file while its properties are read; the embedded root then takes its place.
class KIVFile : public engine::Node {
public:
    static KIVFile* create() { return engine::create<KIVFile>(); }

    engine::Node* getKIVFileNode() const { return _embeddedRoot; }
    void setKIVFileNode(engine::Node* root) { _embeddedRoot = root; }

private:
    engine::RefPtr<engine::Node> _embeddedRoot;
};

} // namespace nimbrel
