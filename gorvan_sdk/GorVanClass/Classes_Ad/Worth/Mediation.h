#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

/// All that the worth side asks of the mediation above it.
namespace ad::mediation {

struct Bidder {
    AdType adType;
    float statisticPrice;
    std::string encryptedCpm;
};

struct Unit {
    std::string adId;
    std::string network;
};

bool isInitialised();
std::optional<Bidder> findBidder(const std::string& adKey);
/// Empty when there is no such unit.
std::string networkOf(const std::string& adKey);
/// Those of the format's pools.
std::vector<Unit> unitsOf(AdShowType format);
/// The page at which the unit's ad was asked for, or the format's last one.
std::string showingPage(AdShowType format, const std::string& adKey);

} // namespace ad::mediation
