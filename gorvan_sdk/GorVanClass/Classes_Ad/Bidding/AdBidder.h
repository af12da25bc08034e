#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"

namespace ad {

enum class AdBidderState {
    INIT = 1,
    REQUETING_PRICE,
    PRICE_READY,
    AUCTION_WIN,
    AUCTION_LOSS,
    PRELOADING_AD,
    AD_READY,
    PRELOAD_ERROR,
    REQUEST_PRICE_ERROR,
    /// A price or a load has timed out; a late answer is still taken for a while.
    HANG_UP,
};

/// A unit that is bought by bidding: it asks the Java side for a price, loads its ad once it has won an auction, and
/// relays the unit's show to the front end. Prices are eCPM.
class AdBidder : public engine::Ref,
                 public AdPreloadListener,
                 public AdIntersitialShowListener,
                 public AdVideoShowListener,
                 public AdBannerShowListener {
public:
    explicit AdBidder(AdAdapter* unit) : _unit(unit) {}

    AdAdapter* getAdapter() const { return _unit; }
    AdShowType getAdShowType() const { return _unit->getAdShowType(); }
    const std::string& getPlatform() const { return _unit->getPlatform(); }
    AdBidderState getState() const { return _state; }
    void setState(AdBidderState state) { _state = state; }
    std::string getStateString() const;
    /// A server bidder gets its price unasked and never answers `requestPrice`.
    virtual bool isServerBidder() const { return false; }
    bool isOnlyWithinLevel() const { return _isOnlyWithinLevel; }
    void setOnlyWithinLevel(bool only) { _isOnlyWithinLevel = only; }

    /// The offer that it holds; 0 without one.
    float getPrice() const { return _price; }
    /// What an auction ranks it by.
    virtual float getConvertedPrice() const { return _price; }
    /// As last reported, also when it was refused.
    float getLastPrice() const { return _lastPrice; }
    float getStatisticPrice() const { return _statisticPrice; }
    void setStatisticPrice(float price);

    virtual bool isCanRequestPrice() const;
    /// Calls back at the answer or the time-out; never, when it cannot ask now.
    virtual void requestPrice(std::function<void()> callback, float floor);
    /// Seconds since the last query.
    int getRequestPriceTime() const;
    void nativeCallbackOnPriceReady(float price);
    void nativeCallbackOnPriceError(const std::string& message);
    void nativeCallbackOnGotEncryptCPM(const std::string& pricePoint);
    const std::string& getEncryptedPricePoint() const { return _encryptedPricePoint; }

    /// The price goes into the notice to the network: of a loss at once, of a win when the ad is shown.
    virtual void auctionWin(float price) { _noticePrice = price; }
    virtual void auctionLoss(float price);
    virtual void notifyWin();
    virtual void notifyLoss();
    virtual void notifyShow() {}

    virtual void preloadAd(AdPreloadListener* listener);
    bool isCanShow() const;
    void showAd(AdIntersitialShowListener* listener);
    void showVideo(AdVideoShowListener* listener);
    void showBanner(AdBannerShowListener* listener);

    void onLoadSuccess(AdAdapter*) override { handleLoadCallBack(true); }
    void onLoadFail(AdAdapter*) override { handleLoadCallBack(false); }
    void onExpired(AdAdapter*) override { _state = AdBidderState::INIT; }

    void onIntersitialAdShown(AdAdapter* unit) override;
    void onIntersitialAdShowFailed(const std::string& message) override;
    void onIntersitialAdClosed(AdAdapter* unit) override;
    void onIntersitialAdClicked(AdAdapter* unit) override;
    void onVideoAdShown(AdAdapter* unit) override;
    void onVideoAdRewardGot(AdAdapter* unit) override;
    void onVideoAdRewardCanceled(AdAdapter* unit) override;
    void onVideoAdClosed(AdAdapter* unit) override;
    void onVideoAdClicked(AdAdapter* unit) override;
    void onBannerAdShown(AdAdapter* unit) override;
    void onBannerAdShowFailed(const std::string& message) override;
    void onBannerAdClicked(AdAdapter* unit) override;

protected:
    void updateAdFlowState(AdFlowLogState step) const { _unit->updateAdFlowState(step); }
    /// All of `preloadAd` but the request to the unit.
    void awaitLoad(AdPreloadListener* listener, float timeoutSeconds);

    const engine::RefPtr<AdAdapter> _unit;
    AdBidderState _state = AdBidderState::INIT;
    float _price = 0;
    float _lastPrice = 0;
    float _noticePrice = 0;
    std::string _encryptedPricePoint;

private:
    using TimeoutCheck = void (AdBidder::*)(float);

    AdBidderState refusePrice(AdFlowLogState step, AdBidderState next);
    void logAnswerTime(bool answered) const;
    void endPriceQuery(AdBidderState next);
    void runPriceCallback() const;
    void handleLoadCallBack(bool loaded);
    /// Ends a wait; false when it had timed out, and whoever waited has been told then.
    bool endWait(AdBidderState next, TimeoutCheck check, AdFlowLogState lateStep);
    void hangUp(AdFlowLogState step);
    void queryPriceTimeOutCheckCallback(float);
    void preloadTimeOutCheckCallback(float);
    void afterHangUp120SCallback(float);
    void _sendRequestTime(bool loaded) const;
    void sendTestFirebaseEventPreload(bool loaded) const;

    template <class Listener, class Report, class Argument>
    void relay(const engine::WeakPtr<Listener>& listener, Report report, const Argument& argument);

    float _statisticPrice = 0;
    int _requestTime = 0;
    bool _isOnlyWithinLevel = false;
    std::function<void()> _priceCallback;
    engine::WeakPtr<AdPreloadListener> _preloadListener;
    engine::WeakPtr<AdBannerShowListener> _bannerListener;
    engine::WeakPtr<AdIntersitialShowListener> _interstitialListener;
    engine::WeakPtr<AdVideoShowListener> _videoListener;
};

} // namespace ad
