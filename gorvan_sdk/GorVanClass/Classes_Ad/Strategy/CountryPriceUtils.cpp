/*
 * Keeps one table of prices by country for each ad format, filled from JSON arrays and read
 * through pricesOf. Both getters answer from the same entry, so they fall back together.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/CountryPriceUtils.h"

#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

using ad::AdShowType;

void CountryPriceUtils::reloadConfig() {
    _loadConfigForAdShowType(AdShowType::Interstitial, "Country_75ecpm_Interstitial.json");
    _loadConfigForAdShowType(AdShowType::Video, "Country_75ecpm_video.json");
    _loadConfigForAdShowType(AdShowType::Banner, "Country_75ecpm_banner.json");
}

void CountryPriceUtils::_loadConfigForAdShowType(AdShowType format, const std::string& fileName) {
    auto& table = _tables[format];
    const auto file = gorvan::readConfigFile(fileName);
    if (!file || !file->isArray())
        return;
    // Cleared only once the new file is known to be an array. Countries that it no longer lists
    // then fall back to the default.
    table.clear();
    for (const engine::Json& entry : file->asArray())
        if (const std::string& country = entry["system_country"].asString(); !country.empty())
            table[country] = {entry["v1"].asFloat(), entry["真实p75_ecpm"].asFloat()};
}

CountryPriceUtils::Prices CountryPriceUtils::pricesOf(const std::string& country, AdShowType format) const {
    const auto table = _tables.find(format);
    // Looks up without operator[], so that asking for an unknown format or country adds no entry;
    // Prices() supplies the 10s.
    return table != _tables.end() && table->second.contains(country) ? table->second.at(country) : Prices();
}

float CountryPriceUtils::getCountryPrice(const std::string& country, AdShowType format) const {
    return pricesOf(country, format).price;
}

float CountryPriceUtils::getCountryRealP75Ecpm(const std::string& country, AdShowType format) const {
    return pricesOf(country, format).p75Ecpm;
}
