#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFrontEnd.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/Show.h"

namespace ad {

class AdAdapter;

/// What interstitials and rewarded videos share: one at a time is shown at a page, its show and clicks are counted, and
/// its caller hears the end once, however the network behaves.
class AdFullScreenFrontEnd : public AdFrontEnd {
public:
    void init(const engine::Json& section) { readSection(section); }
    /// From the call until the caller has been told how it went. The ad may be on screen for longer.
    bool isShowing() const { return _show && _show->isAwaited(); }
    /// Of the last show that was started; "Unknown" before the first.
    std::string getCurrentShowingPageName() const { return _show ? _show->getPage() : "Unknown"; }
    /// Of the unit's last show. Where that was asked for at no page, or without a unit, the same as above.
    std::string pageOf(const AdAdapter* unit) const;

protected:
    using AdFrontEnd::AdFrontEnd;

    void beginShow(Show::Caller caller);
    /// It is about to be asked for the ad.
    void assignShow(AdAdapter* unit) const;
    // Of the unit's last show, or of the last of all without a unit.
    engine::RefPtr<Show> showOf(const AdAdapter* unit) const;
    void endShow(const AdAdapter* unit);
    void dropCallbacks();

    void countShow(const AdAdapter* unit) const;
    void countClick(const AdAdapter* unit) const;
    /// A click is valid when the player stayed away for a while after it. Returns whether there was one.
    bool countValidClick() const;
    void tellGameAdOpened(const AdAdapter* unit) const;

private:
    engine::RefPtr<Show> _show;
};

} // namespace ad
