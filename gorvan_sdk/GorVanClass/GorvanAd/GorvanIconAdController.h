#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

/// The icon house-ad placement. Switched off: it asks for no ads.
class GorvanIconAdController : public gorvan::Singleton<GorvanIconAdController> {
public:
    void init(const std::string& /*placement*/) {}
    void firstRequestAd(const std::string& /*deviceId*/) {}
};
