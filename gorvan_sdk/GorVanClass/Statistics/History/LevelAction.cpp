/*
 * Converts a play of a level between its JSON entry, the older form and `LevelAction`, whose
 * values stay unchanged when a play ends: `endedAfter` returns a new one.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelAction.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

using engine::Json;

std::optional<LevelAction> LevelAction::from(const LevelActionOld& old) {
    // "3_12" gives type 3 and level 12; further parts are ignored, and "12" alone gives nothing.
    const std::vector<std::string> parts = split1(old.level_id, "_");
    if (parts.size() < 2)
        return std::nullopt;
    return LevelAction{.level_id = string2Int(parts[1]),
                       .level_type = string2Int(parts[0]),
                       .start_time = old.start_time,
                       .end_time = old.end_time,
                       .end_state = LEVEL_STATE{old.end_state},
                       .play_time = old.play_time};
}

std::optional<LevelAction> LevelAction::from(const Json& entry) {
    const int start = entry["start_time"].asInt();
    const int end = entry["end_time"].asInt();
    const int state = entry["end_state"].asInt();
    const int seconds = entry["play_time"].asInt();
    // A missing "level_type" marks the old form, whose "level_id" is text holding both numbers.
    // `toJson` writes that key, so its entries are read as new ones.
    if (!entry.contains("level_type"))
        return from(LevelActionOld{entry["level_id"].asString(), start, end, state, seconds});
    return LevelAction{entry["level_id"].asInt(), entry["level_type"].asInt(), start, end, LEVEL_STATE{state}, seconds};
}

Json LevelAction::toJson() const {
    return Json::Object{{"start_time", start_time},
                        {"end_time", end_time},
                        {"level_type", level_type},
                        {"level_id", level_id},
                        {"end_state", static_cast<int>(end_state)},
                        {"play_time", play_time}};
}

// Keeps the start, and with it the identity of the play: a start at 1000 and 90 seconds give an
// end at 1090.
LevelAction LevelAction::endedAfter(int seconds, LEVEL_STATE state) const {
    return {level_id, level_type, start_time, start_time + seconds, state, seconds};
}
