/*
 * Looks up a page's rewarded video, shows it, and turns the unit's events into callbacks, counts
 * and the next preload. `showVideo` registers the show before `_showVideo` passes this object as
 * listener to the bidder or the unit. Later events find their show again through the unit they
 * carry; a show that never got a unit is ended with a null one.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsVideo.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdPage.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/KivMusic.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

#include <utility>

using kivAnalytics::KivGoogleAnalytics;

namespace ad {

bool AdUtilsVideo::hasVideo(const std::string& page) {
    const AdPage* found = findVideoPage(page);
    if (!found)
        return false;
    const bool isReady = found->isReady();
    // While another video is showing, a missing next one is neither reported nor loaded here:
    // `onVideoAdClosed` starts that load.
    if (!isReady && !isShowing()) {
        _preloader->preloadAllAd();
        AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
    }
    return isReady;
}

const AdPage* AdUtilsVideo::findVideoPage(const std::string& page) const {
    if (!AdUtils::shared()->isInitialized())
        return nullptr;
    QZASSERT(findPage(page), "没有配置好的page");
    return findPage(page);
}

void AdUtilsVideo::showVideo(const std::string& page, Callback onReward, Callback onClose) {
    if (isShowing())
        return;
    const AdPage* found = findVideoPage(page);
    // No show has begun yet, so `onClose` is called directly. Only a page that exists but fails
    // its check chain is reported.
    if (!found || !found->isCheckChainOK()) {
        if (onClose)
            onClose();
        if (found)
            reportShowFailed(kConditionsFail);
        return;
    }
    // Must precede `_showVideo`, whose failure path ends this very show and so reaches `onClose`.
    beginShow({page, std::move(onReward), [onClose = std::move(onClose)](bool, const std::string&) {
                   if (onClose)
                       onClose();
               }});
    KivGoogleAnalytics::getInstance()->onAdShouldShow(KivGoogleAnalytics::kAdVideo, page, 0);
    _showVideo(found->getMaxPriceBiddable());
}

void AdUtilsVideo::_showVideo(const AdBiddable& ad) {
    if (AdAdapter* unit = ad.getAdapter()) {
        // The show is tied to its unit before the unit can send events, since `showOf` searches by
        // unit.
        assignShow(unit);
        if (AdBidder* bidder = ad.getBidder())
            return bidder->showVideo(this);
        return unit->showVideo(this);
    }
    reportShowFailed(GorvanPlatform::isNetworkAvailable() ? "no_loaded" : "no_network");
    AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
    // A null unit skips the preload in `onVideoAdClosed`, so the next line starts it instead.
    onVideoAdClosed(nullptr);
    _preloader->preloadAllAd();
}

void AdUtilsVideo::onVideoAdShown(AdAdapter* unit) {
    countShow(unit);
    AdGlobalData::getInstance()->updateLastVideoAdShowTime();
    tellGameAdOpened(unit);
}

void AdUtilsVideo::onVideoAdRewardGot(AdAdapter* unit) {
    // The reference keeps the show alive while the reward callback runs. Without a show, no reward
    // is paid, but the counts below still happen.
    if (const engine::RefPtr<Show> show = showOf(unit)) {
        show->payReward();
        show->giveBackAtReward();
    }
    countValidClick();
    AdGlobalData::getInstance()->updateLastVideoAdShowTime();
    if (unit)
        _preloader->preloadAllAd();
}

void AdUtilsVideo::onVideoAdRewardCanceled(AdAdapter*) {
    AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
}

void AdUtilsVideo::onVideoAdClosed(AdAdapter* unit) {
    endShow(unit);
    AdConditionGameResume::shared()->setHouseAdShowing(false);
    countValidClick();
    if (unit)
        _preloader->preloadAllAd();
}

void AdUtilsVideo::onVideoAdClicked(AdAdapter* unit) {
    GorvanAdStatistics::getInstance()->sendAdVipUser();
    countClick(unit);
    gorvan::KivMusic::getInstance()->onAdShowClosed();
}

} // namespace ad
