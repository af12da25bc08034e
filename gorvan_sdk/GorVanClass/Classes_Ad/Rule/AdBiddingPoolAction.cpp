#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBiddingPoolAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

using engine::Json;

namespace ad {
namespace {

AdBiddingPoolLevel readLevel(AdType kind, const Json& config, const AdBiddingPool& pool) {
    const Json& bound = config["bound"];
    const std::string& source = config["adid_type"].asString();
    AdBiddingPoolLevel level{
        .kind = kind,
        .number = config["level"].asInt(),
        .method = bound.isObject() ? generateBoundPriceMethod(bound["type"].asString(), bound)
                                   : std::make_unique<FIXBoundPrice>(0),
        .pool = source == "biddingpool" ? &pool : nullptr,
        .adId = source == "fixed" ? config["adid"].asString() : "",
    };
    QZASSERT(config["level"].isNumber(), kBiddingPoolFault);
    QZASSERT(level.pool || (source == "fixed" && config["adid"].isString()), kBiddingPoolFault);
    return level;
}

} // namespace

void AdBiddingPoolLevel::update() {
    price = method->getBoundPrice();
    if (pool)
        adId = pool->getAdId(kind, price);
}

AdBiddingPoolAction::AdBiddingPoolAction(const Json& config, const AdBiddingPool& pool) : _pool(pool) {
    for (const auto& [kindName, levels] : config.asObject()) {
        const auto kind = findAdType(kindName);
        QZASSERT(levels.isArray(), kBiddingPoolFault);
        QZASSERT(kind.has_value(), "【ADRule】配置文件bidding_pool没有对应的广告类型");
        if (!kind)
            continue;
        for (const Json& levelConfig : levels.asArray())
            if (AdBiddingPoolLevel level = readLevel(*kind, levelConfig, pool); level.method)
                _levels[*kind].push_back(std::move(level));
    }
    update();
}

void AdBiddingPoolAction::update() {
    for (auto& [kind, levels] : _levels)
        std::ranges::for_each(levels, &AdBiddingPoolLevel::update);
}

const AdBiddingPoolLevel* AdBiddingPoolAction::levelOf(AdType kind, const std::string& adId) const {
    const auto levels = _levels.find(kind);
    if (levels == _levels.end())
        return nullptr;
    const auto level =
        std::ranges::find(levels->second.rbegin(), levels->second.rend(), adId, &AdBiddingPoolLevel::adId);
    return level == levels->second.rend() ? nullptr : &*level;
}

bool AdBiddingPoolAction::isBanAdId(AdType kind, const std::string& adId) const {
    return _levels.contains(kind) && !levelOf(kind, adId);
}

float AdBiddingPoolAction::getBoundPrice(AdType kind, const std::string& adId) const {
    const AdBiddingPoolLevel* level = levelOf(kind, adId);
    if (!level)
        return 0;
    if (level->number != 2 && level->number != 3)
        return level->price;
    // These two levels never ask less than the second and the third unit of this pool are worth.
    const std::string reference = _pool.getAdIdByLevel(AdType_Interstitial_Facebook_Bid, level->number - 1);
    return std::max(level->price, AdWorthUtils::getInstance()->getBidderDefaultEcpm(reference));
}

} // namespace ad
