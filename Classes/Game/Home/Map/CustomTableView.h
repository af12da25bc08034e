#pragma once

#include "Classes/Game/Home/Map/CustomTableViewCell.h"
#include "engine/ui/ScrollView.h"

class CustomTableView;

class CustomTableViewDataSource {
public:
    virtual ~CustomTableViewDataSource() = default;

    virtual int numberOfCellsInTableView(CustomTableView* table) = 0;
    /// How many leading cells the player may scroll to.
    virtual int numberOfUnlockCellsInTableView(CustomTableView* table) = 0;
    /// What spaces the cells.
    virtual engine::Size tableCellSizeForIndex(CustomTableView* table, int index) = 0;
    /// What a cell covers; it may reach into the next one.
    virtual engine::Size tableCellContentSizeForIndex(CustomTableView* table, int index) = 0;
    /// The first level that the cell shows.
    virtual int tableCellLevelNumForIndex(CustomTableView*, int /*index*/) { return 0; }
    virtual engine::Size cellSizeForTable(CustomTableView*) { return {}; }
    /// Null leaves the row empty until the next scroll.
    virtual CustomTableViewCell* tableCellAtIndex(CustomTableView* table, int index) = 0;
};

class CustomTableViewDelegate : public engine::ScrollViewDelegate {
public:
    virtual void tableCellTouched(CustomTableView*, CustomTableViewCell*) {}
    virtual void tableCellHighlight(CustomTableView*, CustomTableViewCell*) {}
    virtual void tableCellUnhighlight(CustomTableView*, CustomTableViewCell*) {}
    virtual void tableCellWillRecycle(CustomTableView*, CustomTableViewCell*) {}
    /// A tap: a touch that ended near where it began.
    virtual void tableCellTouchedHandle(CustomTableView*, CustomTableViewCell*, engine::Touch*) {}
};

/// The scrolling list that carries the level map. Only the cells in view are placed; cells may overlap, may come from a
/// scene file and be reused by identity, and the content may end after the unlocked ones.
class CustomTableView : public engine::ScrollView, public engine::ScrollViewDelegate {
public:
    enum class VerticalFillOrder { TopDown = 0, BottomUp = 1 };

    static CustomTableView* create(CustomTableViewDataSource* source = nullptr, engine::Size viewSize = {},
                                   engine::Node* container = nullptr);
    /// `node` becomes the container, and the cells among its children the free cells. None is placed before the first
    /// change of the offset.
    static CustomTableView* createWithSBX(CustomTableViewDataSource* source, engine::Size viewSize, engine::Node* node);

    bool initWithViewSize(engine::Size viewSize, engine::Node* container = nullptr) override;
    void initWithSBX(engine::Node* node);

    // Neither is held.
    void setDataSource(CustomTableViewDataSource* source) { _source = source; }
    void setDelegate(CustomTableViewDelegate* delegate) { _tableDelegate = delegate; }
    void setVerticalFillOrder(VerticalFillOrder order);

    /// Null unless it is placed.
    CustomTableViewCell* cellAtIndex(int index) const;
    void updateCellAtIndex(int index);
    void reloadData();
    CustomTableViewCell* dequeueCell();
    /// The first free cell whose index leaves that remainder; with period 0, the one of that index.
    CustomTableViewCell* dequeueCellByID(int id, int period);

    /// Where a cell begins in the container; an index outside the table gives the nearer end.
    engine::Vec2 _offsetFromIndex(int index);
    /// The cell that covers a point of the container: of two the lower or the higher, before the first 0, past the last
    /// `kNoIndex`.
    int _indexFromOffset(engine::Vec2 point, bool preferLower) const;
    /// Lets the content end a little after the last unlocked cell.
    void _customUpdateContentSize();

    void scrollViewDidScroll(engine::ScrollView* view) override;
    bool onTouchBegan(engine::Touch* touch) override;
    void onTouchMoved(engine::Touch* touch) override;
    void onTouchEnded(engine::Touch* touch) override;
    void onTouchCancelled(engine::Touch* touch) override;

    // For callers outside this repository.
    int getSbxMapCellNum() const { return _sceneFileCellCount; }
    VerticalFillOrder getVerticalFillOrder() const { return _fillOrder; }
    void insertCellAtIndex(int index);
    void removeCellAtIndex(int index);

private:
    using Cells = std::vector<engine::RefPtr<CustomTableViewCell>>;

    bool isHorizontal() const { return getDirection() == Direction::Horizontal; }
    bool fillsTopDown() const { return !isHorizontal() && _fillOrder == VerticalFillOrder::TopDown; }
    float lengthOf(engine::Size size) const { return isHorizontal() ? size.width : size.height; }
    engine::Size sizeOfLength(float length) const;
    int cellCount() const { return static_cast<int>(_positions.size()) - 1; }
    bool hasIndex(int index);
    bool covers(int index, float distance) const;

    void _updateCellPositions();
    void _updateCellContentSize();
    void _updateContentSize();
    void resizeContent(engine::Size size);
    void _setIndexForCell(int index, CustomTableViewCell* cell);
    void placeCell(int index);
    void _addCellIfNecessary(CustomTableViewCell* cell);
    void _moveCellOutOfSight(engine::RefPtr<CustomTableViewCell> cell);
    void shiftCellsFrom(int index, int by);
    CustomTableViewCell* takeFreeCell(Cells::iterator cell);
    void dropTouchedCell();

    engine::WeakPtr<CustomTableViewDataSource> _source;
    engine::WeakPtr<CustomTableViewDelegate> _tableDelegate;
    /// Where each cell begins along the scroll axis, and where the last one's row ends.
    std::vector<float> _positions{0};
    /// How far each cell's content reaches from there.
    std::vector<float> _extents;
    Cells _usedCells;
    Cells _freeCells;
    engine::WeakPtr<CustomTableViewCell> _touchedCell;
    VerticalFillOrder _fillOrder = VerticalFillOrder::BottomUp;
    Direction _sizedDirection = Direction::None;
    int _sceneFileCellCount = 0;
};
