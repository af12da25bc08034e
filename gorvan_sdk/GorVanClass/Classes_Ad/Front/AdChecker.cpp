#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdChecker.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace ad {

bool AdLevelChecker::check() const {
    return GorvanFile::getInstance()->getMaxLevel() >= _level;
}

bool AdLaunchDayChecker::check() const {
    return GorvanTool::getIntervalDayForFirstLaunch() >= _day;
}

bool AdShowGapChecker::check() const {
    const std::optional<std::int64_t> gap = lastShow().millisecondsAgo();
    return !gap || *gap >= _gapMs;
}

const ShowTime& AdInterstitialShowGapChecker::lastShow() const {
    return AdGlobalData::getInstance()->lastInterstitial();
}

const ShowTime& AdAnyAdShowGapChecker::lastShow() const {
    return AdGlobalData::getInstance()->lastAnyAd();
}

} // namespace ad
