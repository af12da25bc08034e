/*
 * Carries a unit through its shows: the request to the platform, the reports of showing, clicking,
 * reward and closing, and the time-out when a report stays away. What belongs to a single show
 * lives in a Show object, whose take methods tell whether a report still counts. A show ends
 * through endShow, through failShow or, when another one starts, through beginShow. The first two
 * stop the timer and uncover the game before they tell the listeners.
 */
#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterOnAdShowEvent.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdClock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace ad {
namespace {

constexpr const char* kShowTimer = "show";

} // namespace

void AdAdapter::show(AdIntersitialShowListener* listener) {
    // Null keeps the listener of an earlier call, which then hears of this show too.
    if (listener)
        _interstitialListener = listener;
    AdPlatformUtils::show(_adId);
}

void AdAdapter::showVideo(AdVideoShowListener* listener) {
    if (listener)
        _videoListener = listener;
    AdPlatformUtils::showVideo(_adId);
}

void AdAdapter::showVideo(Callback onReward, Callback onClose) {
    // The success flag and the message are dropped here, so onClose cannot tell a failure from a
    // normal end.
    const auto onEnd = [onClose = std::move(onClose)](bool, const std::string&) { run(onClose); };
    // Must be in place before the platform is asked: beginShow takes whatever _nextShow holds and
    // otherwise makes a Show without callbacks.
    setNextShow(makeRef<Show>(Show::Caller{.onReward = std::move(onReward), .onEnd = onEnd}));
    AdPlatformUtils::showVideo(_adId);
}

void AdAdapter::beginShow() {
    // The exchange empties _nextShow, so the callbacks of a prepared show serve one show only.
    const RefPtr<Show> next = _nextShow ? std::exchange(_nextShow, nullptr) : makeRef<Show>();
    const RefPtr<Show> last = std::exchange(_show, next);
    next->begin(*last, isAdBidder(_adType) ? AdWorthUtils::getInstance()->findEcpm(_adId) : std::nullopt);
    awaitShowEnd();
    // The last show is closed off only now that _show is the new one, so a callback that turns to
    // this unit meets the new show. The local pointer keeps the old one alive until it has
    // answered.
    last->end();
    last->answer(true, "");
}

// A banner stays, and a house ad, which the game draws itself, always tells of its end.
void AdAdapter::awaitShowEnd() {
    auto* scheduler = Scheduler::getInstance();
    // Until its show is reported, a house ad is timed like the others.
    if (isAdTypeBannerAd(_adType) || (_adType == AdType_Native_Gorvan && _show->isReported()))
        return scheduler->unschedule(this, kShowTimer);
    scheduler->schedule(
        this, kShowTimer, [this](float) { onShowTimeout(); }, Timing::once(_show->getPatience()));
}

void AdAdapter::onReturnToGame() {
    _show->noteReturn();
    if (_show->isOpen())
        awaitShowEnd();
}

void AdAdapter::onShowTimeout() {
    // The same timer covers two waits. After the ad was reported as shown, only its close is
    // missing, so the show ends normally; before that, it has failed.
    if (_show->isReported())
        return endShow();
    // An ad that cannot be shown must not be chosen again.
    sdkCallbackChangeLoadedState2Failed();
    rest();
    failShow("No answer");
    // Comes last, when this unit is already marked as failed and resting.
    if (AdPreloader* preloader = AdPreloader::shared(getAdShowType()))
        preloader->preloadAllAd();
}

void AdAdapter::rest() {
    _restEnd = secondNow() + _nextRestSeconds;
    // Without an impression in between, the rests grow from kFirstRestSeconds to twice, four times
    // and eight times that, up to kLongestRestSeconds.
    _nextRestSeconds = std::min(_nextRestSeconds * 2, kLongestRestSeconds);
}

bool AdAdapter::isResting() const {
    return secondNow() < _restEnd;
}

void AdAdapter::failShow(const std::string& message) {
    const RefPtr<Show> show = _show; // Whoever hears of it may ask for the next one.
    Scheduler::getInstance()->unschedule(this, kShowTimer);
    uncoverGame();
    if (_interstitialListener)
        _interstitialListener->onIntersitialAdShowFailed(message);
    if (_videoListener)
        _videoListener->onVideoAdRewardCanceled(this);
    show->fail(message);
}

// What is reported of an ad that has gone says nothing of the unit, which may have loaded its next one.
void AdAdapter::enterFromShow(State state, AdFlowLogState step) {
    if (!_show->isOver())
        setState(state);
    updateAdFlowState(step);
}

void AdAdapter::sdkCallbackOnAdShow() {
    // Only the first report of a show counts as an impression. A repeat merely starts the wait for
    // the end over, and does nothing once the show is no longer open.
    if (_show->takeShown())
        countImpression();
    else if (_show->isOpen())
        awaitShowEnd(); // It is still there.
}

void AdAdapter::countImpression() {
    // An impression ends the rest and undoes the doubling, so the next failure starts from the
    // shortest rest again.
    _restEnd = 0;
    _nextRestSeconds = kFirstRestSeconds;
    enterFromShow(State::Showing, AdFlowLogState::Shown);
    if (_show->isOpen())
        awaitShowEnd();
    run(_onShow);
    AdWorthLogSender::getInstance()->onAdShow(_adKey);
    _showRecorder->sdkCallbackOnAdShow(_show->getBid());
    if (_interstitialListener)
        _interstitialListener->onIntersitialAdShown(this);
    if (_videoListener)
        _videoListener->onVideoAdShown(this);
    event::AdWorthEventUtils::getInstance()->sendEventsInTimePoint(event::AWESendingTime::adShow);
}

void AdAdapter::sdkCallbackOnAdmobPaidEvent(float value) {
    // Does not look at the current show: the recorder matches the price to the oldest impression
    // that still waits.
    _showRecorder->sdkCallbackOnAdmobPaidEvent(value);
}

void AdAdapter::sdkCallbackOnAdClicked() {
    run(_onClicked);
    AdWorthLogSender::getInstance()->onAdClicked(_adKey);
    kivAnalytics::KivGoogleAnalytics::getInstance()->onAdClicked(_adKey);
    GorvanAdStatistics::getInstance()->sendAdVipUser();
    if (isAdTypeBannerAd(_adType))
        GorvanFile::getInstance()->addTotalBannerAdClickNum();
    if (_interstitialListener)
        _interstitialListener->onIntersitialAdClicked(this);
    if (_videoListener)
        _videoListener->onVideoAdClicked(this);
}

void AdAdapter::sdkCallbackOnAdClosed() {
    // A banner closes what a click has opened, as often as it is clicked.
    if (isAdTypeBannerAd(_adType) || _show->takeClosed())
        endShow();
}

void AdAdapter::endShow() {
    const RefPtr<Show> show = _show; // As above.
    Scheduler::getInstance()->unschedule(this, kShowTimer);
    // Ended before anybody is told, so listeners already find this show over.
    show->end();
    enter(State::Closed, AdFlowLogState::Closed);
    uncoverGame(); // First, for the next ad may cover it again.
    run(_onClosed);
    if (_interstitialListener)
        _interstitialListener->onIntersitialAdClosed(this);
    if (_videoListener)
        _videoListener->onVideoAdClosed(this);
    show->answer(true, "");
}

void AdAdapter::uncoverGame() const {
    AdUtils* ads = AdUtils::shared();
    if (!ads->getBannerAdUtils()->isBannerVisible())
        ads->getBannerAdUtils()->_setShow();
    // endShow and failShow both pass through here, so the mark is taken away however an app-open
    // ad ends.
    if (_adType == AdType_AppOpenAds_Admob)
        ads->setAppOpenAdsShowing(false);
}

void AdAdapter::sdkCallbackOnAdVideoAdRewardGot() {
    const RefPtr<Show> show = _show;
    // Keeps a refused reward report from paying or telling the listener.
    if (!show->takeReward())
        return;
    // State and log count the reward as the close, but the Show is not ended here and its timer
    // runs on.
    enterFromShow(State::Closed, AdFlowLogState::Closed);
    run(_onClosed);
    if (_videoListener)
        _videoListener->onVideoAdRewardGot(this);
    show->payReward();
}

} // namespace ad
