#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderTwoRound.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdClock.h"

using namespace engine;

namespace ad {
namespace {

constexpr const char* kCheckTimer = "second_round_check_scheduler";
constexpr float kCheckInterval = 1;
constexpr int kLongestServerBidWait = 30;

} // namespace

void AdPreloaderTwoRound::_preloadAll() {
    _isSecondRound = false;
    _roundStartTime = secondNow();
    _separateRounds();
    if (startEverything())
        Scheduler::getInstance()->schedule(
            this, kCheckTimer, [this](float) { _prepareSecondRound(); }, Timing::every(kCheckInterval));
}

void AdPreloaderTwoRound::_separateRounds() {
    for (const std::string& platform : _secondRoundPlatforms)
        _secondRoundBidders.insert(_bidders.extract(platform));
}

void AdPreloaderTwoRound::_prepareSecondRound() {
    if (_isAnyRequesting(_bidders) || !_isAllPoolPreloadFinish())
        return;
    if (AdServerBidPreloader::getInstance()->isFirstServerBidAfterShowCompleted(_format) ||
        secondNow() - _roundStartTime >= kLongestServerBidWait) {
        Scheduler::getInstance()->unschedule(this, kCheckTimer);
        _startSecondRound();
    }
}

void AdPreloaderTwoRound::_startSecondRound() {
    _isSecondRound = true;
    const float floor = getNowMaxPriceAd().price;
    for (const auto& [platform, list] : _secondRoundBidders)
        for (AdBidder* bidder : list)
            _requestPrice(bidder, floor);
    // Where nobody could be asked, no answer will lead to the auction.
    _prepareAuction();
}

void AdPreloaderTwoRound::_cbPoolPreloadFinished(const AdPool&) {
    if (_isSecondRound)
        _prepareAuction();
    else
        reportWhenPoolsAreDone();
}

void AdPreloaderTwoRound::_cbBidderRequestFinished(const AdBidder&) {
    if (_isSecondRound)
        _prepareAuction();
    else
        reportWhenBiddersAreDone();
}

void AdPreloaderTwoRound::_prepareAuction() const {
    if (!_isAnyRequesting(_secondRoundBidders))
        _auction->doAuction();
}

} // namespace ad
