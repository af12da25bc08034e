#pragma once

/// The names of the stopwatches that the SDK runs in `GorvanTool`.
namespace gorvan::stopwatch {

/// Since play time was last added to the totals.
inline constexpr const char* kGame = "GameTotalTime";
inline constexpr const char* kLaunch = "LaunchTime";
inline constexpr const char* kLevel = "LevelTotalTime";
/// In milliseconds.
inline constexpr const char* kShot = "CurShootTime";

} // namespace gorvan::stopwatch
