#pragma once

#include <functional>
#include <string>

namespace ad {

/// The front end of the rewarded videos.
class AdUtilsVideo {
public:
    virtual ~AdUtilsVideo() = default;

    virtual bool hasVideo(const std::string& page) = 0;
    /// `onReward` runs when the reward is earned; `onClose` when the video closes or cannot be shown.
    virtual void showVideo(const std::string& page, std::function<void()> onReward, std::function<void()> onClose) = 0;
};

} // namespace ad
