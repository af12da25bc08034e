#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFrontEnd.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdListeners.h"

namespace ad {

class AdBiddable;

/// The front end of the banner. Nobody asks for a show: the best banner appears as soon as one is loaded, and a timer
/// replaces it, as long as the game wants one and no full-screen ad has taken its place.
class AdUtilsBanner : public AdFrontEnd, public AdBannerShowListener {
public:
    static constexpr int kDefaultRefreshSeconds = 50;

    AdUtilsBanner() : AdFrontEnd(AdShowType::Banner) {}
    void init(const engine::Json& section, int refreshSeconds);

    // The game's wish.
    virtual void visibleShow();
    virtual void visibleHide();
    // For the ads that cover the screen.
    void _setShow();
    void _setHide();
    virtual bool isBannerVisible() const { return _isVisibleWanted && _isShowAllowed; }

    virtual void onLevelStartCheckIsShowOnlyInLevelReady();
    /// Without it, Meta's banners are marked as fit for levels only.
    virtual void setRefreshFacebook(bool refresh);
    bool isRefreshFacebook() const { return _isRefreshFacebook; }
    int getBannerRefreshTime() const { return _bannerRefreshTime; }
    /// Starts the refresh timer unless it runs.
    void setScheduleAutoRefresh(int seconds);
    /// Starts it anew, unless that is the interval which it was last reset to.
    void resetScheduleAutoRefresh(int seconds);
    /// The banner has one page, whatever the name.
    float getMaxReadyPrice(const std::string& page) const override;

    void onBannerAdReadyToShow() override;
    void onBannerAdShown(AdAdapter* unit) override;

private:
    AdPage* bannerPage() const;
    void showFirstBanner();
    void onRefreshTimer();
    void _sendOnAdShouldShow() const;
    void _refreshBanner(const AdBiddable& ad);
    void _showBanner(const AdBiddable& ad);
    void _levelChangeToSchedule();

    AdAdapter* _currentBanner = nullptr;
    bool _isVisibleWanted = true;
    bool _isShowAllowed = true;
    bool _isFirstShowPending = true;
    bool _isRefreshFacebook = false;
    int _lastRefreshInterval = -1;
    int _bannerRefreshTime = kDefaultRefreshSeconds;
};

} // namespace ad
