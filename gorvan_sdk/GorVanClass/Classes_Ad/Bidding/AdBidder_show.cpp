/*
 * Shows a bidder's loaded ad and passes the unit's reports on to the front end. Each show method
 * sends the win notice, remembers the caller's listener for that format and gives the unit this
 * bidder as its own listener. The reports come back through the callbacks here and leave by
 * `relay`, which also returns the state to INIT. After a shown report the hook `notifyShow` runs
 * last.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"

namespace ad {

bool AdBidder::isCanShow() const {
    // The unit is asked as well, so an expired ad is refused even while the state still says
    // AD_READY.
    return _state == AdBidderState::AD_READY && !_unit->isExpired();
}

void AdBidder::showAd(AdIntersitialShowListener* listener) {
    // The notice must go first, since the shown report clears `_noticePrice`, which
    // AdServerBidGoogle puts into its win notice. The listener is set before the unit is called,
    // so that even a report made during the call finds it.
    notifyWin();
    _interstitialListener = listener;
    _unit->show(this);
}

void AdBidder::showVideo(AdVideoShowListener* listener) {
    notifyWin();
    _videoListener = listener;
    _unit->showVideo(this);
}

void AdBidder::showBanner(AdBannerShowListener* listener) {
    notifyWin();
    _bannerListener = listener;
    _unit->showBanner(this);
}

/// Whatever happens to the shown ad, the bidder is free for its next bid.
template <class Listener, class Report, class Argument>
void AdBidder::relay(const engine::WeakPtr<Listener>& listener, Report report, const Argument& argument) {
    _state = AdBidderState::INIT;
    if (listener)
        std::invoke(report, listener.get(), argument);
}

void AdBidder::onIntersitialAdShown(AdAdapter* unit) {
    // Cleared before the relay, so a listener that reads `getLastPrice` in its callback gets 0;
    // `_price` keeps its value.
    _lastPrice = _noticePrice = 0;
    relay(_interstitialListener, &AdIntersitialShowListener::onIntersitialAdShown, unit);
    notifyShow();
}

void AdBidder::onIntersitialAdShowFailed(const std::string& message) {
    _noticePrice = 0;
    relay(_interstitialListener, &AdIntersitialShowListener::onIntersitialAdShowFailed, message);
}

void AdBidder::onIntersitialAdClosed(AdAdapter* unit) {
    relay(_interstitialListener, &AdIntersitialShowListener::onIntersitialAdClosed, unit);
}

void AdBidder::onIntersitialAdClicked(AdAdapter* unit) {
    relay(_interstitialListener, &AdIntersitialShowListener::onIntersitialAdClicked, unit);
}

void AdBidder::onVideoAdShown(AdAdapter* unit) {
    _lastPrice = _noticePrice = 0;
    relay(_videoListener, &AdVideoShowListener::onVideoAdShown, unit);
    notifyShow();
}

void AdBidder::onVideoAdRewardGot(AdAdapter* unit) {
    relay(_videoListener, &AdVideoShowListener::onVideoAdRewardGot, unit);
}

void AdBidder::onVideoAdRewardCanceled(AdAdapter* unit) {
    relay(_videoListener, &AdVideoShowListener::onVideoAdRewardCanceled, unit);
}

void AdBidder::onVideoAdClosed(AdAdapter* unit) {
    relay(_videoListener, &AdVideoShowListener::onVideoAdClosed, unit);
}

void AdBidder::onVideoAdClicked(AdAdapter* unit) {
    relay(_videoListener, &AdVideoShowListener::onVideoAdClicked, unit);
}

void AdBidder::onBannerAdShown(AdAdapter* unit) {
    _lastPrice = 0;
    relay(_bannerListener, &AdBannerShowListener::onBannerAdShown, unit);
    notifyShow();
}

void AdBidder::onBannerAdShowFailed(const std::string& message) {
    relay(_bannerListener, &AdBannerShowListener::onBannerAdShowFailed, message);
}

void AdBidder::onBannerAdClicked(AdAdapter* unit) {
    relay(_bannerListener, &AdBannerShowListener::onBannerAdClicked, unit);
}

} // namespace ad
