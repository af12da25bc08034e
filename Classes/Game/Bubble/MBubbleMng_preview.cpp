/*
 * Marks the bubbles a blast or chain would cover and takes the marks off again. The update methods
 * gather bubbles around a cell and add them to _preview, which clearBombArray empties. Adding does
 * not empty the list first, except in the earthquake preview. The selected flag is shared with the
 * searches, so it is cleared before a new round.
 */
#include "Classes/Game/Bubble/Blast/BlastArea.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "engine/action/Actions.h"

using namespace engine;

namespace {

constexpr int kShakeTag = 1;

// Both halves last 18 frames, 0.6 s: the pulse takes 10 + 8, the rock 4 + 4 + 5 + 5. Change them
// together, or one stands still while the other finishes its round.
Action* shakeAction() {
    constexpr float frame = 1.0f / 30;
    constexpr float tilt = 15;
    Action* pulse = act::sequence({act::scaleTo(10 * frame, 0.95f), act::easeBackOut(act::scaleTo(8 * frame, 1))});
    Action* rock = act::sequence({act::rotateTo(4 * frame, tilt), act::rotateTo(4 * frame, 0),
                                  act::rotateTo(5 * frame, -tilt), act::rotateTo(5 * frame, 0)});
    return act::tagged(kShakeTag, act::repeatForever(act::spawn({pulse, rock})));
}

} // namespace

void MBubbleMng::markForPreview(MBubble* bubble) {
    if (!bubble)
        return;
    bubble->setIsBombVisible(true);
    _preview.emplace_back(bubble);
}

void MBubbleMng::updateBombSnakeEffect(Vec2 cell) {
    clearSelected();
    for (MBubble* bubble : blast::findColumn(cell))
        markForPreview(bubble);
}

void MBubbleMng::updateFireBombEffect(Vec2 cell, bool innerOnly) {
    clearSelected();
    markForPreview(getBubbleWithGrid(cell));
    for (MBubble* bubble : innerOnly ? blast::findNeighbors(cell) : blast::findTwoRings(cell))
        markForPreview(bubble);
}

void MBubbleMng::updateRainBowEffect(Vec2 cell) {
    markForPreview(getBubbleWithGrid(cell));
    for (MBubble* bubble : findChainAround(cell, BubbleId::Rainbow, true))
        markForPreview(bubble);
}

void MBubbleMng::updateEarthQuakeEffect(Vec2 cell) {
    if (!stage::launcher() || !stage::launcher()->getShootBubble())
        return;
    clearBombArray(true);
    clearSelected();
    const auto shake = [this](MBubble* bubble) {
        // The neighbourhoods of adjoining cells overlap, so the flag keeps a bubble from being
        // listed twice or given a second shake.
        if (bubble->isSelected())
            return;
        bubble->setSelected(true);
        bubble->runAction(shakeAction());
        _preview.emplace_back(bubble);
    };
    for (MBubble* inner : getReladatedWithBubble(cell)) {
        shake(inner);
        std::ranges::for_each(getReladatedWithBubble(inner->gridLocation()), shake);
    }
}

void MBubbleMng::clearBombArray(bool resetShake) {
    for (MBubble* bubble : std::exchange(_preview, {})) {
        bubble->setIsBombVisible(false);
        if (resetShake && bubble->isValid() && !bubble->isExplode()) {
            bubble->stopActionByTag(kShakeTag);
            // Stopping the action leaves the bubble at whatever tilt and size it had reached, so
            // both are put back by hand.
            bubble->setRotation(0);
            bubble->setScale(1);
        }
    }
}

bool MBubbleMng::getBubbleLight(Vec2 cell, int id) {
    const BubbleList chain = findChainAround(cell, id, true);
    // A single match is no chain, and its sleep state is left as it was.
    if (chain.size() <= 1)
        return false;
    for (MBubble* bubble : chain)
        bubble->setManualSleepState(true);
    return true;
}
