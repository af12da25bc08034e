/*
 * A lock in the middle of a chain line that holds up the bubbles on the line and in the area it
 * controls. When struck, it bursts and leaves a neutral placeholder in its cell. Shortly
 * afterwards it releases both sets of cells and has the board validated. Cells are plain indexes
 * counted row by row, with the ceiling as the first row.
 */
#include "Classes/Game/Bubble/Chain/MChainBubble.h"

#include "Classes/Game/Bubble/MBubbleMng.h"

using namespace engine;

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never, .burst = {"ChainHeartEffect"}};
constexpr float kReleaseDelay = 0.1f;

// The two directions are opposite, so together they make one straight line through the lock.
std::array<Vec2, 2> directionsOf(int id) {
    switch (id) {
    case BubbleId::ChainHorizontal: return {MMapDirection::Left, MMapDirection::Right};
    case BubbleId::ChainLeft: return {MMapDirection::BottomLeft, MMapDirection::TopRight};
    default: return {MMapDirection::TopLeft, MMapDirection::BottomRight};
    }
}

/// Adds the cells after `index` in that direction, up to a side or the ceiling.
void addRay(std::vector<int>& cells, int index, Vec2 step) {
    // Indexes below `kColumns` belong to the ceiling, so this one test ends the ray there and also
    // at a negative index.
    while ((index = MMap::IndexWithDirection(index, step)) >= MMap::kColumns)
        cells.push_back(index);
}

MBubble* heldBubbleAt(int index) {
    MBubble* bubble = MBubbleMng::getInstance()->getBubbleMap().at(index);
    // Other locks are passed over, so releasing this chain does not change them.
    return bubble && bubble->isValid() && !MBubble::isChainBubble(bubble->getID()) ? bubble : nullptr;
}

} // namespace

bool MChainBubble::init(int id) {
    return initWithKind(id, kKind);
}

std::vector<int> MChainBubble::getContactIndexs(int index) const {
    std::vector<int> cells;
    for (const Vec2 step : directionsOf(getID()))
        addRay(cells, index, step);
    // The lock's own cell is part of the line, which is how the placeholder put there is released
    // too.
    cells.push_back(index);
    return cells;
}

// A slanting chain controls its line and everything to one side of it, found by a ray from each
// cell of the line.
std::vector<int> MChainBubble::getControlledIndexs(int index) const {
    const std::vector<int> line = getContactIndexs(index);
    std::vector<int> cells = line;
    if (getID() == BubbleId::ChainHorizontal) {
        // Covers the full rows between ceiling and lock. With 11 columns and the lock at 47, its
        // row starts at 44, so cells 11 to 43 are added.
        for (int above = MMap::kColumns; above < index - index % MMap::kColumns; ++above)
            cells.push_back(above);
    } else {
        for (const int contact : line)
            addRay(cells, contact, getID() == BubbleId::ChainLeft ? MMapDirection::Left : MMapDirection::Right);
    }
    return cells;
}

float MChainBubble::onStriked(int) {
    // A second strike during the burst would otherwise place another placeholder and release the
    // line twice.
    if (isExplode())
        return 0;
    explode(0);
    // Switched off before the states are copied below, so the placeholder shows only the other
    // chains.
    setChainType(getID(), false);
    // Holds up what hangs from the lock until the line is released, and shows the other chains that cross here.
    if (MBubble* placeholder = MBubble::create(BubbleId::Neutral)) {
        MBubbleMng::getInstance()->putBubbleInGrid(placeholder, gridLocation(), false);
        for (const auto& [chainId, shown] : getAllChainType())
            placeholder->setChainType(chainId, shown);
    }
    after(kReleaseDelay, [this] { removeChainState(); });
    return 0;
}

// Cells on the line lose both the hold and the chain's picture; the rest of the controlled area
// loses only the hold.
void MChainBubble::removeChainState() {
    MBubbleMng* board = MBubbleMng::getInstance();
    for (const int index : getContactIndexs(getCellIndex())) {
        MBubble* bubble = heldBubbleAt(index);
        if (!bubble)
            continue;
        bubble->removeChainMaster(_chainId);
        bubble->setChainType(getID(), false);
        // A placeholder goes once no chain crosses it; one that another chain still crosses has to
        // stay.
        if (bubble->getID() == BubbleId::Neutral && !bubble->isChainType())
            board->deleteBubbleWithLayer(bubble->gridLocation());
    }
    // This set contains the line again, so `removeChainMaster` meets those bubbles a second time.
    // Cells emptied above are skipped.
    for (const int index : getControlledIndexs(getCellIndex())) {
        if (MBubble* bubble = heldBubbleAt(index))
            bubble->removeChainMaster(_chainId);
    }
    // Comes last, so that the board is judged with all of this chain's holds gone.
    board->validateDelay(0, kReleaseDelay);
}
