#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <map>

/// What each format's ads are worth in each country, from three packaged files; 10 where they are silent.
class CountryPriceUtils : public gorvan::Singleton<CountryPriceUtils> {
public:
    CountryPriceUtils() { reloadConfig(); }

    /// A file that is missing or broken leaves its table as it is.
    void reloadConfig();
    /// What three impressions in four stay below.
    float getCountryRealP75Ecpm(const std::string& country, ad::AdShowType format) const;

    // For callers outside this repository.
    float getCountryPrice(const std::string& country, ad::AdShowType format) const;

private:
    struct Prices {
        float price = 10;
        float p75Ecpm = 10;
    };

    void _loadConfigForAdShowType(ad::AdShowType format, const std::string& fileName);
    Prices pricesOf(const std::string& country, ad::AdShowType format) const;

    std::map<ad::AdShowType, std::map<std::string, Prices>> _tables;
};
