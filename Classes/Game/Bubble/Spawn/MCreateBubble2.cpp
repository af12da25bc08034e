/*
 * Counts the shots of the player and creates a bubble each time the count reaches the period, with
 * a colour drawn by weight. The count also drives the pictures: the creator shows "ready" while
 * one more shot would set it off.
 */
#include "Classes/Game/Bubble/Spawn/MCreateBubble2.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Bubble/Spawn/FreeCells.h"

namespace {

constexpr BubbleKind kKind{.item = "CreateBubbleItem", .idle = "normal"};
constexpr float kSinkDistance = 90;

} // namespace

bool MCreateBubble2::init(int period, std::span<const int> weights) {
    _period = period;
    _weights.assign(weights.begin(), weights.end());
    if (!initWithKind(BubbleId::Creator2, kKind))
        return false;
    if (isReady())
        playItemAnim("ready");
    return true;
}

void MCreateBubble2::takeTurn(TurnPhase phase) {
    if (phase == TurnPhase::Spawn)
        shoot();
}

void MCreateBubble2::shoot() {
    // With a period of 3, the first call leaves _shots at 1, the second makes it 2 and shows
    // "ready", and the third fires and starts again from 0.
    if (++_shots == _period) {
        _shots = 0;
        playItemAnim("shoot");
        showLater(getItemAnimTime("shoot"), [this] { shootFinished(); });
        createNewBubble();
    } else if (isReady()) {
        playItemAnim("ready");
    }
}

// With a period of 1 the creator is ready again as soon as the count restarts, so it skips the
// idle picture.
void MCreateBubble2::shootFinished() {
    playItemAnim(isReady() ? "ready" : kKind.idle);
}

// The count has already restarted here, so a turn without a free cell or a drawn colour is not
// made up at the next shot.
void MCreateBubble2::createNewBubble() {
    const std::vector<BubbleNode> cells = findFreeCells(this, MMap::kRows, true);
    const int color = chance::weightedIndex(_weights);
    if (MBubble* bubble = color >= 0 && !cells.empty() ? MBubble::create(color) : nullptr)
        MBubbleMng::getInstance()->addBubbleInGrid(bubble, chance::oneOf(cells).getPoint(), getPosition());
}

void MCreateBubble2::dropEffect() {
    collapse({kKind.item, "dead"}, kSinkDistance);
}
