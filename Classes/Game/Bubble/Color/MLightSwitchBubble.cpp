/*
 * Schedules the lighting of the dark bubbles that share the switch's colour. forceExplode() starts
 * the switch's own burst, then walks the board and gives each match a callback chosen by its
 * family. Each callback builds the lit counterpart and hands it to light(), which puts it on the
 * grid.
 */
#include "Classes/Game/Bubble/Color/MLightSwitchBubble.h"

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"
#include "Classes/Game/Bubble/Color/MChangeBubble.h"
#include "Classes/Game/Bubble/Color/MLightBubble.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.item = "LightSwitchBubbleItem", .joins = Joins::Never};

void light(MBubble* dark, MBubble* lit) {
    // The glow plays only if the lit bubble took the cell.
    if (dark->replaceOnGrid(lit))
        dark->playEffect(MLightBubble::kGlow);
}

void putBubbleCallback(MBubble* dark) {
    light(dark, MBubble::create(BubbleId::colorOf(dark->getID())));
}

void putBuddyCallback(MBubble* dark) {
    light(dark, MBuddyBubble::create(BubbleId::Buddy + BubbleId::colorOf(dark->getID())));
}

void putChangeBubbleCallback(MBubble* dark) {
    // The colour list goes along, so the lit bubble keeps the same cycle.
    light(dark, MChangeBubble::create(BubbleId::Change + BubbleId::colorOf(dark->getID()), dark->getChangeIds()));
}

using Lighter = void (*)(MBubble*);

/// Null for a bubble that is not dark.
Lighter lighterOf(int id) {
    if (MBubble::isLightBubble(id))
        return putBubbleCallback;
    if (MBubble::isLightBuddyBubble(id))
        return putBuddyCallback;
    return MBubble::isChangeLightBubble(id) ? putChangeBubbleCallback : nullptr;
}

} // namespace

bool MLightSwitchBubble::init(int id) {
    return initWithKind(id, kKind);
}

float MLightSwitchBubble::forceExplode(float time) {
    MBubble::forceExplode(time);
    float lightingTime = time;
    float gap = 0.005f;
    for (auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap().descending()) {
        const Lighter lighter = lighterOf(bubble->getID());
        if (!lighter || bubble->isSleep() || !isSwitchBubbleMember(bubble->getID()))
            continue;
        // The delays grow so that the lighting starts fast and slows down: the first four bubbles
        // light at time + 0, 0.005, 0.012 and 0.021. The gap stops growing at 0.051.
        bubble->after(lightingTime, std::bind_front(lighter, bubble));
        lightingTime += gap;
        if (gap <= 0.05f)
            gap += 0.002f;
    }
    // The lighting may still be going on at this time, since the time of the last bubble is not
    // reported.
    return time;
}

void MLightSwitchBubble::explodeEffect() {
    playEffect({"LightSwitchEffect", format("_ball_%d", getID()).c_str()});
}

void MLightSwitchBubble::playEnterAnim() {
    playItemAnim(format("ball_%d", getID()));
}
