#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFullScreenFrontEnd.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace ad {
namespace {

constexpr const char* kSinceClick = "StatisticsAdClickedTimeSec";
constexpr int kValidClickSeconds = 5;

} // namespace

void AdFullScreenFrontEnd::beginShowAt(const std::string& page) {
    _isShowing = true;
    _currentPageName = page;
    gtuser2::GTUser::getInstance()->shouldDisplayPlacement(page);
}

void AdFullScreenFrontEnd::countShow(const AdAdapter& unit) const {
    GorvanAdStatistics::getInstance()->sendAdPositionShow(_currentPageName);
    GorvanTool::getInstance()->resetStartTime(kSinceClick);
    GorvanFile::getInstance()->addTotalAdShowNum();
    gtuser2::GTUser::getInstance()->hasDisplayPlacement(_currentPageName, unit.getAdType() == AdType_Native_Gorvan,
                                                        unit.getAdId());
}

void AdFullScreenFrontEnd::countClick() const {
    auto* file = GorvanFile::getInstance();
    const int level = GorvanUserData::getInstance()->getCurLevel();
    file->setLevelAdClick(level, file->getLevelAdClick(level) + 1);
    GorvanTool::getInstance()->setStartTime(kSinceClick);
    gtuser2::GTUser::getInstance()->clickPlacement(_currentPageName);
}

bool AdFullScreenFrontEnd::countValidClick() const {
    const bool isValid = GorvanTool::getInstance()->getIntervalTimeForStart(kSinceClick) >= kValidClickSeconds;
    if (isValid)
        GorvanFile::getInstance()->addTotalInterstitialAdValidClickNum();
    return isValid;
}

void AdFullScreenFrontEnd::tellGameAdOpened() const {
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        game->gorvanInterstitialAdOpen();
}

void AdFullScreenFrontEnd::tellGameAdClosed() const {
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        game->gorvanInterstitialAdClose();
}

} // namespace ad
