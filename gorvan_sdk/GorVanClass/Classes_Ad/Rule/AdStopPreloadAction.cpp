/*
 * Builds up to three ban lists from a "StopPreload" rule, by ad id, by kind and by format, and
 * asks them in turn whether a unit is stopped.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdStopPreloadAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

#include <algorithm>

using engine::Json;

namespace ad {

AdBanFixAdIdMethod::AdBanFixAdIdMethod(const Json& adIds) {
    for (const Json& adId : adIds.asArray())
        _adIds.insert(adId.asString());
}

// A name that findAdType() does not know goes through the check and adds nothing; the other names
// still count.
AdBanFixAdTypeMethod::AdBanFixAdTypeMethod(const Json& names) {
    for (const Json& name : names.asArray())
        if (const auto kind = ConfigCheck("AdBanFixAdTypeMethod").known(findAdType(name.asString()), "ad type"))
            _kinds.insert(*kind);
}

AdBanFixAdShowTypeMethod::AdBanFixAdShowTypeMethod(const Json& names)
    : _formats(ConfigCheck("AdBanFixAdShowTypeMethod").formats(names.asArray(), "ad show type")) {}

// Each list is optional, and a value that is not an array counts as absent. Without any list the
// action stops nothing.
AdStopPreloadAction::AdStopPreloadAction(const Json& config) {
    if (config["adId"].isArray())
        _methods.push_back(std::make_unique<AdBanFixAdIdMethod>(config["adId"]));
    if (config["adType"].isArray())
        _methods.push_back(std::make_unique<AdBanFixAdTypeMethod>(config["adType"]));
    if (config["adShowType"].isArray())
        _methods.push_back(std::make_unique<AdBanFixAdShowTypeMethod>(config["adShowType"]));
}

// One matching list suffices: a unit whose kind is banned is stopped even if its id and format are
// not listed.
bool AdStopPreloadAction::isStopPreload(AdShowType format, AdType kind, const std::string& adId) const {
    return std::ranges::any_of(_methods, [&](const auto& method) { return method->isStopPreload(format, kind, adId); });
}

} // namespace ad
