/*
 * Pops the balloon when it is struck, or when checkSkyExplode finds no related neighbour.
 */
#include "Classes/Game/Bubble/Obstacle/MSkyBubble2.h"

namespace {

constexpr BubbleKind kKind{.item = "ball_208Item",
                           .idle = "ball_208",
                           .joins = Joins::Never,
                           .burst = {"NormalEffect208"},
                           .burstTime = 1,
                           .preloadSounds = {"balloon.mp3"}};
constexpr float kFlightTime = 2;

} // namespace

bool MSkyBubble2::init() {
    return initWithKind(BubbleId::Balloon, kKind);
}

float MSkyBubble2::onStriked(int) {
    // The strike reports two seconds more than the explosion returns, so its caller gets a time
    // that includes the flight.
    return explode(0) + kFlightTime;
}

void MSkyBubble2::checkSkyExplode() {
    clearAllSelected();
    if (getRelatedMBubbles(true, true).empty())
        explode(0);
}
