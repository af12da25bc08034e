/*
 * Swaps a gift for the bubble that it holds, at once or after a delay, and then has the manager
 * bring the board up to date.
 */
#include "Classes/Game/Bubble/Transform/MGiftBubble.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"

namespace {

constexpr BubbleKind kKind{
    .joins = Joins::Always, .burst = {"GiftEffect"}, .burstsOnLanding = false, .preloadSounds = {"xiaochuteshu.mp3"}};

} // namespace

bool MGiftBubble::init(int contentId) {
    _contentId = contentId;
    return initWithKind(BubbleId::Gift, kKind);
}

void MGiftBubble::putBubbleForNextId() {
    if (isExplode())
        return;
    explodeEffect();
    open();
    MBubbleMng::getInstance()->dropBubbles(0);
}

float MGiftBubble::forceExplode(float time) {
    setChanging(true);
    after(time, [this] {
        open();
        MBubbleMng::getInstance()->validateDelay();
    });
    return time;
}

// When nothing takes over the cell, the gift has to free it and leave the scene by itself.
void MGiftBubble::open() {
    if (replaceOnGrid(MBubLoader::matchBubble(_contentId)))
        return;
    leaveGrid();
    removeFromParent();
}
