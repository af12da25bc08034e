#pragma once

/// What the ids of level files mean. An id alone decides a bubble's kind and colour: ids below 100 and from 1000 on
/// are a family plus a colour digit, ids 100-999 are single kinds without a colour, a negative id is no bubble.
namespace BubbleId {

constexpr int None = -1;

/// Colours that a family has room for.
constexpr int kColorCount = 8;
/// Colours that the launcher draws and that have a burst effect.
constexpr int kPlayColorCount = 7;

/// The id of colour 0 in each coloured family.
enum Family : int {
    Plain = 0,
    Buddy = 10,
    Poison3 = 20,
    AddStep3 = 30,
    Change = 40,
    Light = 50,
    LightBuddy = 60,
    LightSwitch = 70,
    Change2 = 80,
    ChangeLight = 90,
    Color7 = 1000,
    Color3 = 1010,
    Poison2 = 1020,
    AddStep2 = 1030,
    AddPower = 1040,
    LockOpen = 1050,
    LockClosed = 1060,
    ChainHeartFirst = 1070,
    ChainHeartLast = 1240,
    Double = 1250,
    AddStep5 = 1260,
    AddBubbles = 1270,
};

enum Single : int {
    Neutral = 100,
    Flash = 101,
    Iron = 102,
    Ice = 103,
    Magnifier = 104,
    Stone = 105,
    Star = 106,
    Plaster = 107,
    Fire = 109,
    Rainbow = 110,
    Bomb = 111,
    Earthquake = 112,
    IronBuddy = 113,
    StoneBuddy = 114,
    IceBuddy = 115,
    Kill = 116,
    Creator = 117,
    Tool = 118,
    Meteor = 119,
    MeteorBuddy = 120,
    SkyWorn = 121,
    Sky = 122,
    SkyBuddyWorn = 123,
    SkyBuddy = 124,
    ChainHorizontal = 125,
    ChainLeft = 126,
    ChainRight = 127,
    FlyBuddy = 128,
    Bog = 129,
    IceToxin = 130,
    Air = 131,
    Gold = 132,
    GoldLast = 134,
    Coin = 135,
    CoinBuddy = 136,
    Pollute = 137,
    Artist = 138,
    Snake = 139,
    LevelWallFirst = 141,
    LevelWallLast = 143,
    AnyChange2 = 144,
    Reserved = 145,
    Gift = 146,
    Smog = 147,
    SpikesOpen = 148,
    SpikesClosed = 149,
    Fire2 = 150,
    Flash2 = 151,
    Bomb2 = 152,
    Creator2 = 153,
    SlantWallFirst = 154,
    SlantWallLast = 159,
    ThreeFire = 160,
    FireSnake = 161,
    FireFlash = 162,
    ThreeBombSnake = 163,
    ThreeBombFlash = 164,
    FlashSnake = 165,
    FireBombSnake = 166,
    FireBombFlash = 167,
    FireSnakeFlash = 168,
    BombSnakeFlash = 169,
    JokerDragon = 170,
    RandomColor = 171,
    Step = 172,
    Cloud = 173,
    RotateBuddy = 174,
    Random = 200,
    Ice3 = 201,
    Ice3Cracked = 202,
    Ice7 = 203,
    Ice7Cracked = 204,
    Bog2 = 205,
    Big7Buddy = 206,
    Big3Buddy = 207,
    Balloon = 208,
    Hidden = 209,
    TimePoison = 210,
};

constexpr int colorOf(int id) {
    return id % 10;
}

constexpr bool isBetween(int id, int first, int last) {
    return id >= first && id <= last;
}

constexpr bool isOfFamily(int id, Family family) {
    return isBetween(id, family, family + kColorCount - 1);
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
    static constexpr bool isChange2Bubble(int id) { return isOfFamily(id, Change2); }
    static constexpr bool isChangeLightBubble(int id) { return isOfFamily(id, ChangeLight); }
    static constexpr bool isColor7Bubble(int id) { return isOfFamily(id, Color7); }
    static constexpr bool isColor3Bubble(int id) { return isOfFamily(id, Color3); }
    static constexpr bool isPoison2Bubble(int id) { return isOfFamily(id, Poison2); }
    static constexpr bool isAddStep2Bubble(int id) { return isOfFamily(id, AddStep2); }
    static constexpr bool isAddPowerBubble(int id) { return isOfFamily(id, AddPower); }
    static constexpr bool isLockOpenBubble(int id) { return isOfFamily(id, LockOpen); }
    static constexpr bool isLockCloseBubble(int id) { return isOfFamily(id, LockClosed); }
    static constexpr bool isDoubleNormalBubble(int id) { return isOfFamily(id, Double); }
    static constexpr bool isAddStep5Bubble(int id) { return isOfFamily(id, AddStep5); }
    static constexpr bool isBubble_AddBubble2(int id) { return isOfFamily(id, AddBubbles); }
    static constexpr bool isChainBubble2(int id) {
        return isBetween(id, ChainHeartFirst, ChainHeartLast + kColorCount - 1);
    }

    static constexpr bool isChainBubble(int id) { return isBetween(id, ChainHorizontal, ChainRight); }
    static constexpr bool isGoldBubble(int id) { return isBetween(id, Gold, GoldLast); }
    static constexpr bool isStabBubble(int id) { return isAnyOf(id, SpikesOpen, SpikesClosed); }
    static constexpr bool isWallBubble(int id) {
        return isBetween(id, LevelWallFirst, LevelWallLast) || isBetween(id, SlantWallFirst, SlantWallLast);
    }

    /// Holds other bubbles up, as the ceiling does.
    static constexpr bool isSkyBubble(int id) {
        return id > Neutral && (isAnyOf(id, Stone, StoneBuddy, RotateBuddy, Balloon) ||
                                isBetween(id, SkyWorn, SkyBuddy) || isGoldBubble(id));
    }

    static constexpr bool isSpecialBuddyBubble(int id) {
        return isLightBuddyBubble(id) || isAnyOf(id, IronBuddy, StoneBuddy, IceBuddy, MeteorBuddy, SkyBuddyWorn,
                                                 SkyBuddy, FlyBuddy, CoinBuddy, RotateBuddy, Big7Buddy, Big3Buddy);
    }
    static constexpr bool holdsBuddy(int id) { return isBuddyBubble(id) || isSpecialBuddyBubble(id); }

    /// The aim line and the shot pass through it.
    static constexpr bool isAirBubble(int id) { return isAnyOf(id, Air, Coin, CoinBuddy); }

    /// Joins a chain without counting towards its size and without passing it on.
    static constexpr bool isRoundExplodeBubble(int id) {
        return id > Neutral && (isAnyOf(id, Ice, IceBuddy, IceToxin, Gift, Cloud, Random) || isGoldBubble(id));
    }

    /// A shot that lands next to it keeps the combo.
    static constexpr bool isContinueCombo(int id) {
        return isAnyOf(id, Flash, Magnifier, Star, Fire, Meteor, MeteorBuddy, FlyBuddy, Artist, Smog, Balloon);
    }

    /// A shot that lands next to it is spent: it bursts at the end of the turn.
    static constexpr bool isToShooterWaitExplodeBubble(int id) {
        return isLightSwitchBubble(id) || isChainBubble(id) || isBetween(id, Ice3, Ice7Cracked) ||
               isAnyOf(id, Flash, Magnifier, Star, Fire, Bomb, Tool, Meteor, MeteorBuddy, FlyBuddy, Snake, Reserved,
                       Smog, Fire2, Bomb2, Step, Big7Buddy, Big3Buddy, Balloon);
    }

    /// Covers more than one cell.
    static constexpr bool isBigNumberBubble(int id) {
        return id >= Ice3 && (isBetween(id, Ice3, Ice7Cracked) || isAnyOf(id, Big7Buddy, Big3Buddy) ||
                              isColor7Bubble(id) || isColor3Bubble(id));
    }

    static constexpr bool isCanCompoundBubble(int id) {
        return isNormalBubble(id) || isAnyOf(id, Snake, Fire2, Flash2, Bomb2) ||
               isBetween(id, ThreeFire, BombSnakeFlash);
    }

    static constexpr bool canPolluteByMud(int id) {
        return isNormalBubble(id) || isBuddyBubble(id) || isPoisonBubble(id) || isAddStepBubble(id) ||
               isPoison2Bubble(id) || isAddStep2Bubble(id) || isAnyOf(id, Flash, Ice, Star, IceBuddy, IceToxin, Cloud);
    }

    static constexpr bool isMeteorBubbleTarget(int id) {
        if (id >= Neutral)
            return isAnyOf(id, Meteor, MeteorBuddy);
        return !isLightBubble(id) && !isLightBuddyBubble(id) && !isChangeLightBubble(id);
    }
};

} // namespace BubbleId
