#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

#include <set>

namespace ad {

/// A rule set's "StopPreload": bans on ad ids, kinds and whole formats.
class AdStopPreloadAction {
public:
    explicit AdStopPreloadAction(const engine::Json& config);

    bool isStopPreload(AdShowType format, AdType kind, const std::string& adId) const {
        return _adIds.contains(adId) || _kinds.contains(kind) || _formats.contains(format);
    }

private:
    std::set<std::string> _adIds;
    std::set<AdType> _kinds;
    std::set<AdShowType> _formats;
};

} // namespace ad
