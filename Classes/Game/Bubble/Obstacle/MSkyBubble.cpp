#include "Classes/Game/Bubble/Obstacle/MSkyBubble.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never};

} // namespace

bool MSkyBubble::init(int id) {
    return initWithKind(id, Kind);
}

float MSkyBubble::onStriked(int) {
    if (getID() == BubbleId::Sky)
        setID(BubbleId::SkyWorn);
    else
        explode(0.1f);
    return 0;
}
