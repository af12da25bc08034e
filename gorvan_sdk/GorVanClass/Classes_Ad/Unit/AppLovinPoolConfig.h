#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>
#include <vector>

namespace ad {

/// The ad ids of the pools named "applovin_pool", which that network must know before it starts. Any thread.
class AppLovinPoolConfig : public gorvan::Singleton<AppLovinPoolConfig> {
public:
    /// An empty or known id is left out.
    void addAppLovinPoolAdId(const std::string& adId);
    std::vector<std::string> getAppLovinPoolAdIds() const;
    /// Joined with commas.
    std::string getFormattedAdIds() const;
    void clear();

    // For callers outside this repository.
    bool hasAppLovinPoolAdIds() const { return !getAppLovinPoolAdIds().empty(); }

private:
    mutable std::mutex _mutex;
    std::vector<std::string> _adIds;
};

} // namespace ad
