#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidder.h"

namespace ad {

/// The server bidder of the platform "amazon". The server only names its price: the ad and the notices stay with the
/// Java side.
class AdServerBidAmazon : public AdServerBidder {
public:
    using AdServerBidder::AdServerBidder;

private:
    engine::Json::Object _packagingPoint(const std::string& token) override;
};

} // namespace ad
