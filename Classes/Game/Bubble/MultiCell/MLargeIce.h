#pragma once

#include "Classes/Game/Bubble/MultiCell/MultiCell.h"

/// A block of ice: one shot next to it cracks it, a later one breaks it.
class MLargeIce : public MBigBubble {
public:
    static MLargeIce* create(CellShape shape, int index) { return engine::create<MLargeIce>(shape, index); }
    bool init(CellShape shape, int index);

    float onStriked(int shotId) override;
    void explodeEffect() override;
    void dropExplodeEffect() override;

private:
    bool isCracked() const { return getID() != _wholeId; }
    /// The timelines that are still to be shown when it breaks.
    std::vector<std::string> getBreakingTimelines() const;

    int _wholeId = 0;
};

struct MIce3Bubble {
    static MLargeIce* create(int index) { return MLargeIce::create(CellShape::Three, index); }
};

struct MIce7Bubble {
    static MLargeIce* create(int index) { return MLargeIce::create(CellShape::Seven, index); }
};
