#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFullScreenFrontEnd.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/KivMusic.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <utility>

using namespace engine;

namespace ad {
namespace {

constexpr const char* kSinceClick = "StatisticsAdClickedTimeSec";
constexpr int kValidClickSeconds = 5;
/// Of running game: behind a full-screen ad that has come up, it stands still.
constexpr float kAnswerSeconds = 10;

} // namespace

void AdFullScreenFrontEnd::countRequest(const std::string& page) {
    _currentPageName = page;
    gtuser2::GTUser::getInstance()->shouldDisplayPlacement(page);
}

void AdFullScreenFrontEnd::countClick(const AdAdapter* unit) {
    auto* file = GorvanFile::getInstance();
    const int level = GorvanUserData::getInstance()->getCurLevel();
    file->setLevelAdClick(level, file->getLevelAdClick(level) + 1);
    GorvanTool::getInstance()->setStartTime(kSinceClick);
    gtuser2::GTUser::getInstance()->clickPlacement(_shows[unit].page);
}

bool AdFullScreenFrontEnd::countValidClick() const {
    const bool isValid = GorvanTool::getInstance()->getIntervalTimeForStart(kSinceClick) >= kValidClickSeconds;
    if (isValid)
        GorvanFile::getInstance()->addTotalInterstitialAdValidClickNum();
    return isValid;
}

void AdFullScreenFrontEnd::tellGameAdClosed() const {
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        game->gorvanInterstitialAdClose();
}

void AdFullScreenFrontEnd::setShowing(bool showing) {
    _isShowing = showing;
    if (_format == AdShowType::Video)
        AdUtils::shared()->setAdShowingVideo(showing);
    else
        AdUtils::shared()->setAdShowing(showing);
}

void AdFullScreenFrontEnd::beginShow(AdAdapter* unit, Show show) {
    const Show before = std::exchange(_shows[unit], std::move(show));
    _lastUnit = unit;
    setShowing(true);
    Scheduler::getInstance()->schedule(
        this, "answer", [this](float) { giveUpWaiting(); }, Timing::once(kAnswerSeconds));
    // A unit that can show its next ad has taken the last one away, whether or not the network has said so.
    if (before.onEnd)
        before.onEnd(true, "");
}

void AdFullScreenFrontEnd::giveUpWaiting() {
    if (!_isShowing || _openUnit == _lastUnit)
        return;
    // An ad that cannot be shown must not be chosen again.
    _lastUnit->sdkCallbackChangeLoadedState2Failed();
    _lastUnit->failShow("No answer");
    _preloader->preloadAllAd();
}

void AdFullScreenFrontEnd::openShow(const AdAdapter* unit) {
    const std::string& page = _shows[unit].page;
    _openUnit = unit;
    GorvanAdStatistics::getInstance()->sendAdPositionShow(page);
    GorvanTool::getInstance()->resetStartTime(kSinceClick);
    GorvanFile::getInstance()->addTotalAdShowNum();
    gtuser2::GTUser::getInstance()->hasDisplayPlacement(page, unit->getAdType() == AdType_Native_Gorvan,
                                                        unit->getAdId());
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        game->gorvanInterstitialAdOpen();
    AdServerBidPreloader::getInstance()->notifyAdShow(_format);
    gorvan::KivMusic::getInstance()->onAdShowStart();
}

// The callbacks are taken out before they are called, for they may start the next show.
void AdFullScreenFrontEnd::rewardShow(const AdAdapter* unit) {
    if (unit == _lastUnit)
        setShowing(false);
    if (const auto onReward = std::exchange(_shows[unit].onReward, nullptr))
        onReward();
}

void AdFullScreenFrontEnd::endShow(const AdAdapter* unit, bool shown, const std::string& message) {
    if (unit == _lastUnit)
        setShowing(false);
    if (unit == _openUnit)
        _openUnit = nullptr;
    if (const auto onEnd = std::exchange(_shows[unit].onEnd, nullptr))
        onEnd(shown, message);
}

void AdFullScreenFrontEnd::failShow(const std::string& message) {
    AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
    _shows[_lastUnit].onReward = nullptr;
    endShow(_lastUnit, false, message);
}

void AdFullScreenFrontEnd::dropCallbacks() {
    for (auto& [unit, show] : _shows)
        show = {.page = show.page};
}

} // namespace ad
