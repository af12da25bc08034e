#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <set>
#include <string>

/// The developed countries, from "developed_countries.json". A missing or broken file changes nothing.
class CountryUtils : public gorvan::Singleton<CountryUtils> {
public:
    /// Loads the list unless that has been done.
    void init();
    void reloadConfig();

    bool isDevelopedCountry(const std::string& code) { return getDevelopedCountries().contains(code); }
    const std::set<std::string>& getDevelopedCountries();
    const std::string& getVersion() const { return _version; }

private:
    std::set<std::string> _countries;
    std::string _version = "unknown";
    bool _loaded = false;
};
