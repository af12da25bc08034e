#include "Classes/Game/Bubble/Obstacle/MSkyBubble.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never};

} // namespace

bool MSkyBubble::init(int id) {
    return initWithKind(id, kKind);
}

float MSkyBubble::onStriked(int) {
    if (getID() == BubbleId::Sky)
        setID(BubbleId::SkyWorn);
    else
        explode(0.1f);
    return 0;
}
