#pragma once

#include "engine/base/Ref.h"

#include <map>
#include <string>
#include <vector>

/// Where the ads of a format or a page come from.
namespace ad {

class AdBidder;
class AdPool;

/// By name.
using AdPoolMap = std::map<std::string, engine::RefPtr<AdPool>>;
using AdBidderList = std::vector<engine::RefPtr<AdBidder>>;
/// By platform word.
using AdBidderMap = std::map<std::string, AdBidderList>;

/// A price, and the platform that offers it.
struct AdOffer {
    float price = 0;
    std::string platform;
};

} // namespace ad
