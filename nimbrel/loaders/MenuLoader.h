#pragma once

#include "nimbrel/reader/LayerLoader.h"

namespace nimbrel {

/// Loads menus, which have no size unless the file gives one.
class MenuLoader : public LayerLoader {
protected:
    engine::Node* createNode(engine::Node* parent, KIVReader& reader) override;
};

} // namespace nimbrel
