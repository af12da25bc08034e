#include "Classes/Game/Bubble/Blast/MBombBubble.h"
#include "Classes/Game/Bubble/Blast/MBombBubble2.h"
#include "Classes/Game/Bubble/Blast/MCombinedBubble.h"
#include "Classes/Game/Bubble/Blast/MEarthquakeBubble.h"
#include "Classes/Game/Bubble/Blast/MFireBubble.h"
#include "Classes/Game/Bubble/Blast/MFireBubble2.h"
#include "Classes/Game/Bubble/Blast/MFlashBubble.h"
#include "Classes/Game/Bubble/Blast/MFlashBubble2.h"
#include "Classes/Game/Bubble/Blast/MJokerDragon.h"
#include "Classes/Game/Bubble/Blast/MRainbowBubble.h"
#include "Classes/Game/Bubble/Blast/MSnakeBubble.h"
#include "Classes/Game/Bubble/Blast/MStarBubble.h"
#include "Classes/Game/Bubble/Bonus/MCrossBubble.h"
#include "Classes/Game/Bubble/Bonus/MMagnifier.h"
#include "Classes/Game/Bubble/Bonus/MStepBubble.h"
#include "Classes/Game/Bubble/Bonus/MToolBubble.h"
#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"
#include "Classes/Game/Bubble/Buddy/MCoinBuddy.h"
#include "Classes/Game/Bubble/Buddy/MFlyBuddy.h"
#include "Classes/Game/Bubble/Buddy/MIceBuddy.h"
#include "Classes/Game/Bubble/Buddy/MIronBuddy.h"
#include "Classes/Game/Bubble/Buddy/MRotateBuddy.h"
#include "Classes/Game/Bubble/Buddy/MSkyBuddy.h"
#include "Classes/Game/Bubble/Buddy/MStoneBuddy.h"
#include "Classes/Game/Bubble/Chain/MChainBubble.h"
#include "Classes/Game/Bubble/Chain/MChainHeartBubble.h"
#include "Classes/Game/Bubble/Color/MArtistBubble.h"
#include "Classes/Game/Bubble/Color/MBubble_RandomNormalColor.h"
#include "Classes/Game/Bubble/Color/MChangeBubble.h"
#include "Classes/Game/Bubble/Color/MChangeBubble2.h"
#include "Classes/Game/Bubble/Color/MCloudBubble.h"
#include "Classes/Game/Bubble/Color/MLightBubble.h"
#include "Classes/Game/Bubble/Color/MLightBuddy.h"
#include "Classes/Game/Bubble/Color/MLightSwitchBubble.h"
#include "Classes/Game/Bubble/Hazard/KillBubble.h"
#include "Classes/Game/Bubble/Hazard/MPlasterBubble.h"
#include "Classes/Game/Bubble/Hazard/MPolluteBubble.h"
#include "Classes/Game/Bubble/Hazard/MSmogBubble.h"
#include "Classes/Game/Bubble/Hazard/MTimePoisonBubble.h"
#include "Classes/Game/Bubble/Hazard/MToxinBubble.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/Meteor/MMeteorBubble.h"
#include "Classes/Game/Bubble/Meteor/MMeteorBuddy.h"
#include "Classes/Game/Bubble/MultiCell/MHideBubble.h"
#include "Classes/Game/Bubble/MultiCell/MLargeBuddy.h"
#include "Classes/Game/Bubble/MultiCell/MLargeColorBubble.h"
#include "Classes/Game/Bubble/MultiCell/MLargeIce.h"
#include "Classes/Game/Bubble/Obstacle/MGoldBubble.h"
#include "Classes/Game/Bubble/Obstacle/MIronBubble.h"
#include "Classes/Game/Bubble/Obstacle/MSkyBubble.h"
#include "Classes/Game/Bubble/Obstacle/MSkyBubble2.h"
#include "Classes/Game/Bubble/Obstacle/MStoneBubble.h"
#include "Classes/Game/Bubble/Obstacle/MWallBubble.h"
#include "Classes/Game/Bubble/Spawn/MBubble_AddBubble2.h"
#include "Classes/Game/Bubble/Spawn/MCreateBubble.h"
#include "Classes/Game/Bubble/Spawn/MCreateBubble2.h"
#include "Classes/Game/Bubble/Swallow/MAirBubble.h"
#include "Classes/Game/Bubble/Swallow/MBogBubble.h"
#include "Classes/Game/Bubble/Swallow/MBogBubble2.h"
#include "Classes/Game/Bubble/Swallow/MStabBubble.h"
#include "Classes/Game/Bubble/Transform/MDoubleNormalBubble.h"
#include "Classes/Game/Bubble/Transform/MGiftBubble.h"
#include "Classes/Game/Bubble/Transform/MIceBubble.h"
#include "Classes/Game/Bubble/Transform/MIceToxinBubble.h"
#include "Classes/Game/Bubble/Transform/MLockBubble.h"
#include "Classes/Game/Bubble/Transform/MRandomBubble.h"
#include "Classes/Game/Model/MMapData.h"

namespace {

using namespace BubbleId;

/// What a kind makes of the level that it stands in.
enum LevelFlag { Buddies = 1, Colors = 2, Rotates = 4 };

struct Ids {
    int first;
    int last;

    constexpr Ids(Single id) : first(id), last(id) {}
    constexpr Ids(Family family) : first(family), last(family + kColorCount - 1) {}
    constexpr Ids(int first, int last) : first(first), last(last) {}
};

struct Row {
    Ids ids;
    MBubble* (*make)(const BubbleRecord&);
    int levelFlags = 0;
};

template <class Kind>
MBubble* make(const BubbleRecord&) {
    return Kind::create();
}

template <class Kind, auto... More>
MBubble* makeWithId(const BubbleRecord& cell) {
    return Kind::create(cell.id, More...);
}

/// Hands the given members of the cell to the kind's `create`.
template <class Kind, auto... Members>
MBubble* makeFrom(const BubbleRecord& cell) {
    return Kind::create(cell.*Members...);
}

constexpr Row kKinds[] = {
    {Plain, makeWithId<MBubble>},
    {Buddy, makeWithId<MBuddyBubble>, Buddies | Colors},
    {Poison3, makeWithId<MToxinBubble, 3>},
    {AddStep3, makeWithId<MCrossBubble, 3>},
    {Light, makeWithId<MLightBubble>},
    {LightBuddy, makeWithId<MLightBuddy>, Buddies},
    {LightSwitch, makeWithId<MLightSwitchBubble>},
    {Change2, make<MChangeBubble2>},
    {ChangeLight, makeFrom<MChangeLightBubble, &BubbleRecord::id, &BubbleRecord::changeIds>},
    {Neutral, makeWithId<MBubble>},
    {Flash, make<MFlashBubble>},
    {Iron, make<MIronBubble>},
    {Ice, make<MIceBubble>},
    {Magnifier, make<MMagnifier>},
    {Stone, make<MStoneBubble>},
    {Star, make<MStarBubble>},
    {Plaster, make<MPlasterBubble>},
    {Fire, make<MFireBubble>},
    {Rainbow, make<MRainbowBubble>},
    {Bomb, make<MBombBubble>},
    {Earthquake, make<MEarthquakeBubble>},
    {IronBuddy, make<MIronBuddy>, Buddies},
    {StoneBuddy, make<MStoneBuddy>, Buddies},
    {IceBuddy, make<MIceBuddy>, Buddies | Colors},
    {Kill, make<KillBubble>},
    {Creator, make<MCreateBubble>},
    {Tool, makeFrom<MToolBubble, &BubbleRecord::itemId, &BubbleRecord::range>},
    {Meteor, make<MMeteorBubble>},
    {MeteorBuddy, make<MMeteorBuddy>, Buddies},
    {{SkyWorn, Sky}, makeWithId<MSkyBubble>},
    {{SkyBuddyWorn, SkyBuddy}, makeWithId<MSkyBuddy>, Buddies},
    {{ChainHorizontal, ChainRight}, makeWithId<MChainBubble>},
    {FlyBuddy, makeWithId<MFlyBuddy>, Buddies},
    {Bog, make<MBogBubble>},
    {IceToxin, make<MIceToxinBubble>},
    {Air, make<MAirBubble>},
    {Gold, make<MGoldBubble>},
    {Coin, make<MAirBubble>},
    {CoinBuddy, make<MCoinBuddy>, Buddies},
    {Pollute, make<MPolluteBubble>},
    {Artist, make<MArtistBubble>},
    {Snake, make<MSnakeBubble>},
    {{LevelWallFirst, LevelWallLast}, makeWithId<MWallBubble>},
    {AnyChange2, make<MChangeBubble2>},
    {Gift, makeFrom<MGiftBubble, &BubbleRecord::randomGiftId>},
    {Smog, makeFrom<MSmogBubble, &BubbleRecord::smogType>},
    {{SpikesOpen, SpikesClosed}, makeWithId<MStabBubble>},
    {Fire2, make<MFireBubble2>},
    {Flash2, make<MFlashBubble2>},
    {Bomb2, make<MBombBubble2>},
    {Creator2, makeFrom<MCreateBubble2, &BubbleRecord::creatFreq, &BubbleRecord::creatRateArray>},
    {{SlantWallFirst, SlantWallLast}, makeWithId<MWallBubble>},
    {{ThreeFire, BombSnakeFlash}, makeWithId<MCombinedBubble>},
    {JokerDragon, make<MJokerDragon>},
    {RandomColor, make<MBubble_RandomNormalColor>},
    {Step, makeWithId<MStepBubble, 3>},
    {Cloud, make<MCloudBubble>},
    {RotateBuddy, make<MRotateBuddy>, Buddies | Rotates},
    {Random, make<MRandomBubble>},
    {Ice3, makeFrom<MIce3Bubble, &BubbleRecord::index>},
    {Ice7, makeFrom<MIce7Bubble, &BubbleRecord::index>},
    {Bog2, make<MBogBubble2>},
    {Big7Buddy, makeFrom<MBig7Buddy, &BubbleRecord::index>, Buddies},
    {Big3Buddy, makeFrom<MBig3Buddy, &BubbleRecord::index>, Buddies},
    {Balloon, make<MSkyBubble2>},
    {Hidden, makeFrom<MHideBubble, &BubbleRecord::headIndex>},
    {TimePoison, make<MTimePoisonBubble>},
    {Color7, makeFrom<MColor7Bubble, &BubbleRecord::id, &BubbleRecord::index>},
    {Color3, makeFrom<MColor3Bubble, &BubbleRecord::id, &BubbleRecord::index>},
    {Poison2, makeWithId<MToxinBubble, 2>},
    {AddStep2, makeWithId<MCrossBubble, 2>},
    {LockOpen, makeWithId<MLockBubble>},
    {LockClosed, makeWithId<MLockBubble>},
    {{ChainHeartFirst, ChainHeartLast + kColorCount - 1}, makeWithId<MChainHeartBubble>},
    {Double, makeWithId<MDoubleNormalBubble>},
    {AddStep5, makeWithId<MCrossBubble, 5>},
    {AddBubbles, makeWithId<MBubble_AddBubble2>},
};

void markLevel(int flags) {
    MMapData* level = MMapData::getInstance();
    if (flags & Buddies)
        level->setIsHaveBuddyLevel(true);
    if (flags & Colors)
        level->setIsColorLevel(true);
    if (flags & Rotates)
        level->setIsRotateLevel(true);
}

} // namespace

MBubble* MBubLoader::matchBubble(const BubbleRecord& record) {
    const auto covers = [&](const Row& row) { return isBetween(record.id, row.ids.first, row.ids.last); };
    const Row* row = std::ranges::find_if(kKinds, covers);
    if (row == std::end(kKinds))
        return nullptr;
    // Before the bubble is made: the looks of a buddy follow the kind of level.
    markLevel(row->levelFlags);
    MBubble* bubble = row->make(record);
    if (bubble) {
        bubble->initSnow(record.isSnow);
        bubble->setSpdr(record.isSpdr);
    }
    return bubble;
}
