#pragma once

#include <string>

/// What the statistics hear of a win. It is stored from the decision on, since the player may leave during the
/// celebration, and sent once: at its end, or by the next level or start of the app.
namespace winReport {

/// Stores what this game has reached so far.
void keep();
/// Sends what is stored, if anything, with the game's record.
void send(const std::string& record = {});

} // namespace winReport
