/*
 * Fires the buddy's lasers as it goes: a strike only asks for an explosion 0.1 later, while
 * forceExplode picks and shoots the targets.
 */
#include "Classes/Game/Bubble/Meteor/MMeteorBuddy.h"

#include "Classes/Game/Bubble/Meteor/MeteorLasers.h"
#include "Classes/Tool/Sound.h"

namespace {

constexpr BubbleKind kKind{.item = "BuddyItem3", .idle = "ball_120", .preloadSounds = {"_jian.mp3"}};
constexpr float kReleaseDelay = 0.1f;
constexpr float kSettleDelay = 0.6f;

} // namespace

bool MMeteorBuddy::init() {
    return initWithKind(BubbleId::MeteorBuddy, kKind);
}

float MMeteorBuddy::onStriked(int) {
    explode(kReleaseDelay);
    return kReleaseDelay;
}

float MMeteorBuddy::forceExplode(float time) {
    MBubble::forceExplode(kReleaseDelay);
    playMeteorAnim(this, time, Claim::All);
    // The targets are hit at time + 0.55, so settling at time + 0.6 comes after them.
    after(time + kSettleDelay, meteorMoveFinished);
    return time + kLaserFlightTime;
}

void MMeteorBuddy::explodeEffect() {
    Sound::Shared()->playSoundEffect(kKind.preloadSounds[0]);
}
