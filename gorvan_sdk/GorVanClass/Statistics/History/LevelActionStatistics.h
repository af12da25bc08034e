#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelAction.h"

#include <cstdint>
#include <vector>

/// Every play of a level, in the table "level_action". A play that cannot be written waits in the settings for the next
/// start. When the database fails a count is 0 and a list empty.
class LevelActionStatistics : public gorvan::Singleton<LevelActionStatistics> {
public:
    /// Levels below 1 are not recorded, nor is an end without a start.
    void levelActionHandle(int levelType, int level, LEVEL_STATE state);
    void onPause();

    // In seconds.
    int getTotalLevelPlayTime(int firstLevel, int lastLevel) const;
    int getTotalLevelPlayTime() const;

    // These count the plays that were won or failed, by their start.
    int getLevelCountInDay() const;
    int getSessionLevelCount() const;
    /// UTC days with such a play.
    int getLevelFinishedDays() const;

    // Plays that started between two seconds, both included: all, those won, and the levels won.
    int getTotalLevelOpenNum(std::int64_t from, std::int64_t to) const;
    int getTotalLevelFinishDistinctNum(std::int64_t from, std::int64_t to) const;

    // For callers outside this repository.
    /// The latest plays of more than 20 seconds, newest first.
    std::vector<LevelAction> getLastLevelAction(int count) const;
    int getLevelCountInDayUTC() const;
    int getTotalLevelFinishNum(std::int64_t from, std::int64_t to) const;
    /// Forgets all plays.
    void testRecreateTable();

private:
    void _init() override;
    void _levelStartHandle(int levelType, int level);
    void _levelEndHandle(int level, LEVEL_STATE state);

    std::optional<LevelAction> _running;
    int _runningSince = 0; ///< A second of this run.
};
