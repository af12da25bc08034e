#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/PriceTable.h"

namespace ad {

/// How many ads this user has ever seen, and their worth: the sum of their eCPMs, a thousand of which are a dollar.
class AdWorthDataUtils : public gorvan::Singleton<AdWorthDataUtils> {
public:
    AdWorthDataUtils();

    void addUserTotalAdWorthForAdType(const std::string& adKey, float price);

    float getUserTotalAdWorth() const { return _totalWorth; }
    int getUserTotalAdShow() const { return _totalShows; }
    float getUserTotalAdWorthForAdKey(const std::string& adKey) { return _worths[adKey]; }
    int getUserTotalAdShowForKey(const std::string& adKey) { return _shows[adKey]; }

private:
    PriceTable _worths;
    float _totalWorth;
    std::map<std::string, int> _shows;
    int _totalShows;
};

} // namespace ad
