#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

namespace ad {

inline const std::string kBiddingPoolFault = "【ADRule】配置文件bidding_pool字段错误";

/// The rule file's "bidding_pool": the units of each kind by their price floors. Where there is no such unit, the
/// answer is the empty id.
class AdBiddingPool {
public:
    explicit AdBiddingPool(const engine::Json::Array& pools = {});

    /// The unit with the highest floor that the price reaches.
    std::string getAdId(AdType kind, float price) const;
    /// From 0, the cheapest.
    std::string getAdIdByLevel(AdType kind, int position) const;

private:
    std::map<AdType, std::map<float, std::string>> _units;
};

} // namespace ad
