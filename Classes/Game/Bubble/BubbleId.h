#pragma once

#include <array>
#include <cstdint>
#include <iterator>

/// What the ids of level files mean. An id alone decides a bubble's kind and colour: ids below 100 and from 1000 on
/// are a family plus a colour digit, ids 100-999 are single kinds without a colour, a negative id is no bubble.
/// BubbleKinds.def lists them all.
namespace BubbleId {

constexpr int None = -1;

/// Colours that a family has room for.
constexpr int kColorCount = 8;
/// Colours that the launcher draws and that have a burst effect.
constexpr int kPlayColorCount = 7;

/// The id of each single kind, and that of colour 0 in each coloured family.
enum Id : int {
#define KIND(name, id, ...) name = id,
#define FAMILY(name, first, ...) name = first,
#include "Classes/Game/Bubble/BubbleKinds.def"
};

/// What others have to know of a kind.
enum Trait : uint32_t {
    HoldsBuddy = 1 << 0,      ///< sends a buddy to the top bar when it goes; the level is won by freeing them all
    ColorsBuddies = 1 << 1,   ///< the level's buddies go by their colours
    TurnsBoard = 1 << 2,      ///< the board turns about it
    HoldsUp = 1 << 3,         ///< holds other bubbles up, as the ceiling does
    LetsShotsPass = 1 << 4,   ///< the aim line and the shot pass through it
    EndsChain = 1 << 5,       ///< joins a chain without counting towards its size and without passing it on
    KeepsCombo = 1 << 6,      ///< a shot that lands next to it keeps the combo
    SpendsShot = 1 << 7,      ///< a shot that lands next to it is spent: it bursts at the end of the turn
    IsLarge = 1 << 8,         ///< covers more than one cell
    IsDark = 1 << 9,          ///< joins no chain, and is spared by meteors, until the switch of its colour lights it
    DrawsMeteors = 1 << 10,   ///< may be shot by a meteor, unlike the other kinds without a colour
    GoesWhenStruck = 1 << 11, ///< goes at a shot next to it, as those do that spend the shot or let it pass
    GivesShots = 1 << 12,     ///< its burst gives shots
    TakesShots = 1 << 13,     ///< its burst costs shots
    GetsWorse = 1 << 14,      ///< does harm with the turns that it stays
};

struct Kind {
    const char* name;
    int firstId;
    int lastId;
    uint32_t traits;
    /// To the computer player.
    int appeal;
};

inline constexpr Kind kKinds[] = {
#define KIND(name, id, traits, appeal, ...) {#name, id, id, traits, appeal},
#define FAMILY(name, first, last, traits, appeal, ...) {#name, first, last, traits, appeal},
#include "Classes/Game/Bubble/BubbleKinds.def"
};

/// By id: its place in `kKinds`, counted from 1, or 0.
inline constexpr auto kPlaces = [] {
    std::array<uint8_t, std::end(kKinds)[-1].lastId + 1> places{};
    for (uint8_t place = 1; place <= std::size(kKinds); ++place) {
        for (int id = kKinds[place - 1].firstId; id <= kKinds[place - 1].lastId; ++id)
            places[id] = places[id] == 0 ? place : throw "two kinds share an id";
    }
    return places;
}();

/// Null for an id that means nothing.
constexpr const Kind* kindOf(int id) {
    const int place = id >= 0 && id < std::ssize(kPlaces) ? kPlaces[id] : 0;
    return place > 0 ? &kKinds[place - 1] : nullptr;
}

/// Whether the kind has any of the traits.
constexpr bool is(int id, uint32_t traits) {
    const Kind* kind = kindOf(id);
    return kind && (kind->traits & traits) != 0;
}

constexpr int colorOf(int id) {
    return id % 10;
}

constexpr bool isBetween(int id, int first, int last) {
    return id >= first && id <= last;
}

constexpr bool isOfFamily(int id, Id family) {
    return isBetween(id, family, kindOf(family)->lastId);
}

template <class... Ids>
constexpr bool isAnyOf(int id, Ids... ids) {
    return ((id == ids) || ...);
}

/// The classes of ids that the rules speak of. Bubbles inherit them: `MBubble::isAirBubble(id)`.
struct Predicates {
    static constexpr bool isSpecialBubble(int id) { return isBetween(id, Neutral, Color7 - 1); }
    static constexpr bool isNotSpecialBubble(int id) { return !isSpecialBubble(id); }

    static constexpr bool isNormalBubble(int id) { return isOfFamily(id, Plain); }
    static constexpr bool isBuddyBubble(int id) { return isOfFamily(id, Buddy); }
    static constexpr bool isPoisonBubble(int id) { return isOfFamily(id, Poison3); }
    static constexpr bool isAddStepBubble(int id) { return isOfFamily(id, AddStep3); }
    static constexpr bool isChangeBubble(int id) { return isOfFamily(id, Change); }
    static constexpr bool isLightBubble(int id) { return isOfFamily(id, Light); }
    static constexpr bool isLightBuddyBubble(int id) { return isOfFamily(id, LightBuddy); }
    static constexpr bool isLightSwitchBubble(int id) { return isOfFamily(id, LightSwitch); }
    static constexpr bool isChangeLightBubble(int id) { return isOfFamily(id, ChangeLight); }
    static constexpr bool isColor7Bubble(int id) { return isOfFamily(id, Color7); }
    static constexpr bool isColor3Bubble(int id) { return isOfFamily(id, Color3); }
    static constexpr bool isLockOpenBubble(int id) { return isOfFamily(id, LockOpen); }
    static constexpr bool isDoubleNormalBubble(int id) { return isOfFamily(id, Double); }
    static constexpr bool isChainBubble2(int id) { return isOfFamily(id, ChainHeart); }

    static constexpr bool isChainBubble(int id) { return isBetween(id, ChainHorizontal, ChainRight); }
    static constexpr bool isGoldBubble(int id) { return isBetween(id, Gold, GoldLast); }
    static constexpr bool isWallBubble(int id) {
        return isBetween(id, LevelWall, LevelWallRight) || isBetween(id, RisingWall, FallingWallBottom);
    }

    static constexpr bool holdsBuddy(int id) { return is(id, HoldsBuddy); }
    static constexpr bool isSkyBubble(int id) { return is(id, HoldsUp); }
    static constexpr bool isAirBubble(int id) { return is(id, LetsShotsPass); }
    static constexpr bool isRoundExplodeBubble(int id) { return is(id, EndsChain); }
    static constexpr bool isContinueCombo(int id) { return is(id, KeepsCombo); }
    static constexpr bool isToShooterWaitExplodeBubble(int id) { return is(id, SpendsShot); }
    static constexpr bool isBigNumberBubble(int id) { return is(id, IsLarge); }
    static constexpr bool isMeteorBubbleTarget(int id) { return id < Neutral ? !is(id, IsDark) : is(id, DrawsMeteors); }

    // For callers outside this repository.
    static constexpr bool isChange2Bubble(int id) { return isOfFamily(id, Change2); }
    static constexpr bool isPoison2Bubble(int id) { return isOfFamily(id, Poison2); }
    static constexpr bool isAddStep2Bubble(int id) { return isOfFamily(id, AddStep2); }
    static constexpr bool isAddPowerBubble(int id) { return isOfFamily(id, AddPower); }
    static constexpr bool isLockCloseBubble(int id) { return isOfFamily(id, LockClosed); }
    static constexpr bool isAddStep5Bubble(int id) { return isOfFamily(id, AddStep5); }
    static constexpr bool isBubble_AddBubble2(int id) { return isOfFamily(id, AddBubbles); }
    static constexpr bool isStabBubble(int id) { return isAnyOf(id, SpikesOpen, SpikesClosed); }
    static constexpr bool isSpecialBuddyBubble(int id) { return holdsBuddy(id) && !isBuddyBubble(id); }
    static constexpr bool isCanCompoundBubble(int id) {
        return isNormalBubble(id) || isAnyOf(id, Snake, Fire2, Flash2, Bomb2) ||
               isBetween(id, ThreeFire, BombSnakeFlash);
    }
    static constexpr bool canPolluteByMud(int id) {
        return isNormalBubble(id) || isBuddyBubble(id) || isPoisonBubble(id) || isAddStepBubble(id) ||
               isPoison2Bubble(id) || isAddStep2Bubble(id) || isAnyOf(id, Flash, Ice, Star, IceBuddy, IceToxin, Cloud);
    }
};

} // namespace BubbleId
