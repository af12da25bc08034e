#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFrontEnd.h"

#include <functional>

namespace ad {

class AdAdapter;

/// What interstitials and rewarded videos share: one at a time is shown at a page, its show and clicks are counted, and
/// its caller hears the end once, however the network behaves.
class AdFullScreenFrontEnd : public AdFrontEnd {
public:
    void init(const engine::Json& section) { readSection(section); }
    /// From the call until the caller has been told how it went.
    bool isShowing() const { return _isShowing; }
    /// The same, and as long as the ad is on screen: a video stays there after its reward.
    bool isAdOpen() const { return _isShowing || _openUnit; }
    /// Of the last show that was started; "Unknown" before the first.
    const std::string& getCurrentShowingPageName() const { return _currentPageName; }

protected:
    /// One show. It outlives its ad, until the unit's next one, for what the network reports late.
    struct Show {
        std::string page;
        std::function<void()> onReward;
        /// Hears whether the ad was shown, or else what was in the way.
        std::function<void(bool shown, const std::string& message)> onEnd;
    };

    using AdFrontEnd::AdFrontEnd;

    void countRequest(const std::string& page);
    void countClick(const AdAdapter* unit);
    /// A click is valid when the player stayed away for a while after it. Returns whether there was one.
    bool countValidClick() const;
    void tellGameAdClosed() const;

    // The steps of a show. The unit is null when the page has none to show.
    void beginShow(AdAdapter* unit, Show show);
    void openShow(const AdAdapter* unit);
    void rewardShow(const AdAdapter* unit);
    void endShow(const AdAdapter* unit, bool shown = true, const std::string& message = "");
    /// Of the last show, which nobody can be rewarded for any more.
    void failShow(const std::string& message);
    void dropCallbacks();

private:
    void setShowing(bool showing);
    void giveUpWaiting();

    std::map<const AdAdapter*, Show> _shows;
    bool _isShowing = false;
    AdAdapter* _lastUnit = nullptr;
    const AdAdapter* _openUnit = nullptr;
    std::string _currentPageName = "Unknown";
};

} // namespace ad
