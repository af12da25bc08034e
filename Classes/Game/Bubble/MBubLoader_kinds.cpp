#include "Classes/Game/Bubble/KindClasses.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Model/MMapData.h"

namespace {

using namespace BubbleId;

using Maker = MBubble* (*)(const BubbleRecord&);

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

/// In the order of `kKinds`.
constexpr Maker kMakers[] = {
#define KIND(name, id, traits, appeal, ...) __VA_ARGS__,
#define FAMILY(name, first, last, traits, appeal, ...) __VA_ARGS__,
#include "Classes/Game/Bubble/BubbleKinds.def"
};

void markLevel(uint32_t traits) {
    MMapData* level = MMapData::getInstance();
    if (traits & HoldsBuddy)
        level->setIsHaveBuddyLevel(true);
    if (traits & ColorsBuddies)
        level->setIsColorLevel(true);
    if (traits & TurnsBoard)
        level->setIsRotateLevel(true);
}

} // namespace

MBubble* MBubLoader::matchBubble(const BubbleRecord& record) {
    const Kind* kind = kindOf(record.id);
    const Maker maker = kind ? kMakers[kind - kKinds] : nullptr;
    if (!maker)
        return nullptr;
    // Before the bubble is made: the looks of a buddy follow the kind of level.
    markLevel(kind->traits);
    MBubble* bubble = maker(record);
    if (bubble) {
        bubble->initSnow(record.isSnow);
        bubble->setSpdr(record.isSpdr);
    }
    return bubble;
}
