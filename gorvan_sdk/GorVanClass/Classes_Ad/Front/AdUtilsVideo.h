#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFullScreenFrontEnd.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdListeners.h"

#include <functional>

namespace ad {

class AdBiddable;

/// The front end of the rewarded videos.
class AdUtilsVideo : public AdFullScreenFrontEnd, public AdVideoShowListener {
public:
    using Callback = std::function<void()>;

    AdUtilsVideo() : AdFullScreenFrontEnd(AdShowType::Video) {}

    /// Whether one is loaded, also while another one is showing. When there is none, this starts loading one.
    virtual bool hasVideo(const std::string& page);
    /// Whether `showVideo` would show one now: the question for whoever offers a video to the player.
    bool canShowVideo(const std::string& page) { return !isShowing() && hasVideo(page); }
    /// `onReward` runs when the reward is earned; `onClose` when the video closes or cannot be shown; each once at
    /// most. While a video is showing, the call is ignored.
    virtual void showVideo(const std::string& page, Callback onReward, Callback onClose);

    void onVideoAdShown(AdAdapter* unit) override;
    void onVideoAdRewardGot(AdAdapter* unit) override;
    void onVideoAdRewardCanceled(AdAdapter* unit) override;
    void onVideoAdClosed(AdAdapter* unit) override;
    void onVideoAdClicked(AdAdapter* unit) override;

    // For callers outside this repository.
    void cancelVideoCallback() { dropCallbacks(); }

private:
    /// Null also before the ad system has started.
    const AdPage* findVideoPage(const std::string& page) const;
    void _showVideo(const AdBiddable& ad);
};

} // namespace ad
