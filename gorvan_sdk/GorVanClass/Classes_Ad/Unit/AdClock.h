#pragma once

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace ad {

/// Times loads and bids within one run: whole seconds, which begin at the SDK's clock and then run on whatever the
/// player does to the device's. What others read as a date is `GorvanTool::getCurTimeSec`.
inline int secondNow() {
    static const auto start = static_cast<int>(GorvanTool::getCurTimeSec());
    static const double startedAt = engine::Clock::monotonicSeconds();
    return start + static_cast<int>(engine::Clock::monotonicSeconds() - startedAt);
}

} // namespace ad
