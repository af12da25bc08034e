#pragma once

#include <cstdint>

namespace gorvan {

/// In the settings: the seconds played on each launch day.
inline constexpr const char* kPlayByLaunchDayKey = "GameLoginAndPlayTimeVector";

/// Whether the first launch, or the first login, is now: none is noted yet (0), or a wrong clock has noted it.
bool isFirstMoment(std::int64_t noted);

} // namespace gorvan
