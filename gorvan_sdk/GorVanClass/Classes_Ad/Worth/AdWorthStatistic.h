#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdIdInfo.h"

#include <map>

namespace ad {

/// The interstitial ids in three groups by priority; the largest numbers are `High`.
enum class AdWorthLevel { Low = 0, Middle = 1, High = 2 };

/// Knows every configured ad id, and sums the user's shows and worth over those of a kind.
class AdWorthStatistic : public gorvan::Singleton<AdWorthStatistic> {
public:
    void insertValueToMap(const std::string& adId, AdIdInfo info) { _infos[adId] = std::move(info); }

    // For an id that is not registered: null, -1, and the unknown kind and format.
    const AdIdInfo* getAdIdInfo(const std::string& adId) const;
    int getPriority(const std::string& adId) const;
    AdShowType adInterstitialAdWorthType(const std::string& adId, bool excludeHouseAds) const;

    int adShow_All() const;
    int adShow(AdShowType format) const { return _sumAdShowFromMap(_filte(format, {})); }
    int adShow(const std::string& platform) const { return _sumAdShowFromMap(_filte({}, platform)); }
    int adShow(AdShowType format, const std::string& platform) const {
        return _sumAdShowFromMap(_filte(format, platform));
    }
    int adShowExceptGorvan(AdShowType format) const { return _sumAdShowFromMap(_filteExceptGorvan(format)); }
    /// Of the one id with the largest priority.
    int adShow_Max(AdShowType format, const std::string& platform) const {
        return _sumAdShowFromMap(_maxPrioritySdkId(_filte(format, platform)));
    }

    float adWorth_All() const;
    float adWorth(AdShowType format) const { return _sumAdWorthFromMap(_filte(format, {})); }
    float adWorth(const std::string& platform) const { return _sumAdWorthFromMap(_filte({}, platform)); }
    float adWorth(AdShowType format, const std::string& platform) const {
        return _sumAdWorthFromMap(_filte(format, platform));
    }

    int adInterstitialShowNum(AdWorthLevel level) const { return _sumAdShowFromMap(interstitialsOf(level)); }

    /// For the user's record: each id's shows under 10000 + its code, and its worth times 1000 under 20000 + its code.
    std::map<int, int> statisticMap() const;

    // For callers outside this repository.
    AdType getAdTypeByAdKey(const std::string& adId) const;
    float adWorth_Max(AdShowType format, const std::string& platform) const {
        return _sumAdWorthFromMap(_maxPrioritySdkId(_filte(format, platform)));
    }
    AdWorthLevel adInterstitialAdWorthLevel(const std::string& adId) const;

private:
    using Selection = std::vector<const AdIdInfo*>;

    Selection _filte(std::optional<AdShowType> format, std::optional<std::string_view> platform) const;
    Selection _filteExceptGorvan(AdShowType format) const;
    Selection interstitialsOf(AdWorthLevel level) const;
    static Selection _maxPrioritySdkId(const Selection& selection);
    static int _sumAdShowFromMap(const Selection& selection);
    static float _sumAdWorthFromMap(const Selection& selection);

    std::map<std::string, AdIdInfo> _infos;
};

} // namespace ad
