#pragma once

#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace ad {

/// The SDK's clock as loads and bids are timed by it: whole seconds since 1970.
inline int secondNow() {
    return static_cast<int>(GorvanTool::getCurTimeSec());
}

} // namespace ad
