#pragma once

#include "engine/base/Random.h"

#include <span>
#include <string>
#include <vector>

namespace support {

/// The level in whose place a grid is played: the first without a tutorial.
inline constexpr int kGridLevel = 4;

/// One id of every kind, and every colour of the coloured ones. Needs a running level.
std::vector<int> allIds();

/// A level in which a third of the cells hold one of `ids`, and a quarter of the launcher's first bubbles one of
/// `queued`. Some such boards turn, and some have no buddies.
std::string mixedGrid(std::vector<int> ids, std::span<const int> queued, engine::Random& chance);

} // namespace support
