#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Knows whether the SDK itself paused the game, in which case no ad greets the player on their return.
class AdConditionGameResume : public gorvan::Singleton<AdConditionGameResume> {
public:
    static AdConditionGameResume* shared() { return getInstance(); }
    void pauseBySDK() { _pausedBySdk = true; }
    void onResume() { _pausedBySdk = false; }
    bool isResumeCanShow() const { return !_pausedBySdk; }

private:
    bool _pausedBySdk = false;
};

} // namespace ad
