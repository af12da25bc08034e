#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad::event {

/// The persisted counters of the ad-worth events. Switched off: it keeps none.
class AdWorthEventDataUtils : public gorvan::Singleton<AdWorthEventDataUtils> {};

} // namespace ad::event
