#pragma once

#include "Classes/Game/Bubble/MultiCell/MultiCell.h"

/// A buddy of several cells, freed by any shot next to it.
class MLargeBuddy : public MBigBuddy {
public:
    static MLargeBuddy* create(CellShape shape, int index) { return engine::create<MLargeBuddy>(shape, index); }
    bool init(CellShape shape, int index);

    float onStriked(int) override { return drop(0.1f); }
};

struct MBig3Buddy {
    static MLargeBuddy* create(int index) { return MLargeBuddy::create(CellShape::Three, index); }
};

struct MBig7Buddy {
    static MLargeBuddy* create(int index) { return MLargeBuddy::create(CellShape::Seven, index); }
};
