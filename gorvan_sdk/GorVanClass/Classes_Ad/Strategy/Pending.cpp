/*
 * Gives the ad rules and the strategy configuration neutral behaviour: questions are answered with
 * 0 or false, and commands return without doing anything. A caller therefore sees no stop on
 * preloading or showing, a bound price of 0 and no available RC algorithm. No state is kept
 * between calls.
 */
#include "engine/net/Downloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"

namespace ad {

class AdBiddingPool {};
struct AdRule::Actions {};
struct AdRule::Namespace {};
// Defaulted here, after the nested types above have become complete.
AdRule::AdRule() = default;
AdRule::~AdRule() = default;
void AdRule::_init() {}
void AdRule::updateGroup() {}
float AdRule::getBoundPrice(AdShowType, AdType, const std::string&) const {
    return 0;
}
bool AdRule::stopPreload(AdShowType, AdType, const std::string&) const {
    return false;
}
bool AdRule::adShowTypeStopShow(AdShowType) const {
    return false;
}
bool AdRule::isShowPausePage(AdShowType, const std::string&) const {
    return false;
}
PreloadStrategy* PreloadStrategy::createNamed(std::string_view, AdShowType, const std::string&, const AdKeys&) {
    return nullptr;
}
StrategyConfigUtils::StrategyConfigUtils() = default;
StrategyConfigUtils::~StrategyConfigUtils() = default;
void StrategyConfigUtils::initConfigFile() {}
void StrategyConfigUtils::dropConfigCache() {}
bool StrategyConfigUtils::isAlgoRCAvailable() const {
    return false;
}
int StrategyConfigUtils::getModelConfigVersion() {
    return 0;
}
// The number is not stored, so getModelConfigVersion still answers 0 afterwards.
void StrategyConfigUtils::setModelConfigVersion(int) {}
bool StrategyConfigUtils::isDownLoadConfigExisting(const std::string&) const {
    return false;
}
// Starts no download and does not call the callback.
void StrategyConfigUtils::startDownloadRCConfigFile(const std::string&, const std::string&, std::function<void(bool)>) {
}
int StrategyConfigUtils::getMaxFloor(AdShowType) const {
    return 0;
}
void StrategyConfigUtils::onPause() {}
void StrategyConfigUtils::onResume() {}

} // namespace ad
