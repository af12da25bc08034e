#include "Classes/Game/Bubble/Meteor/MMeteorBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Meteor/MeteorLasers.h"

namespace {

constexpr BubbleKind Kind{.item = "ball_119Item", .idle = BubbleKind::AnyNormal, .burst = {"NormalEffect119", "119"}};
constexpr const char* Opening = "open";
constexpr float ChargeTime = 1.0f / 3;
constexpr float SettleDelay = 1;

} // namespace

bool MMeteorBubble::init() {
    return initWithKind(BubbleId::Meteor, Kind);
}

float MMeteorBubble::onStriked(int) {
    forceExplode(0);
    return 0;
}

float MMeteorBubble::forceExplode(float time) {
    if (std::exchange(_fired, true))
        return 0;
    setExploding(true);
    leaveGrid();
    playNoBuddyExplode(time);
    after(time, [this] { playItemAnim(Opening); });
    vanish(Vanish::Linger, time + getItemAnimTime(Opening));

    const float firing = time + ChargeTime;
    fireMeteorLasers(this, firing);
    after(firing + SettleDelay, [] { MBubbleMng::getInstance()->validateDelay(); });
    return firing;
}
