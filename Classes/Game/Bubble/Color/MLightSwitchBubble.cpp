#include "Classes/Game/Bubble/Color/MLightSwitchBubble.h"

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"
#include "Classes/Game/Bubble/Color/MChangeBubble.h"
#include "Classes/Game/Bubble/Color/MLightBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr BubbleKind Kind{.item = "LightSwitchBubbleItem", .joins = Joins::Never};

bool isDark(int id) {
    return MBubble::isLightBubble(id) || MBubble::isLightBuddyBubble(id) || MBubble::isChangeLightBubble(id);
}

MBubble* litCounterpartOf(const MBubble* dark) {
    const int color = BubbleId::colorOf(dark->getID());
    if (MBubble::isLightBubble(dark->getID()))
        return MBubble::create(color);
    if (MBubble::isLightBuddyBubble(dark->getID()))
        return MBuddyBubble::create(BubbleId::Buddy + color);
    return MChangeBubble::create(BubbleId::Change + color, dark->getChangeIds());
}

void light(MBubble* dark) {
    if (dark->replaceOnGrid(litCounterpartOf(dark)))
        dark->playEffect(MLightBubble::Glow);
}

} // namespace

bool MLightSwitchBubble::init(int id) {
    return initWithKind(id, Kind);
}

float MLightSwitchBubble::forceExplode(float time) {
    MBubble::forceExplode(time);
    float lightingTime = time;
    float gap = 0.005f;
    for (auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap().descending()) {
        if (bubble->isSleep() || !isDark(bubble->getID()) || !isSwitchBubbleMember(bubble->getID()))
            continue;
        bubble->after(lightingTime, std::bind_front(light, bubble));
        lightingTime += gap;
        if (gap <= 0.05f)
            gap += 0.002f;
    }
    return time;
}

void MLightSwitchBubble::explodeEffect() {
    playEffect({"LightSwitchEffect", format("_ball_%d", getID()).c_str()});
}

void MLightSwitchBubble::playEnterAnim() {
    playItemAnim(format("ball_%d", getID()));
}
