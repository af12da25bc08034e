/*
 * Spreads one bubble over several cells. initWithShape must store the shape first, because
 * initRoundBubble reads it to work out the covered cells. The neighbour search then goes round
 * every cell the bubble still owns, and both forceExplode and drop schedule removeOtherBigBubble
 * to clear the hidden bubbles out of the rest.
 */
#include "Classes/Game/Bubble/MultiCell/MultiCell.h"

#include "Classes/Game/Bubble/MBubbleMng.h"

using namespace engine;

template <class Base>
bool MultiCell<Base>::initWithShape(int id, const BubbleKind& kind, CellShape shape, int index) {
    _shape = shape;
    initRoundBubble(index);
    return this->initWithKind(id, kind);
}

template <class Base>
void MultiCell<Base>::initRoundBubble(int index) {
    _headIndex = index;
    for (const Vec2 step : MMapDirection::kAll) {
        const int covered = MMap::IndexWithDirection(index, step);
        // Indexes below kColumns make up row 0. A negative head index covers nothing, and a shape
        // of three takes only the steps with a positive y.
        if (index >= 0 && covered >= MMap::kColumns && (_shape == CellShape::Seven || step.y > 0))
            _covered.push_back(covered);
    }
}

template <class Base>
Vec2 MultiCell<Base>::getLookOffset() const {
    return {0, _shape == CellShape::Three ? -MMap::GAME_BUBBLE_RADIUS : 0};
}

template <class Base>
BubbleList MultiCell<Base>::getRelatedMBubbles(bool any, bool chained) {
    const MBubbleMng* board = MBubbleMng::getInstance();
    std::vector<int> cells{this->getCellIndex()};
    // Something else may have grown over one of them.
    std::ranges::copy_if(_covered, std::back_inserter(cells),
                         [&](int index) { return board->getOwnerOfCell(index) == this; });

    BubbleList neighbors;
    for (const int cell : cells) {
        for (const int index : MMap::NeighborIndexes(cell)) {
            const MBubble* owner = board->getOwnerOfCell(index);
            MBubble* neighbor = board->getBubbleMap().at(index);
            // The owner test skips empty cells before the neighbour is used, and also the bubble's
            // own hidden cells. The count keeps a neighbour that touches two cells from being
            // listed twice.
            if (owner && owner != this && neighbor->isRelatedTo(this->getID(), any, chained) &&
                std::ranges::count(neighbors, neighbor) == 0)
                neighbors.push_back(neighbor);
        }
    }
    return neighbors;
}

template <class Base>
float MultiCell<Base>::forceExplode(float time) {
    this->after(time, [this] { removeOtherBigBubble(); });
    return Base::forceExplode(time);
}

template <class Base>
float MultiCell<Base>::drop(float time) {
    this->setVisible(true);
    this->after(time, [this] { removeOtherBigBubble(); });
    return Base::drop(time);
}

template <class Base>
void MultiCell<Base>::removeOtherBigBubble() {
    MBubbleMng* board = MBubbleMng::getInstance();
    // This runs after a delay; a bubble that is still on the grid by then keeps its covered cells.
    if (this->isOnGrid())
        return;
    // Taking the list leaves _covered empty, so a second scheduled call finds nothing to delete.
    for (const int index : std::exchange(_covered, {})) {
        const MBubble* hidden = board->getBubbleMap().at(index);
        // The cell may hold a different bubble by now, so only one with this head index is
        // removed.
        if (hidden && hidden->getHeadIndex() == _headIndex)
            board->deleteBubbleWithLayer(hidden->gridLocation());
    }
    board->validateDelay();
}

// The member templates are defined here and not in the header, so a further base needs its own
// instantiation here and its extern line there.
template class MultiCell<MBubble>;
template class MultiCell<MSeatedBuddy>;
