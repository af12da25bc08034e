#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBiddingPool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBoundPriceMethod.h"

namespace ad {

/// One unit that a kind may use, with its floor. The unit is fixed, or the one of the pool that fits the floor.
struct AdBiddingPoolLevel {
    /// Asks the method for the floor, and the pool for the unit.
    void update();

    AdType kind = AdType_Unknown;
    int number = 0;
    std::unique_ptr<AdBoundPriceMethod> method;
    float price = 0;
    /// Null for a fixed unit.
    const AdBiddingPool* pool = nullptr;
    std::string adId;
};

/// A rule set's "BiddingPool": of each kind that it lists, only the units of its levels may load.
class AdBiddingPoolAction {
public:
    /// The pool must outlive the action.
    AdBiddingPoolAction(const engine::Json& config, const AdBiddingPool& pool);

    /// Floors and units stay as they are between two of these.
    void update();
    bool isBanAdId(AdType kind, const std::string& adId) const;
    float getBoundPrice(AdType kind, const std::string& adId) const;

private:
    /// Of two levels with the same unit, the later one.
    const AdBiddingPoolLevel* levelOf(AdType kind, const std::string& adId) const;

    const AdBiddingPool& _pool;
    std::map<AdType, std::vector<AdBiddingPoolLevel>> _levels;
};

} // namespace ad
