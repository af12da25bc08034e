#include "Classes/Game/Bubble/Buddy/MSkyBuddy.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never};

} // namespace

bool MSkyBuddy::init(int id) {
    return initWithKind(id, kKind);
}

float MSkyBuddy::onStriked(int) {
    if (getID() == BubbleId::SkyBuddy)
        setID(BubbleId::SkyBuddyWorn);
    else
        explode(0.1f);
    return 0;
}
