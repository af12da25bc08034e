#pragma once

#include "engine/base/Ref.h"

#include <optional>

/// The game's own ad values: two user types that are settled on the first launch, and what paces the ads of this run.
class AdController : public engine::Ref {
public:
    static AdController* getInstance();

    void randomUserLevelType();
    int getUserLevelType() { return _levelType.get(); }
    void setUserLevelType(int type) { _levelType.set(type); }

    void randomUserDeviceType();
    int getUserDeviceType() { return _deviceType.get(); }
    void setUserDeviceType(int type) { _deviceType.set(type); }

    int getLevelFinishNum() const { return _levelFinishNum; }
    void setLevelFinishNum(int count) { _levelFinishNum = count; }

    /// Whether the game asked for a rewarded video and waits for its result.
    bool isRequestRewardVideo() const { return _rewardVideoRequested; }
    void setIsRequestRewardVideo(bool requested) { _rewardVideoRequested = requested; }

private:
    struct StoredType {
        const char* key;
        std::optional<int> value = {};

        int get();
        void set(int type);
    };

    AdController() = default;

    StoredType _deviceType{"UserDeviceTypeTest"};
    StoredType _levelType{"UserLevelTypeTest"};
    int _levelFinishNum = 0;
    bool _rewardVideoRequested = false;
};
