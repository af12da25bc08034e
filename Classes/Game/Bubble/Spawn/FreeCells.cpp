/*
 * Searches outwards from a bubble, ring by ring, for empty cells. Selection marks record which
 * bubbles have been reached, so a call wipes any selection made before it. The search ends after
 * the first ring that touches a free cell, once the rings run out, or when no bubble is left to go
 * on from.
 */
#include "Classes/Game/Bubble/Spawn/FreeCells.h"

#include "Classes/Game/Bubble/MBubbleMng.h"

std::vector<BubbleNode> findFreeCells(MBubble* origin, int rings, bool overhang) {
    const BubbleMap& board = MBubbleMng::getInstance()->getBubbleMap();
    MBubble::clearAllSelected();
    origin->setSelected(true);
    std::vector<BubbleNode> free;
    for (BubbleList ring{origin}; free.empty() && !ring.empty() && rings > 0; --rings) {
        for (const MBubble* member : std::exchange(ring, {})) {
            for (const int index : MMap::NeighborIndexes(member->getCellIndex())) {
                // Index 2 * kColumns + 3 is column 3 of row 2.
                const BubbleNode cell{index % MMap::kColumns, index / MMap::kColumns};
                const bool jutsOut = cell.column == MMap::kColumns - 1 && !MMap::IsNotBubbleOffsetForY(cell.row);
                if (index < 0 || (jutsOut && !overhang))
                    continue;
                MBubble* bubble = board.at(index);
                if (!bubble) {
                    free.push_back(cell);
                } else if (!bubble->isSelected() && !bubble->isSleep() && !MBubble::isChainBubble(bubble->getID())) {
                    // Marking it as it is queued, not when it is visited, keeps two members of a
                    // ring from queuing the same neighbour twice.
                    bubble->setSelected(true);
                    ring.push_back(bubble);
                }
            }
        }
    }
    return free;
}
