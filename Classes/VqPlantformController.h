#pragma once

#include "engine/base/Ref.h"

#include <string>

/// The values through which the Java side steers the game for one run, and the game's reactions to its ad events.
class VqPlantformController : public engine::Ref {
public:
    /// The heart-power type under which levels start without lives. A lost level costs a life under type 0 alone, one
    /// that is given up under every type.
    static constexpr int kHertPowerUnlimited = 6;
    /// The shoot feedback under which combos are cheered.
    static constexpr int kShootFeedBackCombo = 2;

    static VqPlantformController* getInstance();

    int getHertPowerType() const { return _hertPowerType; }
    void setHertPowerType(int type) { _hertPowerType = type; }
    int getUnLockMapAnimType() const { return _unLockMapAnimType; }
    void setUnLockMapAnimType(int type) { _unLockMapAnimType = type; }
    int getShootFeedBack() const { return _shootFeedBack; }
    void setShootFeedBack(int feedBack) { _shootFeedBack = feedBack; }
    void setFbGameOverCount(int count) { _gameOverCount = count; }

    void onAdGameLaunchCallBack(const std::string& content);
    void onEnterForegroundAds();
    /// A rewarded video was watched to its end: the player gets ten more shots.
    void onVideoFinishCallBack(const std::string& text);
    void kivInterstitialAdCallback(const std::string& position);

    // For callers outside this repository.
    int getFbGameOverCount() const { return _gameOverCount; }
    int getRewardVideoType() const { return _rewardVideoType; }
    void setRewardVideoType(int type) { _rewardVideoType = type; }
    void setIsLoadingAnimDone(bool done) { _loadingAnimDone = done; }
    bool getIsGameLaunchCall() const { return _gameLaunchReported; }
    bool isKivInterstitialAdWaitShow() const;

private:
    VqPlantformController() = default;

    void openReturnAd();
    /// Shows the reward over the level.
    void onVideoFinishCallBackFinish1();
    /// Pays it.
    void onVideoFinishCallBackFinish2();

    int _hertPowerType = 0;
    int _unLockMapAnimType = 0;
    int _shootFeedBack = kShootFeedBackCombo;
    int _gameOverCount = 0;
    int _rewardVideoType = 2;
    bool _gameLaunchReported = false;
    bool _loadingAnimDone = false;
};
