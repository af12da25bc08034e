#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"

#include <unordered_map>

namespace ad {

/// Makes every unit and keeps it under its ad id for the rest of the run.
class AdAdapterFactory : public gorvan::Singleton<AdAdapterFactory> {
public:
    /// The kind of a pool's units; unknown where the platform does not serve the format.
    static AdType adTypeForPlatform(AdShowType format, const std::string& platform);

    /// Null for an unknown id.
    AdAdapter* getAdapter(const std::string& adId) const;
    std::vector<AdAdapter*> getAdapters() const;
    /// Whether an interstitial or a video covers the game, or may come up any moment.
    bool isAdOpen(AdShowType format) const;
    // A unit that exists is returned as it is, whatever its kind and platform.
    AdAdapter* getOrCreateAdapter(AdShowType format, const std::string& adId, const std::string& platform);
    AdAdapter* getOrCreateBidderAdapter(AdType kind, const std::string& adId, const std::string& adKey,
                                        const std::string& platform);

private:
    std::unordered_map<std::string, engine::RefPtr<AdAdapter>> _units;
};

} // namespace ad
