#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Decides whether an ad may greet the player on their return: not when the SDK itself sent them away, and not over a
/// house ad.
class AdConditionGameResume : public gorvan::Singleton<AdConditionGameResume> {
public:
    static AdConditionGameResume* shared() { return getInstance(); }

    void pauseBySDK() { _pausedBySdk = true; }
    void onResume() { _pausedBySdk = false; }
    void setHouseAdShowing(bool showing) { _houseAdShowing = showing; }
    bool isResumeCanShow() const { return !_pausedBySdk && !_houseAdShowing; }

    /// Set from a pause until the return has been handled.
    void setOnPauseState(bool paused) { _onPause = paused; }
    bool getOnPauseState() const { return _onPause; }

private:
    bool _pausedBySdk = false;
    bool _houseAdShowing = false;
    bool _onPause = false;
};

} // namespace ad
