#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// The persisted worth totals. Switched off: it keeps none.
class AdWorthDataUtils : public gorvan::Singleton<AdWorthDataUtils> {};

} // namespace ad
