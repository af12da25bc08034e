#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

namespace ad {

/// What the ad configuration says of one ad id.
struct AdIdInfo {
    std::string adId;
    AdShowType showType = AdShowType::Unknown;
    AdType adType = AdType_Unknown;
    /// The name of its pool, or the bidder's platform word.
    std::string platformName;
    /// Its position in the pool, or the bidder's number.
    int priority = 0;
};

} // namespace ad
