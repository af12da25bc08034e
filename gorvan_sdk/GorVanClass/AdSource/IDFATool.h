#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <functional>
#include <string>
#include <vector>

/// Waits for two values that the Java side delivers late. A callback runs at once when its value is there already.
class IDFATool : public gorvan::Singleton<IDFATool> {
public:
    using IdCallback = std::function<void(const std::string& advertisingId)>;
    using LevelCallback = std::function<void(int level)>;

    /// The advertising id; empty while there is none.
    std::string getIDFAForUnity() const;
    /// Never answered when the id does not come within about 30 seconds.
    void getIdfa(IdCallback callback);

    /// The highest level that the install referrer names; negative while there is none.
    int getReferrerMaxLevelSync() const;
    /// Answered with -1 when the level does not come within about 10 seconds.
    void getReferrerMaxLevel(LevelCallback callback);

private:
    void check(float);
    void checkReferrer(float);

    std::vector<IdCallback> _idWaiters;
    int _idPolls = 0;
    std::vector<LevelCallback> _referrerWaiters;
    int _referrerPolls = 0;
};
