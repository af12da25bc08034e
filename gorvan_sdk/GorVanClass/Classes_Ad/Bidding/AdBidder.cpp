/*
 * Takes one ad unit through a bid: asking for a price, hearing the auction's verdict and loading
 * the ad. `_state` decides what may come next. The waits for a price and for an ad work alike: a
 * timer starts along with the state, and either the answer stops it in `endWait`, or the timeout
 * calls `hangUp` and tells whoever is waiting. A hung-up bidder can still take a late answer until
 * `afterHangUp120SCallback` returns it to INIT.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"

#include "engine/base/Scheduler.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdClock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

#include <utility>

using namespace engine;
using kivAnalytics::KivGoogleAnalytics;

namespace ad {
namespace {

using enum AdBidderState;

constexpr float kPriceTimeout = 40;
constexpr float kLoadTimeout = 40;
// This value sets the wait after a timeout, whatever number the name of `afterHangUp120SCallback`
// carries.
constexpr float kHangUpSeconds = 100;

} // namespace

std::string AdBidder::getStateString() const {
    // Indexed by the number of the state, so the order has to follow that of the enum.
    static constexpr std::array kNames{"",
                                       "INIT",
                                       "REQUETING_PRICE",
                                       "PRICE_READY",
                                       "AUCTION_WIN",
                                       "AUCTION_LOSS",
                                       "PRELOADING_AD",
                                       "AD_READY",
                                       "PRELOAD_ERROR",
                                       "REQUEST_PRICE_ERROR",
                                       "HANG_UP"};
    // Callers outside this repository set states of their own.
    const auto number = static_cast<std::size_t>(_state);
    return number < kNames.size() ? kNames[number] : "";
}

void AdBidder::setStatisticPrice(float price) {
    _statisticPrice = isAdTypeFacebookAd(_unit->getAdType()) ? AdAuction::getStatisticPrice(price) : price;
}

bool AdBidder::isCanRequestPrice() const {
    if (_unit->isResting())
        return false;
    // The listed states have a query, a price or an ad under way, which a new request would
    // overwrite. After a loss or an error the bidder may ask again.
    switch (_state) {
    case REQUETING_PRICE:
    case PRICE_READY:
    case AUCTION_WIN:
    case PRELOADING_AD:
    case AD_READY:
    case HANG_UP: return false;
    default: return true;
    }
}

void AdBidder::requestPrice(std::function<void()> callback, float floor) {
    // A refused request drops the callback without running it.
    if (!isCanRequestPrice())
        return;
    _noticePrice = _statisticPrice = 0;
    _requestTime = secondNow();
    _priceCallback = std::move(callback);
    // State and timer are in place before the query goes out, so that even an answer given during
    // that call would find them.
    _state = REQUETING_PRICE;
    Scheduler::getInstance()->schedule(this, &AdBidder::queryPriceTimeOutCheckCallback, Timing::once(kPriceTimeout));
    updateAdFlowState(AdFlowLogState::PriceRequested);
    AdPlatformUtils::bidQueryPrice(_unit->getAdId(), floor);
}

int AdBidder::getRequestPriceTime() const {
    return _requestTime == 0 ? 0 : secondNow() - _requestTime;
}

void AdBidder::nativeCallbackOnPriceReady(float price) {
    if (!isPrice(price))
        price = 0;
    // With a default eCPM of 2, a price of 2.5 leads to PRICE_READY, while 1.5 is refused and
    // leads back to INIT. What is no price counts as 0 and ends in REQUEST_PRICE_ERROR.
    AdBidderState next = PRICE_READY;
    _price = price;
    if (!(price > 0))
        next = refusePrice(AdFlowLogState::PriceError, REQUEST_PRICE_ERROR);
    else if (price < AdWorthUtils::getInstance()->getBidderDefaultEcpm(_unit->getAdId()))
        next = refusePrice(AdFlowLogState::Reset, INIT);
    else
        updateAdFlowState(AdFlowLogState::PriceReady);
    // Uses the local value, which `refusePrice` does not touch: after a refused 1.5, `_price` is 0
    // but `_lastPrice` is 1.5.
    _lastPrice = price;
    logAnswerTime(true);
    setStatisticPrice(price);
    endPriceQuery(next);
}

AdBidderState AdBidder::refusePrice(AdFlowLogState step, AdBidderState next) {
    _price = _noticePrice = 0;
    updateAdFlowState(step);
    notifyLoss();
    return next;
}

void AdBidder::nativeCallbackOnGotEncryptCPM(const std::string& pricePoint) {
    // This answer is a price point instead of a number; its price is looked up, and from there on
    // it is treated like any other bid.
    _encryptedPricePoint = pricePoint;
    nativeCallbackOnPriceReady(AdWorthUtils::getInstance()->getAmazonPrice(pricePoint));
}

void AdBidder::nativeCallbackOnPriceError(const std::string&) {
    updateAdFlowState(AdFlowLogState::PriceError);
    _price = _lastPrice = 0;
    logAnswerTime(false);
    endPriceQuery(REQUEST_PRICE_ERROR);
}

void AdBidder::logAnswerTime(bool answered) const {
    AdFlowLogHandle::share(getAdShowType())
        ->addRequestPriceRequestTime(getPlatform(), _unit->getAdId(), getRequestPriceTime(), answered);
}

void AdBidder::endPriceQuery(AdBidderState next) {
    // A late answer still moves the bidder to `next`, but does not run the callback, which the
    // price timeout has run already.
    if (endWait(next, &AdBidder::queryPriceTimeOutCheckCallback, AdFlowLogState::LatePrice))
        runPriceCallback();
}

void AdBidder::queryPriceTimeOutCheckCallback(float) {
    _price = 0;
    hangUp(AdFlowLogState::PriceTimeout);
    logAnswerTime(false);
    runPriceCallback();
}

// A copy: the callback may ask for the next price. It is kept, so that a price which comes after the hang-up still
// leads to an auction.
void AdBidder::runPriceCallback() const {
    if (const auto callback = _priceCallback)
        callback();
}

bool AdBidder::endWait(AdBidderState next, TimeoutCheck check, AdFlowLogState lateStep) {
    // The old state tells which timer is pending. A price that comes after 45 seconds finds
    // HANG_UP, set at 40; were the hang-up timer left running, it would fire at 140 and wipe out
    // the new price.
    const bool isLate = std::exchange(_state, next) == HANG_UP;
    if (isLate)
        updateAdFlowState(lateStep);
    Scheduler::getInstance()->unschedule(this, isLate ? &AdBidder::afterHangUp120SCallback : check);
    return !isLate;
}

void AdBidder::hangUp(AdFlowLogState step) {
    _state = HANG_UP;
    updateAdFlowState(step);
    Scheduler::getInstance()->schedule(this, &AdBidder::afterHangUp120SCallback, Timing::once(kHangUpSeconds));
}

void AdBidder::afterHangUp120SCallback(float) {
    _price = 0;
    // HANG_UP blocks new price requests, so without this step a bidder that gets no answer would
    // stay out of later rounds.
    _state = INIT;
    updateAdFlowState(AdFlowLogState::Reset);
    AdPlatformUtils::destructCallback(_unit->getAdId());
}

void AdBidder::auctionLoss(float price) {
    // Set first, because `notifyLoss` passes it on.
    _noticePrice = price;
    notifyLoss();
}

void AdBidder::notifyWin() {
    _state = AUCTION_WIN;
    AdPlatformUtils::bidNotifyWin(_unit->getAdId(), _noticePrice);
}

void AdBidder::notifyLoss() {
    // Only a bidder with a standing price can lose, so a second call does not report the loss
    // again.
    if (_state != PRICE_READY)
        return;
    _state = AUCTION_LOSS;
    AdPlatformUtils::bidNotifyLoss(_unit->getAdId(), _noticePrice);
}

void AdBidder::preloadAd(AdPreloadListener* listener) {
    // The wait is set up before the load starts, so that an early answer finds the state, the
    // listener and the timer.
    awaitLoad(listener, kLoadTimeout);
    _unit->preload(this);
}

void AdBidder::awaitLoad(AdPreloadListener* listener, float timeoutSeconds) {
    _state = PRELOADING_AD;
    _preloadListener = listener;
    Scheduler::getInstance()->schedule(this, &AdBidder::preloadTimeOutCheckCallback, Timing::once(timeoutSeconds));
}

void AdBidder::handleLoadCallBack(bool loaded) {
    _sendRequestTime(loaded);
    sendTestFirebaseEventPreload(loaded);
    // The state is set before the listener is told, because `AdAuction` reads it in its callback.
    // A late ad still becomes AD_READY, but the listener is not called a second time.
    const bool isInTime =
        endWait(loaded ? AD_READY : PRELOAD_ERROR, &AdBidder::preloadTimeOutCheckCallback, AdFlowLogState::LateLoad);
    if (isInTime && _preloadListener)
        _preloadListener->onAdBidderPreloadFinish();
}

void AdBidder::preloadTimeOutCheckCallback(float) {
    hangUp(AdFlowLogState::LoadTimeout);
    _sendRequestTime(false);
    if (_preloadListener)
        _preloadListener->onAdBidderPreloadFinish();
}

void AdBidder::_sendRequestTime(bool loaded) const {
    const AdPreloader* preloader = AdPreloader::shared(getAdShowType());
    const int priority = AdWorthStatistic::getInstance()->getPriority(_unit->getAdId());
    // The platform's name is itself a key. Priority 3, a request time of 2 and a loaded ad give
    // "3:2_1;" under it; a failure ends in "_0;".
    const KivGoogleAnalytics::TextProperties properties{
        {"type", "bid_preload"},
        {"adShowType", getAdshowTypeString(getAdShowType())},
        {"time_req_start", std::to_string(_unit->getRequestStartTime())},
        {getPlatform(), format("%d:%d_%d;", priority, _unit->getRequestTime(), loaded)},
        {"other_idx", preloader ? preloader->getOtherIdx() : ""},
    };
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent("RequestTime", properties);
}

void AdBidder::sendTestFirebaseEventPreload(bool loaded) const {
    if (getPlatform() != "admob")
        return;
    // The price sent is the statistic one, which `setStatisticPrice` may have rounded to a price
    // point.
    const Json::Object properties{
        {"ad_id", _unit->getAdId()}, {"ad_type", static_cast<int>(_unit->getAdType())}, {"price", _statisticPrice}};
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent(loaded ? "ABLoadingSuccess" : "ABLoadingFailure",
                                                            properties);
}

} // namespace ad
