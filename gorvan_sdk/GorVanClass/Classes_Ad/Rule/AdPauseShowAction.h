#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <set>

namespace ad {

/// A rule set's "PauseShow": formats that do not show, or a rest after each interstitial.
class AdPauseShowAction {
public:
    explicit AdPauseShowAction(const engine::Json& config);

    /// The same on every page.
    bool isShowPaused(AdShowType format) const;

private:
    std::set<AdShowType> _formats;
    /// Without it the pause lasts as long as the action is active.
    std::optional<std::int64_t> _restMilliseconds;
};

} // namespace ad
