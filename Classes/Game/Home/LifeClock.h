#pragma once

namespace engine {
class Label;
}

/// The refill of lives on the wall clock, whose start `MPlayerData` keeps.
namespace lifeClock {

/// Posted every second while lives are missing.
constexpr const char* kTickNotification = "life_shop_time_update";
/// The id of the text for a player who cannot get lives, being offline.
constexpr const char* kNoNetworkText = "1112";

bool isFull();
/// Grants the lives that are due; the part of a period that has run is kept.
void refill();
/// Writes the time to the next life, or zeros when none is missing.
void showCountdown(engine::Label* minutes, engine::Label* seconds);

} // namespace lifeClock
