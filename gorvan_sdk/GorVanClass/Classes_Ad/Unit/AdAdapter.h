#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdListeners.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/Show.h"

#include <functional>
#include <map>
#include <vector>

namespace ad {

class AdAdapterOnAdShowEvent;
enum class AdFlowLogState;

/// One ad unit: the native record of an ad that lives on the Java side. It asks that side to load and to show, and
/// passes each of its reports on. A report moves the unit to its state whatever the state was.
class AdAdapter : public engine::Ref {
public:
    using Callback = std::function<void()>;

    enum class State {
        Initing,
        Inited,
        Loading,
        LoadingDelayed,
        LoadSuccessed,
        LoadFailed,
        Showing,
        Expired,
        Closed,
        Paused,
        Hide,
        Unavailable,
    };

    /// Of the class that the kind calls for. Units come from `AdAdapterFactory`, which keeps them.
    static AdAdapter* create(AdType kind, const std::string& adId, const std::string& adKey,
                             const std::string& platform);
    bool init(AdType kind, const std::string& adId, const std::string& adKey, const std::string& platform);

    /// The Java side knows the unit by its id; logs and prices go by its key.
    const std::string& getAdId() const { return _adId; }
    const std::string& getAdKey() const { return _adKey; }
    AdType getAdType() const { return _adType; }
    AdShowType getAdShowType() const { return getAdShowTypeByAdType(_adType); }
    const std::string& getPlatform() const { return _platform; }
    State getState() const { return _state; }
    void setState(State state) { _state = state; }
    /// Of the last request, in seconds since 1970.
    int getRequestStartTime() const;
    /// Seconds since then; 0 for a unit that was never requested.
    int getRequestTime() const;
    void updateAdFlowState(AdFlowLogState state) const;

    bool isCanLoad() const;
    /// For a while after its network has not shown what it had loaded.
    bool isResting() const;
    virtual bool isReady();
    /// Also notices the expiry, and tells the preload listener each time.
    virtual bool isExpired();
    virtual void releaseRes() { _state = State::Inited; }

    // A null listener leaves the earlier one in place.
    virtual void preload() { preload(nullptr); }
    virtual void preload(AdPreloadListener* listener);
    /// With a text for the network, such as the markup of a won bid.
    void preload(AdPreloadListener* listener, const std::string& payload);
    /// Every request with a listener starts it; one that is pending is left as it is.
    void scheduleRequestTimeoutChecker();
    void unscheduleRequestTimeoutChecker();
    virtual void show(AdIntersitialShowListener* listener = nullptr);
    void showVideo(AdVideoShowListener* listener);
    /// Whom the next call for a show is made for.
    void setNextShow(Show* show) { _nextShow = show; }
    /// The ad layer is asked for the ad now. The last show has ended then, whether or not the network has said so.
    void beginShow();
    /// The last one.
    Show& getShow() const { return *_show; }
    /// After a pause of the game.
    void onReturnToGame();
    /// Tells whoever asked for the show that nothing came of it.
    void failShow(const std::string& message);

    // Only a banner answers to these.
    virtual void showBanner(AdBannerShowListener*) {}
    virtual void visibleShow() {}
    virtual void visibleHide() {}

    void nativeAdRequestTimeout() { _state = State::LoadFailed; }

    // The reports of the Java side, or of the house ad's layer.
    void sdkCallbackOnAdStartLoading();
    virtual void sdkCallbackOnAdLoaded();
    virtual void sdkCallbackOnAdLoadError(bool flag, const std::string& message);
    /// A loaded ad has gone bad.
    virtual void sdkCallbackChangeLoadedState2Failed();
    /// The network takes longer and will report when it is done: the request no longer times out.
    void sdkCallbackOnSdkAdContinue();
    virtual void sdkCallbackOnAdShow();
    void sdkCallbackOnAdmobPaidEvent(float value);
    void sdkCallbackOnAdClicked();
    void sdkCallbackOnAdClosed();
    void sdkCallbackOnAdVideoAdRewardGot();

    // For callers outside this repository.
    std::string getStateString() const;
    void showVideo(Callback onReward, Callback onClose);
    virtual void pauseBanner() {}
    virtual void resumeBanner() {}
    // What the game tells the network of an ad that it draws itself.
    void nativeAdShow() const;
    void nativeAdClicked() const;
    void nativeAdClosed() const;
    void nativeAdChoiceClicked() const;
    // A key that is taken keeps its first callback.
    void registOnAdStartLoad(const std::string& key, Callback callback) { _onStartLoad.emplace(key, callback); }
    void registOnAdLoaded(const std::string& key, Callback callback) { _onLoaded.emplace(key, callback); }
    void registOnAdLoadFailed(const std::string& key, Callback callback) { _onLoadFailed.emplace(key, callback); }
    void registOnRequestTimeout(const std::string& key, Callback callback) { _onTimeout.emplace(key, callback); }
    void registOnRequestDelayed(const std::string& key, Callback callback) { _onDelayed.emplace(key, callback); }
    void unregistOnAdStartLoad(const std::string& key) { _onStartLoad.erase(key); }
    void unregistOnAdLoaded(const std::string& key) { _onLoaded.erase(key); }
    void unregistOnAdLoadFailed(const std::string& key) { _onLoadFailed.erase(key); }
    void unregistOnRequestTimeout(const std::string& key) { _onTimeout.erase(key); }
    void unregistOnRequestDelayed(const std::string& key) { _onDelayed.erase(key); }
    // Each replaces the one before.
    void registOnAdShow(Callback callback) { _onShow = std::move(callback); }
    void registOnAdClicked(Callback callback) { _onClicked = std::move(callback); }
    void registOnAdClosed(Callback callback) { _onClosed = std::move(callback); }

protected:
    void enter(State state, AdFlowLogState step);
    void countImpression();
    /// Makes the unit known to whoever serves its ads.
    virtual void announce();

    engine::WeakPtr<AdPreloadListener> _preloadListener;
    engine::WeakPtr<AdIntersitialShowListener> _interstitialListener;

private:
    static constexpr int kFirstRestSeconds = 600;
    static constexpr int kLongestRestSeconds = 86400;

    using Registry = std::map<std::string, Callback>;

    // These take copies, so that a callback may replace or remove itself.
    static void run(Callback callback) {
        if (callback)
            callback();
    }
    static void run(Registry registry) {
        for (const auto& [key, callback] : registry)
            run(callback);
    }

    void beginRequest(AdPreloadListener* listener);
    void tellOutcome(void (AdPreloadListener::*outcome)(AdAdapter*));
    void onRequestTimeout(float);
    void enterFromShow(State state, AdFlowLogState step);
    void awaitShowEnd();
    void onShowTimeout();
    void endShow();
    void uncoverGame() const;
    void rest();

    std::string _adId;
    AdType _adType = AdType_Unknown;
    std::string _adKey;
    std::string _platform;
    int _loadTime = 0;
    int _requestedAt = 0;
    State _state = State::Initing;
    engine::RefPtr<Show> _show;
    engine::RefPtr<Show> _nextShow;
    int _restEnd = 0;
    int _nextRestSeconds = kFirstRestSeconds;

    /// All who have asked since the last outcome: two pools may name one ad id, and each must be able to go on.
    std::vector<engine::WeakPtr<AdPreloadListener>> _waiting;
    engine::WeakPtr<AdVideoShowListener> _videoListener;
    Callback _onShow;
    Callback _onClosed;
    Callback _onClicked;
    Registry _onStartLoad;
    Registry _onLoaded;
    Registry _onLoadFailed;
    Registry _onTimeout;
    Registry _onDelayed;
    engine::RefPtr<AdAdapterOnAdShowEvent> _showRecorder;
};

} // namespace ad
