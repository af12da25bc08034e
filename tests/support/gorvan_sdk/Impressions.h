#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

namespace support {

/// Records one impression as a unit of that kind would, without the mediation.
inline void recordImpression(const std::string& adId, ad::AdType kind, float ecpm, int priority = 0) {
    ad::AdWorthStatistic::getInstance()->insertValueToMap(
        adId, {adId, ad::getAdShowTypeByAdType(kind), kind, ad::getAdNetworkWord(kind).value(), priority});
    ad::AdWorthUtils::getInstance()->hasDisplayPlacementWithPrice(adId, kind, ad::getAdTypeName(kind), ecpm);
}

} // namespace support
