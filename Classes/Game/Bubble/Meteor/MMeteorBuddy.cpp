#include "Classes/Game/Bubble/Meteor/MMeteorBuddy.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Meteor/MeteorLasers.h"
#include "Classes/Tool/Sound.h"

namespace {

constexpr BubbleKind Kind{.item = "BuddyItem3", .idle = "ball_120", .preloadSounds = {"_jian.mp3"}};
constexpr float ReleaseDelay = 0.1f;
constexpr float SettleDelay = 0.6f;

} // namespace

bool MMeteorBuddy::init() {
    return initWithKind(BubbleId::MeteorBuddy, Kind);
}

float MMeteorBuddy::onStriked(int) {
    explode(ReleaseDelay);
    return ReleaseDelay;
}

float MMeteorBuddy::forceExplode(float time) {
    MBubble::forceExplode(ReleaseDelay);
    fireMeteorLasers(this, time);
    after(time + SettleDelay, [] { MBubbleMng::getInstance()->validateDelay(); });
    return time + LaserFlightTime;
}

void MMeteorBuddy::explodeEffect() {
    Sound::Shared()->playSoundEffect(Kind.preloadSounds[0]);
}
