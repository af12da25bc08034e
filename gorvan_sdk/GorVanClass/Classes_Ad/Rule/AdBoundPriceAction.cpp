#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBoundPriceAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

using engine::Json;

namespace ad {
namespace {

std::optional<AdBoundPriceTarget> readTarget(const ConfigCheck& check, const Json& target) {
    if (target.contains("adId"))
        return target["adId"].asString();
    if (target.contains("adType"))
        return check.known(findAdType(target["adType"].asString()), "adType");
    if (target.contains("adShowType"))
        return check.known(kAdShowTypeNames.find(target["adShowType"].asString()), "adShowType");
    return std::nullopt;
}

} // namespace

AdBoundPriceAction::AdBoundPriceAction(const Json& bounds) {
    const ConfigCheck check("AdBoundPriceAction");
    check.require(bounds.isArray(), "bounds is not array");
    for (const Json& bound : bounds.asArray()) {
        auto method = generateBoundPriceMethod(bound["type"].asString(), bound);
        const auto target = readTarget(check, bound["target"]);
        if (method && target)
            _methods[*target] = std::move(method);
    }
}

float AdBoundPriceAction::getBoundPrice(AdShowType format, AdType kind, const std::string& adId) const {
    for (const AdBoundPriceTarget& target : std::initializer_list<AdBoundPriceTarget>{adId, kind, format})
        if (const auto found = _methods.find(target); found != _methods.end())
            return found->second->getBoundPrice();
    return 0;
}

} // namespace ad
