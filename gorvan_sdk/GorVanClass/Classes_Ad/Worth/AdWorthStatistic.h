#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdIdInfo.h"

#include <map>

namespace ad {

/// Knows every ad id of the configuration. Its sums of shows and worth are switched off.
class AdWorthStatistic : public gorvan::Singleton<AdWorthStatistic> {
public:
    void insertValueToMap(const std::string& adId, AdIdInfo info) { _ids[adId] = std::move(info); }
    const AdIdInfo* getAdIdInfo(const std::string& adId) const {
        return _ids.contains(adId) ? &_ids.at(adId) : nullptr;
    }

    int adShow_All() const { return 0; }
    float adWorth_All() const { return 0; }
    int adShow(AdShowType) const { return 0; }
    float adWorth(AdShowType) const { return 0; }
    int adShow(const std::string& /*platform*/) const { return 0; }
    float adWorth(const std::string& /*platform*/) const { return 0; }
    int adShow(AdShowType, const std::string& /*platform*/) const { return 0; }
    float adWorth(AdShowType, const std::string& /*platform*/) const { return 0; }
    int adShow_Max(AdShowType, const std::string& /*platform*/) const { return 0; }
    std::map<int, int> statisticMap() const { return {}; }

private:
    std::map<std::string, AdIdInfo> _ids;
};

} // namespace ad
