#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBoundPriceMethod.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

namespace ad {

/// A format, a kind or an ad id.
using AdBoundPriceTarget = std::variant<AdShowType, AdType, std::string>;

/// A rule set's "BoundPrice": price floors for units.
class AdBoundPriceAction {
public:
    explicit AdBoundPriceAction(const engine::Json& bounds);

    /// The narrowest target decides, also where a wider one asks for more; 0 without one.
    float getBoundPrice(AdShowType format, AdType kind, const std::string& adId) const;

private:
    std::map<AdBoundPriceTarget, std::unique_ptr<AdBoundPriceMethod>> _methods;
};

} // namespace ad
