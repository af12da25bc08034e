#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelAction.h"

#include <array>

/// Its values are the caller's.
enum class REPLAY_STATE : int {};

/// The game's one entry for level events; levels count from 1. It passes each on to the user's record, the SDK's
/// counters and hooks, the ads and the history, and reports it to the gateway for the users that are sampled.
class GorvanLevelStatistics : public gorvan::Singleton<GorvanLevelStatistics> {
public:
    /// For the analytics event.
    using ExtraValues = engine::Json::Object;

    void levelStart_statistics(int levelType, int level);
    void levelFinish_statistics(int levelType, int level, int shots, int score, int stars, int skill, int totalSkill,
                                const std::string& record, const ExtraValues& extra = {});
    void levelFail_statistics(int levelType, int level, int skill, int totalSkill, const std::string& record,
                              const ExtraValues& extra = {});
    void levelQuit_statistics(int levelType, int level, int skill, int totalSkill, const std::string& record,
                              const ExtraValues& extra = {});
    /// Only the history.
    void _levelAction_statistics(int levelType, int level, LEVEL_STATE state);

    /// The local midnight before the first call.
    std::int64_t getUpladReplayFirstTime() const;

    /// The second at which the running level was entered; -1 outside a level.
    int getCurEnterLevelTimeSec() const { return _enterSecond; }

    // For callers outside this repository.
    void levelReplay_statistics(int levelType, int level, int skill, int totalSkill, const std::string& record,
                                const ExtraValues& extra = {});
    /// A start that stays out of the history.
    void statistics_event_with_level(int levelType, int level);
    void statistics_uploadReplay(int first, int second, REPLAY_STATE state, const std::string& replay,
                                 const std::array<int, 8>& values);
    void setCurEnterLevelTimeSec(int second);

    // Free integers that go with every report. An index outside its list is ignored.
    const std::array<int, 10>& getLevelGameSpareList() const { return _levelSpares; }
    const std::array<int, 6>& getPlayerGameSpareList() const { return _playerSpares; }
    void setLevelGameSpareForIndex(int index, int value);
    void setPlayerGameSpareForIndex(int index, int value);

private:
    static constexpr int kNoLevel = -1;

    struct Event {
        int levelType;
        int level;
        LEVEL_STATE state;
        int shots = 0;
        int score = 0;
        int stars = 0;
        int skill = 0;
        int totalSkill = 0;
        std::string record;
        ExtraValues extra;
    };

    void handle(const Event& event);
    void _levelInfoEvent(const Event& event);
    static void count(const Event& event);
    void startLevel(int level);
    /// Gives the seconds since its start.
    int endLevel(int level, LEVEL_STATE state);

    static bool isSampled();
    void report(const Event& event, int seconds) const;
    engine::Json::Array describeLevel(const Event& event, int seconds) const;
    engine::Json::Array describePlayer(const Event& event) const;

    std::array<int, 10> _levelSpares{};
    std::array<int, 6> _playerSpares{};
    int _enterSecond = kNoLevel;
    int _enterSecondOfRun = 0;
};
