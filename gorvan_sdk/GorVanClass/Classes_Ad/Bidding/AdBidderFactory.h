#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"

#include <unordered_map>

namespace ad {

/// Makes every bidder and keeps it under its ad id for the rest of the run.
class AdBidderFactory : public gorvan::Singleton<AdBidderFactory> {
public:
    /// The kind of a platform's bidders; unknown where it does not bid for the format.
    static AdType adTypeForPlatform(AdShowType format, const std::string& platform);

    /// Null for an id that is no bidder's.
    AdBidder* getBidder(const std::string& adId) const;
    AdBidder* getOrCreateAdapter(AdShowType format, const std::string& platform, const std::string& adId);

private:
    std::unordered_map<std::string, engine::RefPtr<AdBidder>> _bidders;
};

} // namespace ad
