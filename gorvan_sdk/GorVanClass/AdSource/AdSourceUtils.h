#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace adsource {

/// Finds out where the install came from. Switched off: it asks nobody.
class AdSourceUtils : public gorvan::Singleton<AdSourceUtils> {
public:
    void requestAllSource() {}
};

} // namespace adsource
