#include "Classes/Game/Bubble/Transform/MLockBubble.h"

namespace {

constexpr BubbleKind Kind{};
constexpr const char* EffectFile = "LockEffect";

} // namespace

bool MLockBubble::init(int id) {
    return initWithKind(id, Kind);
}

void MLockBubble::explodeEffect() {
    MBubble::explodeEffect();
    playEffect({EffectFile, "dead"});
}

void MLockBubble::changeState() {
    const int color = BubbleId::colorOf(getID());
    const int id = (isOpen() ? BubbleId::LockClosed : BubbleId::LockOpen) + color;
    setBubbleSprite(frameNameOf(color));
    playEffect({EffectFile, isOpen() ? "open" : "close"});
    after(isOpen() ? 0.5f : 14.0f / 30, [this, id] { setID(id); });
}
