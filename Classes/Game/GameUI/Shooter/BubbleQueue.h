#pragma once

#include "Classes/Game/Bubble/MBubble.h"

#include <array>
#include <functional>

/// The loaded bubbles: the one for the hand, and up to two that wait. It changes at once; what is seen of a change
/// follows in its own time. A bubble that loses its place leaves the screen.
class BubbleQueue {
public:
    static constexpr std::size_t kHand = 0;
    static constexpr std::size_t kPlaces = 3;
    using Draw = std::function<MBubble*()>;

    /// Null where there is none.
    MBubble* at(std::size_t place) const { return _bubbles.at(place); }
    bool isEmpty(std::size_t place) const { return !_bubbles.at(place); }
    std::array<MBubble*, kPlaces> all() const { return {at(0), at(1), at(2)}; }

    void put(std::size_t place, MBubble* bubble);
    /// Hands out the bubble to shoot. Its place is free, and it stays on the screen.
    engine::RefPtr<MBubble> takeHand() { return std::exchange(_bubbles[kHand], nullptr); }
    /// The first that waits comes into the free hand, and the next after it.
    void moveUp();
    /// The hand's bubble goes to the end, and the others come forward.
    void rotate();
    /// Draws for the free ones among the first `count` places.
    void fill(std::size_t count, const Draw& draw);
    void clear();

private:
    std::array<engine::RefPtr<MBubble>, kPlaces> _bubbles;
};
