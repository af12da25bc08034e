#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdChecker.h"

#include <memory>
#include <vector>

namespace ad {

/// The conditions under which a page may show an ad: a level, a day, and for interstitials the gaps since the last ad.
class AdCheckChain {
public:
    // From the page's "ctrl".
    void initForBannerPage(const engine::Json& ctrl) { addLevelAndDay(ctrl); }
    void initForVideoPage(const engine::Json& ctrl) { addLevelAndDay(ctrl); }
    /// A gap that the page leaves out is the global one.
    void initForIntersitialPage(const engine::Json& ctrl);

    bool check() const;

private:
    void addLevelAndDay(const engine::Json& ctrl);

    std::vector<std::unique_ptr<AdChecker>> _checkers;
};

} // namespace ad
