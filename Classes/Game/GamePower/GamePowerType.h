#pragma once

/// The item types. Records, saves and scene timelines carry these numbers, so they travel as plain ints.
namespace power {

enum Type : int {
    kNone = -1,
    kAimLine = 1,
    kExtraShots = 2,
    kRainbow = 3,
    kCure = 4,
    kBomb = 5,
    kQuake = 6,
    kAngel = 7,
    kSwap = 8,
    kDouble = 9,
    kBack = 10,
    kDoomGuard = 11,
    kCreatorGuard = 12,
    kFire = 13,
    kDragon = 14,
    kThreeBombs = 15,
    kSnake = 16,
    kLife = 18,
    kBarFlash = 19,
    kBarFire = 20,
    kBarBomb = 21,
    kBarSnake = 22,
};

/// The id of the bubble that the item loads into the launcher; -1 for items that load none.
int bubbleIdOf(int type);
/// The item that loads a bubble of this id, or `kNone`.
int typeOfBubble(int bubbleId);

} // namespace power
