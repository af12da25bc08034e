#pragma once

#include "engine/base/Clock.h"

namespace engine {
class Node;
class Touch;
} // namespace engine

namespace ad {

class AdCommonUtils {
public:
    /// Since 1970.
    static std::int64_t millisecondNow() { return engine::Clock::wallMilliseconds(); }

    // For callers outside this repository.
    static bool isTouchInNode(const engine::Touch* touch, engine::Node* node);
};

} // namespace ad
