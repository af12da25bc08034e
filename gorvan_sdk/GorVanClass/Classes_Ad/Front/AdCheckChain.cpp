#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdCheckChain.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

#include <algorithm>

namespace ad {

void AdCheckChain::addLevelAndDay(const engine::Json& ctrl) {
    if (ctrl.contains("level"))
        _checkers.push_back(std::make_unique<AdLevelChecker>(ctrl["level"].asInt()));
    if (ctrl.contains("d"))
        _checkers.push_back(std::make_unique<AdLaunchDayChecker>(ctrl["d"].asInt()));
}

void AdCheckChain::initForIntersitialPage(const engine::Json& ctrl) {
    const auto gap = [&](const std::string& key, int global) {
        return ctrl.contains(key) ? ctrl[key].asInt() : global;
    };
    const AdUtils* ads = AdUtils::shared();
    addLevelAndDay(ctrl);
    _checkers.push_back(std::make_unique<AdInterstitialShowGapChecker>(gap("msg", ads->getShowGap())));
    _checkers.push_back(std::make_unique<AdAnyAdShowGapChecker>(gap("msg_adAnyBlockGap", ads->getAdAnyBlockGap())));
}

bool AdCheckChain::check() const {
    return std::ranges::all_of(_checkers, &AdChecker::check);
}

} // namespace ad
