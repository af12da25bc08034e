#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdCheckChain.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

namespace ad {
namespace {

auto levelChecker(int level) {
    return [level] { return GorvanFile::getInstance()->getMaxLevel() >= level; };
}

auto launchDayChecker(int day) {
    return [day] { return GorvanTool::getIntervalDayForFirstLaunch() >= day; };
}

auto showGapChecker(std::int64_t (AdGlobalData::*lastShow)() const, std::int64_t seconds) {
    return
        [=] { return AdCommonUtils::millisecondNow() - (AdGlobalData::getInstance()->*lastShow)() >= seconds * 1000; };
}

} // namespace

AdCheckChain::AdCheckChain(AdShowType format, const engine::Json& ctrl) {
    if (ctrl.contains("level"))
        _checkers.push_back(levelChecker(ctrl["level"].asInt()));
    if (ctrl.contains("d"))
        _checkers.push_back(launchDayChecker(ctrl["d"].asInt()));
    if (format != AdShowType::Interstitial)
        return;

    const auto gap = [&](const std::string& key, int global) {
        return ctrl.contains(key) ? ctrl[key].asInt() : global;
    };
    const AdUtils* ads = AdUtils::shared();
    _checkers.push_back(showGapChecker(&AdGlobalData::getLastInterstitialShowTimeMs, gap("msg", ads->getShowGap())));
    _checkers.push_back(
        showGapChecker(&AdGlobalData::getLastAnyAdShowTimeMs, gap("msg_adAnyBlockGap", ads->getAdAnyBlockGap())));
}

bool AdCheckChain::check() const {
    return std::ranges::all_of(_checkers, [](const AdChecker& passes) { return passes(); });
}

} // namespace ad
