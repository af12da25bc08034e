/*
 * Adds a glow to the base class's effects, on the bubble for a burst and on the screen after a
 * drop.
 */
#include "Classes/Game/Bubble/Color/MLightBubble.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .burstTime = 0.5f};

} // namespace

bool MLightBubble::init(int id) {
    return initWithKind(id, kKind);
}

void MLightBubble::explodeEffect() {
    playEffect(kGlow);
    MBubble::explodeEffect();
}

void MLightBubble::dropExplodeEffect() {
    playEffectOnScreen(kGlow);
    MBubble::dropExplodeEffect();
}
