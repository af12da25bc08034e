#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Prices ad impressions. Switched off: it asks no server.
class AdWorthUtils : public gorvan::Singleton<AdWorthUtils> {
public:
    void readEcpmFromServer() {}
};

} // namespace ad
