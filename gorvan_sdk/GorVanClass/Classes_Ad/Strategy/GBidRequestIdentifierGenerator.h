#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <map>

namespace ad {

/// Ties a format's latest Google bid request to the unit request that follows it.
class GBidRequestIdentifierGenerator {
public:
    GBidRequestIdentifierGenerator() = delete;

    static std::string generateIdentifier(AdShowType format);
    /// The latest identifier, once; empty after that.
    static std::string getPoolIDentifier(AdShowType format);

private:
    static inline std::map<AdShowType, std::string> _identifiers;
};

} // namespace ad
