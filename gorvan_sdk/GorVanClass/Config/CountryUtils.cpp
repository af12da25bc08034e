#include "gorvan_sdk/GorVanClass/Config/CountryUtils.h"

#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

using namespace engine;

void CountryUtils::init() {
    if (!_loaded)
        reloadConfig();
    _loaded = true;
}

void CountryUtils::reloadConfig() {
    const Json config = gorvan::readConfigFile("developed_countries.json").value_or(Json());
    if (config["version"].isString())
        _version = config["version"].asString();
    const Json& codes = config["developed_countries"];
    if (codes.isArray())
        _countries.clear();
    for (const Json& code : codes.asArray())
        if (code.isString())
            _countries.insert(code.asString());
}

const std::set<std::string>& CountryUtils::getDevelopedCountries() {
    init();
    return _countries;
}
