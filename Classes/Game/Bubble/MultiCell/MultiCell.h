#pragma once

#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

/// A triangle with the bubble's own cell on top, or that cell and the six round it.
enum class CellShape { Three, Seven };

/// Makes a kind of bubble cover several cells, and act as one bubble spread over them.
template <class Base>
class MultiCell : public Base {
public:
    std::vector<int> getCoveredCells() const override { return _covered; }
    BubbleList getRelatedMBubbles(bool any, bool chained) override;
    float forceExplode(float time) override;
    float drop(float time) override;

protected:
    bool initWithShape(int id, const BubbleKind& kind, CellShape shape, int index);
    engine::Vec2 getLookOffset() const override;

private:
    /// Cells beside the board or in the ceiling stay uncovered.
    void initRoundBubble(int index);
    void removeOtherBigBubble();

    CellShape _shape = CellShape::Seven;
    int _headIndex = -1;
    std::vector<int> _covered;
};

using MBigBubble = MultiCell<MBubble>;
using MBigBuddy = MultiCell<MSeatedBuddy>;

extern template class MultiCell<MBubble>;
extern template class MultiCell<MSeatedBuddy>;
