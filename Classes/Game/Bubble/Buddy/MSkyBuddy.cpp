#include "Classes/Game/Bubble/Buddy/MSkyBuddy.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never};

} // namespace

bool MSkyBuddy::init(int id) {
    return initWithKind(id, Kind);
}

float MSkyBuddy::onStriked(int) {
    if (getID() == BubbleId::SkyBuddy)
        setID(BubbleId::SkyBuddyWorn);
    else
        explode(0.1f);
    return 0;
}
