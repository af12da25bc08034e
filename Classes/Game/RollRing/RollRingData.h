#pragma once

#include <vector>

/// What an actor of a ring is. The ids from 0 to `kColorCount` - 1 are the colours of the bubbles.
namespace RingActorId {

constexpr int kNone = -1;
constexpr int kColorCount = 7;
constexpr int kBigMouth = 129;
constexpr int kWindmill = 1100;

} // namespace RingActorId

/// One ring of a level.
struct RollRingData {
    /// 1 for the centre, else 5 or more.
    int itemCount = 0;
    float itemRadius = 0;
    float scale = 1;
    /// World points a second along the ring, counter-clockwise.
    float speed = 0;
    std::vector<int> ids;
    int zOrder = 0;

    /// `RingActorId::kNone` for a slot that is empty or does not exist.
    int getBubbleId(int index) const { return index >= 0 && index < std::ssize(ids) ? ids[index] : RingActorId::kNone; }
};
