#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFrontEnd.h"

namespace ad {

class AdAdapter;

/// What interstitials and rewarded videos share: one at a time is shown at a page, and its show and clicks are counted.
class AdFullScreenFrontEnd : public AdFrontEnd {
public:
    void init(const engine::Json& section) { readSection(section); }
    bool isShowing() const { return _isShowing; }
    /// Of the last show that was started; "Unknown" before the first.
    const std::string& getCurrentShowingPageName() const { return _currentPageName; }

protected:
    using AdFrontEnd::AdFrontEnd;

    void beginShowAt(const std::string& page);
    void countShow(const AdAdapter& unit) const;
    void countClick() const;
    /// A click is valid when the player stayed away for a while after it. Returns whether there was one.
    bool countValidClick() const;
    void tellGameAdOpened() const;
    void tellGameAdClosed() const;

    bool _isShowing = false;
    /// The unit of the last show. What another one reports comes late, and must not end this show.
    const AdAdapter* _shownUnit = nullptr;

private:
    std::string _currentPageName = "Unknown";
};

} // namespace ad
