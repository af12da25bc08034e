#pragma once

#include "engine/scene/Node.h"

/// A row of a `CustomTableView`.
class CustomTableViewCell : public engine::Node {
public:
    static constexpr int kNoIndex = -1;

    /// A freed cell keeps its last index: that is its identity for `dequeueCellByID`.
    int getIdx() const { return _index; }
    void setIdx(int index) { _index = index; }
    void reset() { _index = kNoIndex; }
    int getCellZorder() const { return _cellOrder; }
    void setCellOrder(int order) { _cellOrder = order; }

    /// The table has placed the cell, which is to show the levels from this one on.
    virtual void refreshUi(int firstLevel) = 0;

private:
    int _index = kNoIndex;
    int _cellOrder = 0;
};
