/*
 * Puts a banner on screen and replaces it on a timer. `init` must run first, because before it
 * there is no page to take a banner from. The first banner comes through `onBannerAdReadyToShow`,
 * later ones through `onRefreshTimer`, and both paths meet in `_showBanner`, which remembers the
 * adapter in `_currentBanner` and sets the timer to the configured interval. Two flags decide
 * visibility: one holds the game's wish, the other the leave given by ads that cover the screen.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsBanner.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdPage.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <utility>

using namespace engine;
using kivAnalytics::KivGoogleAnalytics;

namespace ad {
namespace {

constexpr const char* kPage = "banner";
constexpr const char* kRefreshTimer = "adutils_banner_auto_check_refresh";

} // namespace

void AdUtilsBanner::init(const Json& section, int refreshSeconds) {
    _bannerRefreshTime = refreshSeconds;
    readSection(section);
    QZASSERT(_pages.size() == 1 && bannerPage(), "Banner的page应该只有一个，且名字为banner");
    // The flag may have been set before there were bidders to mark, so it is applied again now.
    setRefreshFacebook(_isRefreshFacebook);
    // An ad may be loaded already, so the first show is tried at once. This also starts the timer
    // if nothing can be shown yet.
    onBannerAdReadyToShow();
}

AdPage* AdUtilsBanner::bannerPage() const {
    return findPage(kPage);
}

float AdUtilsBanner::getMaxReadyPrice(const std::string&) const {
    return AdFrontEnd::getMaxReadyPrice(kPage);
}

void AdUtilsBanner::setRefreshFacebook(bool refresh) {
    _isRefreshFacebook = refresh;
    if (const auto found = _bidders.find("facebook"); found != _bidders.end())
        for (AdBidder* bidder : found->second)
            bidder->setOnlyWithinLevel(!refresh);
}

// The wish is stored even when nothing can be shown now, so that `_setShow` or the next refresh
// can act on it.
void AdUtilsBanner::visibleShow() {
    _isVisibleWanted = true;
    if (_currentBanner && _isShowAllowed && !isStoppedByPauseRule() && !isStoppedByPreloadRule())
        _currentBanner->visibleShow();
}

void AdUtilsBanner::visibleHide() {
    _isVisibleWanted = false;
    if (_currentBanner)
        _currentBanner->visibleHide();
}

void AdUtilsBanner::_setShow() {
    _isShowAllowed = true;
    if (_currentBanner && _isVisibleWanted)
        _currentBanner->visibleShow();
}

// Leaves the game's wish alone. If the game calls `visibleHide` while the screen is covered, the
// later `_setShow` keeps the banner hidden.
void AdUtilsBanner::_setHide() {
    _isShowAllowed = false;
    if (_currentBanner)
        _currentBanner->visibleHide();
}

void AdUtilsBanner::onBannerAdReadyToShow() {
    if (_isFirstShowPending && isBannerVisible() && passesConditions(bannerPage()))
        showFirstBanner();
    // Has an effect only if no timer runs. With a configured interval of 30, a successful first
    // show has already started one of 30 seconds, and this call changes nothing. Without a banner
    // the timer runs at the default 50 until the first show resets it to 30.
    setScheduleAutoRefresh(kDefaultRefreshSeconds);
}

void AdUtilsBanner::showFirstBanner() {
    _sendOnAdShouldShow();
    const AdBiddable ad = bannerPage()->getMaxPriceBiddable();
    // The first show stays pending, so the next ready call or timer tick tries again.
    if (!ad.getAdapter())
        return reportShowFailed("no_loaded");
    _showBanner(ad);
    _isFirstShowPending = false;
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        game->bannerFirstShowCallback();
}

void AdUtilsBanner::setScheduleAutoRefresh(int seconds) {
    if (Scheduler::getInstance()->isScheduled(this, kRefreshTimer))
        return;
    Scheduler::getInstance()->schedule(
        this, kRefreshTimer, [this](float) { onRefreshTimer(); }, Timing::every(static_cast<float>(seconds)));
}

void AdUtilsBanner::resetScheduleAutoRefresh(int seconds) {
    // The pause test stands first: on a paused target the new interval is not remembered, so a
    // later call can still apply it. The stored value starts at -1, so the first reset with a real
    // interval goes through. Repeating the same interval leaves the running timer undisturbed.
    if (Scheduler::getInstance()->isTargetPaused(this) || std::exchange(_lastRefreshInterval, seconds) == seconds)
        return;
    Scheduler::getInstance()->unschedule(this, kRefreshTimer);
    setScheduleAutoRefresh(seconds);
}

void AdUtilsBanner::onRefreshTimer() {
    AdRule::getInstance()->updateGroup();
    if (!bannerPage() || !passesConditions(bannerPage()))
        return;
    // While the banner is hidden no ad is taken from the page; the timer keeps running and asks
    // again on its next tick.
    if (!isBannerVisible())
        return reportShowFailed("banner_set_hide");
    _sendOnAdShouldShow();
    _refreshBanner(bannerPage()->getMaxPriceBiddable());
}

void AdUtilsBanner::_sendOnAdShouldShow() const {
    AdWorthLogSender::getInstance()->onAdShouldShow_Banner();
    KivGoogleAnalytics::getInstance()->onAdShouldShow(KivGoogleAnalytics::kAdBanner, kPage, 0);
}

void AdUtilsBanner::_refreshBanner(const AdBiddable& ad) {
    // The banner on screen stays where it is when there is nothing to replace it.
    if (!ad.getAdapter()) {
        reportShowFailed("no_loaded");
        AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
        return _preloader->preloadAllAd();
    }
    // The page may hand back the adapter that is already showing; that one must not be hidden just
    // before its own show.
    if (_currentBanner && _currentBanner != ad.getAdapter())
        _currentBanner->visibleHide();
    _showBanner(ad);
}

void AdUtilsBanner::_showBanner(const AdBiddable& ad) {
    if (isStoppedByPauseRule() || isStoppedByPreloadRule())
        return;
    const bool isOnline = GorvanPlatform::isNetworkAvailable();
    _currentBanner = ad.getAdapter();
    // Reached from `_levelChangeToSchedule`, which passes the page's answer on untested. The other
    // callers have already turned away an empty one.
    if (!_currentBanner) {
        reportShowFailed(isOnline ? "no_loaded" : "no_network");
        return AdServerBidPreloader::getInstance()->notifyAdShow(_format);
    }
    if (isOnline)
        KivGoogleAnalytics::getInstance()->onInternetOKShouldShowAd(kPage);
    _isFirstShowPending = false;
    // An ad with a bidder is shown through that bidder instead of its adapter. Either way this
    // object is the listener.
    if (AdBidder* bidder = ad.getBidder())
        bidder->showBanner(this);
    else
        _currentBanner->showBanner(this);
    resetScheduleAutoRefresh(_bannerRefreshTime);
}

void AdUtilsBanner::onBannerAdShown(AdAdapter* unit) {
    if (unit)
        _preloader->preloadAllAd();
    AdServerBidPreloader::getInstance()->notifyAdShow(_format);
}

void AdUtilsBanner::onLevelStartCheckIsShowOnlyInLevelReady() {
    if (!bannerPage())
        return;
    if (!isBannerVisible())
        passesConditions(bannerPage());
    else if (Scheduler::getInstance()->isTargetPaused(this))
        _levelChangeToSchedule();
}

void AdUtilsBanner::_levelChangeToSchedule() {
    // Must come before `_showBanner`, whose timer reset does nothing while the target is paused.
    Scheduler::getInstance()->resumeTarget(this);
    AdTimeCountUtils::getInstance()->setFacebookShowTime(false);
    _showBanner(bannerPage()->getMaxPriceBiddable());
}

} // namespace ad
