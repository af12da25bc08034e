#pragma once

#include "engine/ui/ScrollView.h"

namespace engine {

class TableView;

class TableViewCell : public Node {
public:
    static constexpr int kNoIndex = -1;

    static TableViewCell* create() { return engine::create<TableViewCell>(); }

    void setIdx(int index) { _index = index; }
    int getIdx() const { return _index; }

private:
    int _index = kNoIndex;
};

class TableViewDataSource {
public:
    virtual ~TableViewDataSource() = default;

    virtual int numberOfCellsInTableView(TableView* table) = 0;
    virtual Size cellSizeForTable(TableView*) { return {}; }
    virtual Size tableCellSizeForIndex(TableView* table, int /*index*/) { return cellSizeForTable(table); }
    virtual TableViewCell* tableCellAtIndex(TableView* table, int index) = 0;
};

class TableViewDelegate : public ScrollViewDelegate {
public:
    virtual void tableCellTouched(TableView* table, TableViewCell* cell) = 0;
};

/// A scrolling row or column that keeps only the cells in view and offers the others for reuse.
class TableView : public ScrollView, private ScrollViewDelegate {
public:
    enum class VerticalFillOrder { TopDown = 0, BottomUp = 1 };

    static TableView* create(TableViewDataSource* source, Size viewSize) {
        return engine::create<TableView>(source, viewSize);
    }

    bool init() override { return init(nullptr, {}); }
    bool init(TableViewDataSource* source, Size viewSize);

    /// Neither is held; a data source that nobody else holds can be the table's user object.
    void setDataSource(TableViewDataSource* source) { _source = source; }
    TableViewDataSource* getDataSource() const { return _source; }
    void setDelegate(TableViewDelegate* delegate) { _tableDelegate = delegate; }
    void setVerticalFillOrder(VerticalFillOrder order);

    void reloadData();
    /// A cell that has left the view, or null.
    TableViewCell* dequeueCell();
    /// Null unless it is in view.
    TableViewCell* cellAtIndex(int index) const;

    void onEnter() override;
    void cleanup() override;
    void onTouchEnded(Touch* touch) override;

private:
    void scrollViewDidScroll(ScrollView* view) override;
    bool isHorizontal() const { return getDirection() == Direction::Horizontal; }
    int cellCount() const { return static_cast<int>(_edges.size()) - 1; }
    float distanceOf(Vec2 containerPoint) const;
    int indexAt(float distance) const;
    void showCell(int index);
    void retireCellsOutside(int first, int last);

    WeakPtr<TableViewDataSource> _source;
    WeakPtr<TableViewDelegate> _tableDelegate;
    /// Where each cell begins in fill order, and where the last one ends.
    std::vector<float> _edges{0};
    std::vector<RefPtr<TableViewCell>> _shownCells;
    std::vector<RefPtr<TableViewCell>> _spareCells;
    VerticalFillOrder _fillOrder = VerticalFillOrder::BottomUp;
    bool _loaded = false;
};

} // namespace engine
