#pragma once

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace ad {

/// Times loads and bids within one run: whole seconds, which begin at the SDK's clock and then run on whatever the
/// player does to the device's. What others read as a date is `GorvanTool::getCurTimeSec`.
inline int secondNow() {
    static const int startOfRun = static_cast<int>(GorvanTool::getCurTimeSec()) - gorvan::secondOfRun();
    return startOfRun + gorvan::secondOfRun();
}

} // namespace ad
