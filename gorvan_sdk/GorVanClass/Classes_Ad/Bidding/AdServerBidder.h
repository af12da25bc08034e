#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"

namespace ad {

/// A bidder whose price comes from the bid server. Switched off: none ever comes.
class AdServerBidder : public AdBidder {
public:
    using AdBidder::AdBidder;

    bool isServerBidder() const override { return true; }
    bool isCanRequestPrice() const override { return false; }
};

} // namespace ad
