#pragma once

#include <functional>
#include <string>

namespace ad {

struct InterstitialShowResult {
    static constexpr int kShown = 1;
    static constexpr int kAdsOff = 10;

    bool success = false; ///< The ad was shown and has closed.
    int code = 0;
    std::string message;
};

/// The front end of the interstitials. A page is a named place in the game at which one may appear.
class AdUtilsInterstitial {
public:
    using ResultCallback = std::function<void(InterstitialShowResult)>;

    virtual ~AdUtilsInterstitial() = default;

    /// Calls back once: when the ad has closed, or at once when none is shown. The callback may be empty.
    virtual void show(const std::string& page, ResultCallback callback) = 0;

    void show(const std::string& page, std::function<void()> done) {
        show(page, [done = std::move(done)](const InterstitialShowResult&) {
            if (done)
                done();
        });
    }
    void show(const std::string& page) { show(page, ResultCallback()); }
};

} // namespace ad
