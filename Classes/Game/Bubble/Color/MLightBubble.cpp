#include "Classes/Game/Bubble/Color/MLightBubble.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never, .burstTime = 0.5f};

} // namespace

bool MLightBubble::init(int id) {
    return initWithKind(id, Kind);
}

void MLightBubble::explodeEffect() {
    playEffect(Glow);
    MBubble::explodeEffect();
}

void MLightBubble::dropExplodeEffect() {
    playEffectOnScreen(Glow);
    MBubble::dropExplodeEffect();
}
