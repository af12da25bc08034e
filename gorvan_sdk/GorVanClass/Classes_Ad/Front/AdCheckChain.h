#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <functional>

namespace ad {

/// The conditions under which a page may show an ad: a level, a day, and for interstitials the gaps since the last ad.
class AdCheckChain {
public:
    /// From the page's "ctrl".
    AdCheckChain(AdShowType format, const engine::Json& ctrl);

    bool check() const;

private:
    using AdChecker = std::function<bool()>;

    std::vector<AdChecker> _checkers;
};

} // namespace ad
