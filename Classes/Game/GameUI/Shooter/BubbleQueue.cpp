/*
 * Keeps the loaded bubbles in a fixed array and takes displaced ones off their parent.
 */
#include "Classes/Game/GameUI/Shooter/BubbleQueue.h"

#include <algorithm>

void BubbleQueue::put(std::size_t place, MBubble* bubble) {
    // Holding the old bubble here keeps it alive until it has left its parent.
    const engine::RefPtr<MBubble> before = std::exchange(_bubbles.at(place), bubble);
    if (before && before != bubble)
        before->removeFromParent();
}

void BubbleQueue::moveUp() {
    if (isEmpty(kHand))
        std::rotate(_bubbles.begin(), _bubbles.begin() + 1, _bubbles.end());
}

void BubbleQueue::rotate() {
    // Only the filled places at the front turn: A, B, empty becomes B, A, empty.
    const auto firstFree = std::find(_bubbles.begin(), _bubbles.end(), nullptr);
    if (firstFree != _bubbles.begin())
        std::rotate(_bubbles.begin(), _bubbles.begin() + 1, firstFree);
}

void BubbleQueue::fill(std::size_t count, const Draw& draw) {
    for (std::size_t place = 0; place < std::min(count, kPlaces); ++place) {
        if (isEmpty(place))
            put(place, draw());
    }
}

void BubbleQueue::clear() {
    for (std::size_t place = 0; place < kPlaces; ++place)
        put(place, nullptr);
}
