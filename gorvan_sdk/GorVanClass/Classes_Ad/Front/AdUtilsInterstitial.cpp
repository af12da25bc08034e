/*
 * Takes an interstitial from the request to its close. Every `show` overload ends in the one with
 * a `ResultCallback`, where `findRefusal` either answers at once or lets the show begin.
 * `_showInterstitial` then hands the ad to its bidder or adapter, and the listener methods do the
 * counting, the preloading and the ending of the show as events come back. A show is opened
 * without a unit and tied to one as soon as an ad is found.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsInterstitial.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdPage.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/KivMusic.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <utility>

using kivAnalytics::KivGoogleAnalytics;

namespace ad {
namespace {

using Result = InterstitialShowResult;

// Also the message when another ad is showing or the conditions fail. The code tells them apart: 3
// for a disabled page, 5 for the others.
constexpr const char* kDisabled = "AdPage is disabled";

/// AdMob's own clicks are counted apart, but not those that were bought by bidding.
bool isAdmobWaterfall(AdType kind) {
    return isAdTypeAdmobAd(kind) && !isAdBidder(kind);
}

} // namespace

void AdUtilsInterstitial::show(const std::string& page, std::function<void()> done) {
    show(page, done, done);
}

void AdUtilsInterstitial::show(const std::string& page, std::function<void()> onClosed,
                               std::function<void()> onNotShown) {
    // Just one of the two runs. A refusal or a failed show has `success` false and so goes to
    // `onNotShown`.
    show(page, [onClosed = std::move(onClosed), onNotShown = std::move(onNotShown)](const Result& result) {
        if (const auto& callback = result.success ? onClosed : onNotShown)
            callback();
    });
}

void AdUtilsInterstitial::show(const std::string& page, ResultCallback callback) {
    // A refused request opens no show and is not logged as one that should have shown.
    if (const auto refusal = findRefusal(page)) {
        if (callback)
            callback(*refusal);
        return;
    }
    // Opened before an ad is looked for, because a missing ad is reported through this open show.
    // With nothing loaded, the caller gets false, code 6 and "No loaded".
    beginShow({.page = page, .onEnd = [callback = std::move(callback)](bool shown, const std::string& message) {
                   if (callback)
                       callback({shown, shown ? Result::kShown : Result::kShowFailed, message});
               }});
    AdWorthLogSender::getInstance()->onAdShouldShow_Interstitial();
    KivGoogleAnalytics::getInstance()->onAdShouldShow(KivGoogleAnalytics::kAdInterstitial, page, 0);
    event::AdWorthEventDataUtils::getInstance()->interShouldShow();
    event::AdWorthEventUtils::getInstance()->sendWithInterAdShouldShow();
    // The page exists here, since `findRefusal` has turned unknown names away.
    _showInterstitial(findPage(page)->getMaxPriceBiddable());
}

// The first test that fails decides the code. A disabled page asked for while another ad is
// showing gives 3, not 5. An empty result means that the show may begin.
std::optional<Result> AdUtilsInterstitial::findRefusal(const std::string& page) const {
    if (!AdUtils::shared()->isInitialized())
        return Result{false, Result::kNotInitialized, "AdUtils not initialized"};
    AdRule::getInstance()->updateGroup();
    if (_disabledPages.contains(page))
        return Result{false, Result::kPageDisabled, kDisabled};
    if (AdUtils::shared()->getAdShowing())
        return Result{false, Result::kNotAllowed, kDisabled};
    if (!GorvanTool::isMemorySafe())
        return Result{false, Result::kMemoryNotSafe, "Memory not safe"};
    // Must precede the conditions, which are checked on the page found. An unknown name is
    // asserted and still answered with code 9, so the caller is not left waiting.
    if (!findPage(page)) {
        QZASSERT(false, "AdPage not found");
        return Result{false, Result::kPageNotFound, "AdPage not found"};
    }
    if (!passesConditions(findPage(page)) || isStoppedByPauseRule())
        return Result{false, Result::kNotAllowed, kDisabled};
    if (isStoppedByPreloadRule())
        return Result{false, Result::kNotAllowed, "Ad is stopped by stopPreload"};
    return std::nullopt;
}

void AdUtilsInterstitial::_showInterstitial(const AdBiddable& ad) {
    AdAdapter* unit = ad.getAdapter();
    // There is no unit to report back, so the failure method is called by hand. The show still has
    // no unit, which is why it is found under null; failing it passes the reason to the caller
    // before new loading starts.
    if (!unit) {
        const std::string reason = GorvanPlatform::isNetworkAvailable() ? "No loaded" : "No network";
        reportShowFailed(reason);
        onIntersitialAdShowFailed(reason);
        showOf(nullptr)->fail(reason);
        return _preloader->preloadAllAd();
    }
    // Later events name only the unit, so the show must be tied to it before the ad is started.
    assignShow(unit);
    // An app-open ad takes the banner off the screen; the game's own wish for a banner is kept.
    if (unit->getAdType() == AdType_AppOpenAds_Admob)
        AdUtils::shared()->getBannerAdUtils()->_setHide();
    if (AdBidder* bidder = ad.getBidder())
        bidder->showAd(this);
    else
        unit->show(this);
    event::AdWorthEventUtils::getInstance()->sendWithInterAdShow();
}

// Includes pages switched off by `disableAdPage`, which leaves `_pages` untouched.
std::vector<std::string> AdUtilsInterstitial::getPageNames() const {
    std::vector<std::string> names;
    for (const auto& [name, page] : _pages)
        names.push_back(name);
    return names;
}

void AdUtilsInterstitial::onIntersitialAdShown(AdAdapter* unit) {
    countShow(unit);
    // This kind is left out of the worth event data, but the other steps here apply to it too.
    if (unit->getAdType() != AdType_Native_Gorvan)
        event::AdWorthEventDataUtils::getInstance()->interShow();
    tellGameAdOpened(unit);
    // Written again on close, so the time that remains is that of the ad's end, not of its
    // opening.
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
}

void AdUtilsInterstitial::onIntersitialAdShowFailed(const std::string&) {
    AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
}

void AdUtilsInterstitial::onIntersitialAdClosed(AdAdapter* unit) {
    // Before the caller hears: what it shows next may set the mark again.
    AdConditionGameResume::shared()->setHouseAdShowing(false);
    endShow(unit);
    // The unit may be null here. The show is ended all the same, but preloading and the counts by
    // network are skipped.
    if (unit)
        _preloader->preloadAllAd();
    // `countValidClick` stands first so that it runs even without a unit.
    if (countValidClick() && unit) {
        if (isAdmobWaterfall(unit->getAdType()))
            GorvanFile::getInstance()->addTotalInterstitialAdValidClickNum_admob();
        if (isAdTypeFacebookAd(unit->getAdType()))
            GorvanFile::getInstance()->addTotalInterstitialAdValidClickNum_facebook();
    }
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    gorvan::KivMusic::getInstance()->onAdShowClosed();
}

// Needs a unit. Every click enters the total, and the AdMob and Facebook counts come on top; an
// AdMob click won by bidding enters the total but not the AdMob count. Valid clicks are counted
// separately, on close.
void AdUtilsInterstitial::onIntersitialAdClicked(AdAdapter* unit) {
    auto* file = GorvanFile::getInstance();
    GorvanAdStatistics::getInstance()->sendAdVipUser();
    file->addTotalInterstitialAdClickNum();
    if (isAdmobWaterfall(unit->getAdType()))
        file->addTotalInterstitialAdClickNum_admob();
    if (isAdTypeFacebookAd(unit->getAdType()))
        file->addTotalInterstitialAdClickNum_facebook();
    countClick(unit);
}

} // namespace ad
