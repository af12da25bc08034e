#pragma once

#include <functional>
#include <string>

/// What takes a script, a test or a benchmark to a place in the game without playing the way there.
namespace desktop {

/// Lets one frame pass.
using Tick = std::function<void()>;

/// Ticks until the condition holds. Throws std::runtime_error with the complaint after a minute of game time.
void tickUntil(const Tick& tick, const std::function<bool()>& condition, const std::string& complaint);
void tickFor(const Tick& tick, double seconds);

/// Saves the first `count` levels as won with that many stars. The map shows it if it has not been built yet.
void passLevels(int count, int stars);

/// From wherever the game is into the level, counted from 1, with the levels before it open. Its opening has yet to
/// play. A `grid`, written as in assets/levels, stands in for the level's own until the next call.
void enterLevel(const Tick& tick, int number, const std::string& grid = {});

} // namespace desktop
