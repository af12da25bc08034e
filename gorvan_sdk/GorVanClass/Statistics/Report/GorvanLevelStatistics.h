#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

/// The game's one entry for level events; levels count from 1. It keeps the SDK's counters and calls its level hooks.
/// The reports are switched off, so the figures of a level go nowhere.
class GorvanLevelStatistics : public gorvan::Singleton<GorvanLevelStatistics> {
public:
    using ExtraValues = engine::Json::Object;

    void levelStart_statistics(int levelType, int level);
    void levelFinish_statistics(int levelType, int level, int shots, int score, int stars, int skill, int totalSkill,
                                const std::string& record, const ExtraValues& extra = {});
    void levelFail_statistics(int levelType, int level, int skill, int totalSkill, const std::string& record,
                              const ExtraValues& extra = {});
    void levelQuit_statistics(int levelType, int level, int skill, int totalSkill, const std::string& record,
                              const ExtraValues& extra = {});

    /// The second at which the running level was entered; -1 outside a level.
    int getCurEnterLevelTimeSec() const { return _enterSecond; }

private:
    static constexpr int kNoLevel = -1;

    void endLevel(int level, int endState);

    int _enterSecond = kNoLevel;
};
