#include "Classes/Game/Bubble/Blast/BlastArea.h"

#include "Classes/Game/Bubble/MBubbleMng.h"

using namespace engine;

namespace blast {

namespace {

constexpr int kColumnLength = 7;

/// What keeps a bubble out of a blast.
enum class Shield { None, Sleep, SleepOrChain };

void take(BubbleList& found, Vec2 cell, int distance, Shield shield) {
    MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid(cell);
    if (!bubble || !bubble->isValid() || bubble->isSelected())
        return;
    if ((shield != Shield::None && bubble->isSleep()) || (shield == Shield::SleepOrChain && bubble->isChainType()))
        return;
    bubble->setSelected(true);
    bubble->setTag(distance);
    found.push_back(bubble);
}

} // namespace

BubbleList findRings(Vec2 cell, int rings) {
    BubbleList found;
    std::vector<Vec2> inner{cell};
    take(found, cell, 0, Shield::Sleep);
    for (const Vec2 step : MMapDirection::kAll) {
        inner.push_back(MMap::GridWithDirection(cell, step));
        take(found, inner.back(), 1, Shield::Sleep);
    }
    if (rings < 2)
        return found;
    for (const Vec2 neighbor : inner) {
        for (const Vec2 step : MMapDirection::kAll) {
            if (const Vec2 outer = MMap::GridWithDirection(neighbor, step); std::ranges::count(inner, outer) == 0)
                take(found, outer, 2, Shield::None);
        }
    }
    return found;
}

BubbleList findRow(Vec2 cell, bool takesChained) {
    const Shield shield = takesChained ? Shield::Sleep : Shield::SleepOrChain;
    const int start = static_cast<int>(cell.x);
    BubbleList found;
    for (int column = start; column >= 0; --column)
        take(found, {column, cell.y}, start - column, shield);
    for (int column = start + 1; column < MMap::kColumns; ++column)
        take(found, {column, cell.y}, column - start, shield);
    return found;
}

BubbleList findColumn(Vec2 cell) {
    BubbleList found;
    for (int step = 0; step < kColumnLength; ++step) {
        take(found, cell, step, Shield::SleepOrChain);
        cell = MMap::GridWithDirection(cell, step % 2 == 0 ? MMapDirection::TopRight : MMapDirection::TopLeft);
    }
    return found;
}

BubbleList timed(BubbleList bubbles, std::span<const float> timeByDistance, float base) {
    for (MBubble* bubble : bubbles) {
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
