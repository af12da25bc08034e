/*
 * Turns a cell into the list of bubbles a blast reaches, then times them and sets them off. The
 * searches share one gate, which marks a bubble as selected and keeps its distance in the tag;
 * timed() reads the tag to pick a delay, and setOff() reads that delay. The calls therefore go
 * search, timed, setOff. Nothing here clears the marks, so a later search skips what an earlier
 * one took.
 */
#include "Classes/Game/Bubble/Blast/BlastArea.h"

#include "Classes/Game/Bubble/MBubbleMng.h"

using namespace engine;

namespace blast {

namespace {

constexpr int kColumnLength = 7;

/// What keeps a bubble out of a blast.
enum Shield { None = 0, Sleep = 1, Chain = 2, Arrival = 4 };

// Appends the cell's bubble unless there is none, the row is below 1, or the bubble is already
// marked or shielded. A shield counts only if its bit is in shields, so None lets a sleeping
// bubble through.
void take(BubbleList& found, Vec2 cell, int distance, int shields) {
    MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid(cell);
    const bool isCeiling = cell.y < 1;
    if (!bubble || isCeiling || bubble->isSelected())
        return;
    if ((shields & Sleep && bubble->isSleep()) || (shields & Chain && bubble->isChainType()) ||
        (shields & Arrival && !bubble->isValid()))
        return;
    bubble->setSelected(true);
    bubble->setTag(distance);
    found.push_back(bubble);
}

} // namespace

BubbleList findNeighbors(Vec2 cell) {
    BubbleList found;
    for (const Vec2 step : MMapDirection::kAll)
        take(found, MMap::GridWithDirection(cell, step), 1, Sleep);
    take(found, cell, 0, Sleep);
    return found;
}

BubbleList findTwoRings(Vec2 cell) {
    BubbleList found;
    std::vector<Vec2> inner{cell};
    take(found, cell, 0, Sleep);
    for (const Vec2 step : MMapDirection::kAll) {
        inner.push_back(MMap::GridWithDirection(cell, step));
        take(found, inner.back(), 1, Sleep);
    }
    // Several inner cells share an outer one; the mark from the first take keeps its bubble from
    // being listed twice.
    for (const Vec2 neighbor : inner) {
        for (const Vec2 step : MMapDirection::kAll) {
            if (const Vec2 outer = MMap::GridWithDirection(neighbor, step); std::ranges::count(inner, outer) == 0)
                take(found, outer, 2, None);
        }
    }
    return found;
}

BubbleList findRow(Vec2 cell, bool takesChained) {
    const int shields = Sleep | Arrival | (takesChained ? None : Chain);
    const int start = static_cast<int>(cell.x);
    BubbleList found;
    for (int column = start; column >= 0; --column)
        take(found, {column, cell.y}, start - column, shields);
    for (int column = start + 1; column < MMap::kColumns; ++column)
        take(found, {column, cell.y}, column - start, shields);
    return found;
}

BubbleList findColumn(Vec2 cell) {
    BubbleList found;
    for (int step = 0; step < kColumnLength; ++step) {
        take(found, cell, step, Sleep | Arrival | Chain);
        cell = MMap::GridWithDirection(cell, step % 2 == 0 ? MMapDirection::TopRight : MMapDirection::TopLeft);
    }
    return found;
}

BubbleList timed(BubbleList bubbles, std::span<const float> timeByDistance, float base) {
    for (MBubble* bubble : bubbles) {
        // A distance beyond the table reads its last entry: with three times, distance 5 uses
        // index 2. The table must not be empty, or size() - 1 wraps round.
        const size_t distance = std::min<size_t>(bubble->getTag(), timeByDistance.size() - 1);
        bubble->setTempExplodeTime(timeByDistance[distance] + base);
    }
    return bubbles;
}

float setOff(const BubbleList& bubbles, float time) {
    float end = time;
    for (MBubble* bubble : bubbles)
        end = std::max(end, bubble->explode(bubble->getTempExplodeTime() + time));
    return end;
}

} // namespace blast
