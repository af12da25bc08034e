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
    if (!isReady && !_isShowing) {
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
    if (_isShowing)
        return;
    const AdPage* found = findVideoPage(page);
    if (!found || !found->isCheckChainOK()) {
        if (onClose)
            onClose();
        if (found)
            reportShowFailed(kConditionsFail);
        return;
    }
    AdUtils::shared()->setAdShowingVideo(true);
    beginShowAt(page);
    KivGoogleAnalytics::getInstance()->onAdShouldShow(KivGoogleAnalytics::kAdVideo, page, 0);

    const AdBiddable ad = found->getMaxPriceBiddable();
    _shownUnit = ad.getAdapter();
    _viewings[_shownUnit] = {std::move(onReward), std::move(onClose)};
    _showVideo(ad);
}

void AdUtilsVideo::_showVideo(const AdBiddable& ad) {
    if (AdBidder* bidder = ad.getBidder())
        return bidder->showVideo(this);
    if (AdAdapter* unit = ad.getAdapter())
        return unit->showVideo(this);
    reportShowFailed(GorvanPlatform::isNetworkAvailable() ? "no_loaded" : "no_network");
    AdServerBidPreloader::getInstance()->notifyAdShowFailed(_format);
    onVideoAdClosed(nullptr);
    _preloader->preloadAllAd();
}

void AdUtilsVideo::onVideoAdShown(AdAdapter* unit) {
    countShow(*unit);
    AdGlobalData::getInstance()->updateLastVideoAdShowTime();
    tellGameAdOpened();
    AdServerBidPreloader::getInstance()->notifyAdShow(_format);
    gorvan::KivMusic::getInstance()->onAdShowStart();
}

void AdUtilsVideo::onVideoAdRewardGot(AdAdapter* unit) {
    endViewing(unit, &Viewing::onReward);
    countValidClick();
    tellGameAdClosed();
    AdGlobalData::getInstance()->updateLastVideoAdShowTime();
    _preloader->preloadAllAd();
}

void AdUtilsVideo::onVideoAdRewardCanceled(AdAdapter* unit) {
    endViewing(unit, &Viewing::onClose);
}

void AdUtilsVideo::onVideoAdClosed(AdAdapter* unit) {
    endViewing(unit, &Viewing::onClose);
    AdConditionGameResume::shared()->setHouseAdShowing(false);
    countValidClick();
    tellGameAdClosed();
    if (unit)
        _preloader->preloadAllAd();
}

void AdUtilsVideo::onVideoAdClicked(AdAdapter*) {
    GorvanAdStatistics::getInstance()->sendAdVipUser();
    countClick();
    gorvan::KivMusic::getInstance()->onAdShowClosed();
}

void AdUtilsVideo::endViewing(const AdAdapter* unit, Callback Viewing::*callback) {
    if (unit == _shownUnit) {
        _isShowing = false;
        AdUtils::shared()->setAdShowingVideo(false);
    }
    // Taken out first: the callback may start the next video.
    if (const Callback due = std::exchange(_viewings[unit].*callback, nullptr))
        due();
}

} // namespace ad
