#pragma once

#include <string>

/// What the statistics hear of the end of an attempt at a level, each end once.
namespace levelReport {

/// Stores what this game has reached so far. A win is stored from the decision on, since the player may leave during
/// the celebration, and sent at its end, or by the next level or start of the app.
void keepWin();
/// Sends the win that is stored, if any, with the game's record.
void sendWin(const std::string& record = {});

void sendLoss();
void sendQuit();

} // namespace levelReport
