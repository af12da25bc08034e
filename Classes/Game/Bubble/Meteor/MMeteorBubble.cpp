/*
 * Fires a meteor bubble once, when it is struck or forced: it leaves the grid, plays its opening
 * and launches the meteor animation after a short charge.
 */
#include "Classes/Game/Bubble/Meteor/MMeteorBubble.h"

#include "Classes/Game/Bubble/Meteor/MeteorLasers.h"

namespace {

constexpr BubbleKind kKind{.item = "ball_119Item", .idle = BubbleKind::kAnyNormal, .burst = {"NormalEffect119", "119"}};
constexpr const char* kOpening = "open";
constexpr float kChargeTime = 1.0f / 3;
constexpr float kSettleDelay = 1;

} // namespace

bool MMeteorBubble::init() {
    return initWithKind(BubbleId::Meteor, kKind);
}

float MMeteorBubble::onStriked(int) {
    forceExplode(0);
    return 0;
}

float MMeteorBubble::forceExplode(float time) {
    // Later calls return zero and start nothing.
    if (std::exchange(_fired, true))
        return 0;
    setExploding(true);
    leaveGrid(time);
    showLater(time, [this] { playItemAnim(kOpening); });
    vanish(Vanish::Linger, time + getItemAnimTime(kOpening));

    // With `time` at 0 the meteors start at 0.33 s and `meteorMoveFinished` runs at 1.33 s; the
    // caller gets only the first.
    const float firing = time + kChargeTime;
    playMeteorAnim(this, firing, Claim::Drawn);
    after(firing + kSettleDelay, meteorMoveFinished);
    return firing;
}
