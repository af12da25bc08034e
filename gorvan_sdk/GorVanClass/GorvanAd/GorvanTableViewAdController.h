#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

/// The table-view house-ad placement. Switched off: it asks for no ads.
class GorvanTableViewAdController : public gorvan::Singleton<GorvanTableViewAdController> {
public:
    void init(const std::string& /*placement*/) {}
    void firstRequestAd(const std::string& /*deviceId*/) {}
};
