/*
 * Carries an ad unit through its requests. A preload notes who asked and when, starts the time-out
 * and calls the Java side through AdPlatformUtils; the sdkCallback methods later bring the answer,
 * move the state, log the step and tell the listeners. The list of waiting listeners links the two
 * halves: beginRequest fills it and tellOutcome empties it. Expiry has no timer and is noticed
 * only when isReady or isExpired is called.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/GBidRequestIdentifierGenerator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterBanner.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterGorvan.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterOnAdShowEvent.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdClock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

using namespace engine;

namespace ad {
namespace {

// In seconds, counted from the request and not from the report that loading has started.
constexpr float kRequestTimeout = 45;
// How long a loaded ad may be used: one loaded at second 100 expires at second 1300.
constexpr int kLifeSeconds = 1200;

/// The pool that follows up a server bid tells the network which bid that was.
bool isBoundToServerBids(const std::string& platform) {
    // Just one pool qualifies at a time: with _useSpecialBind set, "admob" no longer does.
    return platform == (AdConfig::_useSpecialBind ? "admob_bidding_bind" : "admob");
}

} // namespace

AdAdapter* AdAdapter::create(AdType kind, const std::string& adId, const std::string& adKey,
                             const std::string& platform) {
    if (isAdTypeBannerAd(kind))
        return engine::create<AdAdapterBanner>(kind, adId, adKey, platform);
    // Needs a test by kind, because its format is that of any interstitial.
    if (kind == AdType_Native_Gorvan)
        return engine::create<AdAdapterGorvan>(kind, adId, adKey, platform);
    return engine::create<AdAdapter>(kind, adId, adKey, platform);
}

bool AdAdapter::init(AdType kind, const std::string& adId, const std::string& adKey, const std::string& platform) {
    _adType = kind;
    _adId = adId;
    _adKey = adKey;
    _platform = platform;
    _state = State::Inited;
    // Comes after the fields are set, since announce passes the key, id and kind on. It is
    // virtual, so a derived class may announce itself differently.
    announce();
    _showRecorder = makeRef<AdAdapterOnAdShowEvent>(adId, kind);
    // What a network shows unasked needs a show too, which nobody waits for.
    _show = makeRef<Show>();
    _show->fail("");
    return true;
}

void AdAdapter::announce() {
    AdPlatformUtils::init(_adKey, _adId, _adType);
}

std::string AdAdapter::getStateString() const {
    // Indexed by the number of the state, so the names must keep the order of State: 4 gives
    // "LoadSuccessed".
    static constexpr std::array kNames{"Initing",       "Inited",     "Loading", "LoadingDelayed",
                                       "LoadSuccessed", "LoadFailed", "Showing", "Expired",
                                       "Closed",        "Paused",     "Hide",    "Unavailable"};
    const auto index = static_cast<std::size_t>(_state);
    return index < kNames.size() ? kNames[index] : "";
}

// Reckons back from the current time by the seconds elapsed: at 1000000, a request made 30 seconds
// ago gives 999970. A unit never requested gives 0.
int AdAdapter::getRequestStartTime() const {
    return _requestedAt == 0 ? 0 : static_cast<int>(GorvanTool::getCurTimeSec()) - getRequestTime();
}

int AdAdapter::getRequestTime() const {
    return _requestedAt == 0 ? 0 : secondNow() - _requestedAt;
}

void AdAdapter::updateAdFlowState(AdFlowLogState state) const {
    AdFlowLogHandle::share(getAdShowType())->addAdStateInfo(_adKey, _adType, state);
}

void AdAdapter::enter(State state, AdFlowLogState step) {
    _state = state;
    updateAdFlowState(step);
}

// Most kinds only have to be out of their rest. Smaato banners and Pangle kinds that don't bid
// also need a known country and a price above 0 for their key.
bool AdAdapter::isCanLoad() const {
    const bool servesSomeCountries =
        _adType == AdType_Banner_Smaato || (isAdTypePangleAd(_adType) && !isAdBidder(_adType));
    auto* worth = AdWorthUtils::getInstance();
    return !isResting() &&
           (!servesSomeCountries || (!worth->getUserCountry().empty() && worth->getEcpmForAdKey(_adKey) > 0));
}

bool AdAdapter::isReady() {
    // Called for its side effect: a loaded ad that is too old turns Expired here and then fails
    // the test below.
    isExpired();
    return _state == State::LoadSuccessed && !isResting();
}

bool AdAdapter::isExpired() {
    // A load time of 0 means that nothing has been loaded, so age can't expire such a unit.
    if (_loadTime != 0 && secondNow() - _loadTime >= kLifeSeconds) {
        _state = State::Expired;
        if (_preloadListener)
            _preloadListener->onExpired(this);
    }
    return _state == State::Expired;
}

void AdAdapter::preload(AdPreloadListener* listener) {
    // Comes before the call to the platform, so that even an immediate report finds its listener
    // waiting.
    beginRequest(listener);
    const std::string identifier =
        isBoundToServerBids(_platform) ? GBidRequestIdentifierGenerator::getPoolIDentifier(getAdShowType()) : "";
    // Without a bid to refer to, the request goes out plain.
    if (identifier.empty())
        AdPlatformUtils::preload(_adId);
    else
        AdPlatformUtils::preload(_adId, identifier);
}

void AdAdapter::preload(AdPreloadListener* listener, const std::string& payload) {
    beginRequest(listener);
    AdPlatformUtils::preload(_adId, payload);
}

void AdAdapter::beginRequest(AdPreloadListener* listener) {
    if (listener)
        _preloadListener = listener;
    // Drops the listener's earlier entry, so one that asks twice is told once. After requests by
    // A, B and A again, the list holds B, then A.
    std::erase_if(_waiting, [this](const auto& each) { return each.get() == _preloadListener.get(); });
    _waiting.push_back(_preloadListener);
    _requestedAt = secondNow();
    scheduleRequestTimeoutChecker();
}

void AdAdapter::tellOutcome(void (AdPreloadListener::*outcome)(AdAdapter*)) {
    // Emptied before anyone is told: a listener that asks again from its callback joins a fresh
    // list for the next outcome and doesn't disturb this loop.
    auto listeners = std::exchange(_waiting, {});
    // What comes late or unasked goes to the one who asked last.
    if (listeners.empty())
        listeners.push_back(_preloadListener);
    for (const auto& listener : listeners)
        if (listener)
            std::invoke(outcome, listener.get(), this);
}

void AdAdapter::scheduleRequestTimeoutChecker() {
    Scheduler::getInstance()->schedule(this, &AdAdapter::onRequestTimeout, Timing::once(kRequestTimeout));
}

void AdAdapter::unscheduleRequestTimeoutChecker() {
    Scheduler::getInstance()->unschedule(this, &AdAdapter::onRequestTimeout);
}

// Sets the state first, so whoever is told already sees LoadFailed. The waiting list is empty
// afterwards; should the ad still arrive, sdkCallbackOnAdLoaded makes the unit ready and tells the
// last listener.
void AdAdapter::onRequestTimeout(float) {
    nativeAdRequestTimeout();
    run(_onTimeout);
    tellOutcome(&AdPreloadListener::onLoadTimeout);
}

void AdAdapter::nativeAdShow() const {
    AdPlatformUtils::nativeAdShow(_adId);
}

void AdAdapter::nativeAdClicked() const {
    AdPlatformUtils::nativeAdClicked(_adId);
}

void AdAdapter::nativeAdClosed() const {
    AdPlatformUtils::nativeAdClosed(_adId);
}

void AdAdapter::nativeAdChoiceClicked() const {
    AdPlatformUtils::nativeAdChoiceClicked(_adId);
}

void AdAdapter::sdkCallbackOnAdStartLoading() {
    enter(State::Loading, AdFlowLogState::Loading);
    run(_onStartLoad);
}

// The time-out ends before the listener hears of the result: it may ask again at once, and that request needs its own.
void AdAdapter::sdkCallbackOnAdLoaded() {
    enter(State::LoadSuccessed, AdFlowLogState::Loaded);
    // Must be renewed before the listeners are told: if one calls isReady, an old time from 1300
    // seconds ago would turn the fresh ad Expired.
    _loadTime = secondNow();
    unscheduleRequestTimeoutChecker();
    tellOutcome(&AdPreloadListener::onLoadSuccess);
    run(_onLoaded);
    AdWorthLogSender::getInstance()->onAdLoadSuccessed(_adKey);
}

// The flag and message go only to the worth log; listeners learn just that the load failed.
void AdAdapter::sdkCallbackOnAdLoadError(bool flag, const std::string& message) {
    enter(State::LoadFailed, AdFlowLogState::LoadFailed);
    unscheduleRequestTimeoutChecker();
    tellOutcome(&AdPreloadListener::onLoadFail);
    run(_onLoadFailed);
    AdWorthLogSender::getInstance()->onAdLoadFailed(_adKey, flag, message);
}

// Changes the state and the flow log only; no listener or registered callback hears of it.
void AdAdapter::sdkCallbackChangeLoadedState2Failed() {
    enter(State::LoadFailed, AdFlowLogState::LoadFailed);
}

// The state and the waiting list stay as they are, so the listeners still hear the final report.
void AdAdapter::sdkCallbackOnSdkAdContinue() {
    unscheduleRequestTimeoutChecker();
    run(_onLoadFailed);
}

} // namespace ad
