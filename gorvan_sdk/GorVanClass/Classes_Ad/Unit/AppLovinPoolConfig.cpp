/*
 * Collects ad ids without duplicates, in the order added, and hands them out as a copy or as one
 * text. The mutex covers each access to the list.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AppLovinPoolConfig.h"

#include <algorithm>

namespace ad {

void AppLovinPoolConfig::addAppLovinPoolAdId(const std::string& adId) {
    const std::lock_guard lock(_mutex);
    if (!adId.empty() && std::ranges::find(_adIds, adId) == _adIds.end())
        _adIds.push_back(adId);
}

std::vector<std::string> AppLovinPoolConfig::getAppLovinPoolAdIds() const {
    const std::lock_guard lock(_mutex);
    return _adIds;
}

std::string AppLovinPoolConfig::getFormattedAdIds() const {
    std::string text;
    // Takes no lock itself: getAppLovinPoolAdIds locks the same non-recursive mutex. "a" and "b"
    // give "a,b".
    for (const std::string& adId : getAppLovinPoolAdIds())
        text += text.empty() ? adId : ',' + adId;
    return text;
}

void AppLovinPoolConfig::clear() {
    const std::lock_guard lock(_mutex);
    _adIds.clear();
}

} // namespace ad
