#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFullScreenFrontEnd.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdListeners.h"

#include <functional>
#include <optional>
#include <set>

namespace ad {

class AdBiddable;

struct InterstitialShowResult {
    enum Code {
        kShown = 1,
        kNotInitialized = 2,
        kPageDisabled = 3,
        kMemoryNotSafe = 4,
        kNotAllowed = 5,
        kShowFailed = 6,
        kPageNotFound = 9,
        kAdsOff = 10,
    };

    bool success = false; ///< The ad was shown and has closed.
    int code = 0;
    std::string message;
};

/// The front end of the interstitials. A page is a named place in the game at which one may appear.
class AdUtilsInterstitial : public AdFullScreenFrontEnd, public AdIntersitialShowListener {
public:
    using ResultCallback = std::function<void(InterstitialShowResult)>;

    AdUtilsInterstitial() : AdFullScreenFrontEnd(AdShowType::Interstitial) {}

    /// Calls back once: when the ad has closed, or at once when none is shown. Any callback may be empty.
    virtual void show(const std::string& page, ResultCallback callback);
    void show(const std::string& page, std::function<void()> done);
    void show(const std::string& page, std::function<void()> onClosed, std::function<void()> onNotShown);

    void onIntersitialAdShown(AdAdapter* unit) override;
    void onIntersitialAdShowFailed(const std::string& message) override;
    void onIntersitialAdClosed(AdAdapter* unit) override;
    void onIntersitialAdClicked(AdAdapter* unit) override;

    // For callers outside this repository.
    void cancelShowCallback() { dropCallbacks(); }
    /// For the rest of the run.
    void disableAdPage(const std::string& page) { _disabledPages.insert(page); }
    std::vector<std::string> getPageNames() const;

private:
    std::optional<InterstitialShowResult> findRefusal(const std::string& page) const;
    void _showInterstitial(const AdBiddable& ad);

    std::set<std::string> _disabledPages;
};

} // namespace ad
