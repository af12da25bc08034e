#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Collects the timing and the states of ad requests. Switched off: there are none.
class AdFlowLogHandle : public gorvan::Singleton<AdFlowLogHandle> {
public:
    static void setAdRequestLogMode(bool /*on*/) {}
    static void setFlowLogMode(bool /*on*/) {}
};

} // namespace ad
