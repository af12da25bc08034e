/*
 * Switches a lock between open and closed and adds the breaking of the lock to its burst.
 */
#include "Classes/Game/Bubble/Transform/MLockBubble.h"

namespace {

constexpr BubbleKind kKind{};
constexpr const char* kEffectFile = "LockEffect";
constexpr float kClosingTime = 0.5f;
constexpr float kOpeningTime = 14.0f / 30;

} // namespace

bool MLockBubble::init(int id) {
    return initWithKind(id, kKind);
}

void MLockBubble::explodeEffect() {
    MBubble::explodeEffect();
    playEffect({kEffectFile, "dead"});
}

// The id changes only when the time is up, so until then isChained still answers for the old
// state.
void MLockBubble::changeState() {
    setBubbleSprite(frameNameOf(BubbleId::colorOf(getID())));
    playEffect({kEffectFile, isOpen() ? "open" : "close"});
    if (isOpen())
        after(kClosingTime, [this] { changeToClose(); });
    else
        after(kOpeningTime, [this] { changeToOpen(); });
}
