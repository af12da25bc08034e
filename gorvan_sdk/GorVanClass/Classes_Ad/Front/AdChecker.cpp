#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdChecker.h"

#include "gorvan_sdk/GorVanClass/Base/Days.h"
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
    return gorvan::millisecondsSince(lastShowMs()) >= _gapMs;
}

std::int64_t AdInterstitialShowGapChecker::lastShowMs() const {
    return AdGlobalData::getInstance()->getLastInterstitialShowTimeMs();
}

std::int64_t AdAnyAdShowGapChecker::lastShowMs() const {
    return AdGlobalData::getInstance()->getLastAnyAdShowTimeMs();
}

} // namespace ad
