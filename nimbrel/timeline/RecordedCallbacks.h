#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Value.h"

#include <vector>

namespace engine {
class Node;
}

namespace nimbrel {

/// The callback bindings that a script-controlled read leaves unresolved, in the order of the file.
struct RecordedCallbacks {
    std::vector<engine::WeakPtr<engine::Node>> nodes;
    engine::ValueVector names;
    engine::ValueVector controlEvents; ///< Only those of menu items have one.
};

} // namespace nimbrel
