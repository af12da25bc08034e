#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdCheckChain.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

namespace ad {
namespace {

struct AdLevelChecker {
    int level;
    bool operator()() const { return GorvanFile::getInstance()->getMaxLevel() >= level; }
};

struct AdLaunchDayChecker {
    int day;
    bool operator()() const { return GorvanTool::getIntervalDayForFirstLaunch() >= day; }
};

template <auto lastShowMs>
struct ShowGapChecker {
    std::int64_t seconds;
    bool operator()() const {
        return AdCommonUtils::millisecondNow() - (AdGlobalData::getInstance()->*lastShowMs)() >= seconds * 1000;
    }
};
using AdInterstitialShowGapChecker = ShowGapChecker<&AdGlobalData::getLastInterstitialShowTimeMs>;
using AdAnyAdShowGapChecker = ShowGapChecker<&AdGlobalData::getLastAnyAdShowTimeMs>;

} // namespace

AdCheckChain::AdCheckChain(AdShowType format, const engine::Json& ctrl) {
    if (ctrl.contains("level"))
        _checkers.push_back(AdLevelChecker{ctrl["level"].asInt()});
    if (ctrl.contains("d"))
        _checkers.push_back(AdLaunchDayChecker{ctrl["d"].asInt()});
    if (format != AdShowType::Interstitial)
        return;

    const auto gap = [&](const std::string& key, int global) {
        return ctrl.contains(key) ? ctrl[key].asInt() : global;
    };
    _checkers.push_back(AdInterstitialShowGapChecker{gap("msg", AdUtils::shared()->getShowGap())});
    _checkers.push_back(AdAnyAdShowGapChecker{gap("msg_adAnyBlockGap", AdUtils::shared()->getAdAnyBlockGap())});
}

bool AdCheckChain::check() const {
    return std::ranges::all_of(_checkers, [](const AdChecker& passes) { return passes(); });
}

} // namespace ad
