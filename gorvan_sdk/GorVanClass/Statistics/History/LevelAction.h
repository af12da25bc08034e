#pragma once

#include "engine/base/Json.h"

#include <optional>
#include <string>

/// What happened to a level. The numbers are stored and sent.
enum class LEVEL_STATE {
    None = -1,
    /// Only in the history: a play of which nothing is left but a note taken when the app was paused.
    Paused = 0,
    Start = 1,
    Won = 2,
    Failed = 3,
    Quit = 4,
    Replay = 5,
};

/// A play as earlier versions kept it.
struct LevelActionOld {
    std::string level_id; ///< The level's type, "_" and its number.
    int start_time = 0;
    int end_time = 0;
    int end_state = 0;
    int play_time = 0;
};

/// One play of a level; the second of its start identifies it.
struct LevelAction {
    int level_id = 0;
    int level_type = 0;
    int start_time = 0;
    int end_time = 0;
    LEVEL_STATE end_state = LEVEL_STATE::None;
    int play_time = 0;

    /// Nothing when the old id does not name a type and a level.
    static std::optional<LevelAction> from(const LevelActionOld& old);
    /// Reads the old form too.
    static std::optional<LevelAction> from(const engine::Json& entry);
    engine::Json toJson() const;

    LevelAction endedAfter(int seconds, LEVEL_STATE state) const;

    bool operator==(const LevelAction&) const = default;
};
