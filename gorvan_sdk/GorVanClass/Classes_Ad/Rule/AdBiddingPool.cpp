#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBiddingPool.h"

#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

namespace ad {

AdBiddingPool::AdBiddingPool(const engine::Json::Array& pools) {
    for (const engine::Json& pool : pools) {
        const auto kind = findAdType(pool["adType"].asString());
        QZASSERT(kind.has_value(), kBiddingPoolFault + ", adType字段错误");
        QZASSERT(pool["pool"].isObject(), kBiddingPoolFault + ", pool字段错误");
        if (!kind)
            continue;
        for (const auto& [adId, floor] : pool["pool"].asObject()) {
            QZASSERT(floor.isNumber(), kBiddingPoolFault);
            _units[*kind][floor.asFloat()] = adId;
        }
    }
}

std::string AdBiddingPool::getAdId(AdType kind, float price) const {
    const auto units = _units.find(kind);
    if (units == _units.end()) {
        QZASSERT(false, "【ADRule】配置文件bidding_pool字段需要有对应的广告类型");
        return {};
    }
    const auto tooDear = units->second.upper_bound(price);
    const bool found = tooDear != units->second.begin();
    QZASSERT(found, kBiddingPoolFault);
    return found ? std::prev(tooDear)->second : "";
}

std::string AdBiddingPool::getAdIdByLevel(AdType kind, int position) const {
    const auto units = _units.find(kind);
    if (units == _units.end() || position < 0 || position >= std::ssize(units->second))
        return {};
    return std::next(units->second.begin(), position)->second;
}

} // namespace ad
