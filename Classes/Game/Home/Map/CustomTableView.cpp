/*
 * Keeps a long list scrollable with few nodes: the cells that meet the visible window hang in the
 * container, and the others wait in a free list for reuse. The source's sizes become _positions
 * and _extents, on which the lookups between index and offset rest, so these must be rebuilt
 * before cells are placed for changed data. A scroll ends in scrollViewDidScroll, which frees the
 * cells that left the window and asks the source for the missing ones. Touches find their cell by
 * the same lookup and are reported to the delegate.
 */
#include "Classes/Game/Home/Map/CustomTableView.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kNoIndex = CustomTableViewCell::kNoIndex;
/// Room after the last unlocked cell.
constexpr float kLockedMargin = 500;
constexpr float kTapSlop = 50;

} // namespace

CustomTableView* CustomTableView::create(CustomTableViewDataSource* source, Size viewSize, Node* container) {
    auto* table = autoreleased<CustomTableView>();
    table->initWithViewSize(viewSize, container);
    table->setDataSource(source);
    table->_updateCellPositions();
    table->_updateContentSize();
    return table;
}

CustomTableView* CustomTableView::createWithSBX(CustomTableViewDataSource* source, Size viewSize, Node* node) {
    auto* table = autoreleased<CustomTableView>();
    table->initWithSBX(node);
    table->initWithViewSize(viewSize, node);
    table->setDataSource(source);
    table->_updateCellPositions();
    table->_customUpdateContentSize();
    return table;
}

bool CustomTableView::initWithViewSize(Size viewSize, Node* container) {
    if (!ScrollView::initWithViewSize(viewSize, container))
        return false;
    setDirection(Direction::Vertical);
    // The table is its own scroll delegate, and scrollViewDidScroll passes the event on to the
    // table's delegate.
    ScrollView::setDelegate(this);
    return true;
}

void CustomTableView::initWithSBX(Node* node) {
    _sceneFileCellCount = node->getChildrenCount();
    for (const auto children = node->getChildren(); Node * child : children) {
        if (auto* cell = dynamic_cast<CustomTableViewCell*>(child)) {
            // The free list takes its reference before the cell leaves its parent, which may have
            // held the last one.
            _freeCells.emplace_back(cell);
            cell->removeFromParent();
        }
    }
}

void CustomTableView::setVerticalFillOrder(VerticalFillOrder order) {
    if (std::exchange(_fillOrder, order) != order && !_usedCells.empty())
        reloadData();
}

CustomTableViewCell* CustomTableView::cellAtIndex(int index) const {
    const auto found = std::ranges::find(_usedCells, index, &CustomTableViewCell::getIdx);
    return found != _usedCells.end() ? found->get() : nullptr;
}

bool CustomTableView::hasIndex(int index) {
    return _source && index >= 0 && index < _source->numberOfCellsInTableView(this);
}

void CustomTableView::updateCellAtIndex(int index) {
    if (!hasIndex(index))
        return;
    // Freed first, so that the source can dequeue the same cell for this row again.
    if (CustomTableViewCell* cell = cellAtIndex(index))
        _moveCellOutOfSight(cell);
    placeCell(index);
}

// The source must already count the new row. Inserting at 3 while 3, 4 and 5 are placed turns
// these into 4, 5 and 6 before the new 3 is added. The positions are rebuilt first, because the
// shift places cells by them.
void CustomTableView::insertCellAtIndex(int index) {
    if (!hasIndex(index))
        return;
    _updateCellPositions();
    _updateContentSize();
    if (cellAtIndex(index))
        shiftCellsFrom(index, 1);
    placeCell(index);
}

void CustomTableView::removeCellAtIndex(int index) {
    CustomTableViewCell* cell = hasIndex(index) ? cellAtIndex(index) : nullptr;
    if (!cell)
        return;
    _moveCellOutOfSight(cell);
    _updateCellPositions();
    shiftCellsFrom(index, -1);
}

void CustomTableView::shiftCellsFrom(int index, int by) {
    for (CustomTableViewCell* cell : _usedCells) {
        if (cell->getIdx() >= index)
            _setIndexForCell(cell->getIdx() + by, cell);
    }
}

void CustomTableView::reloadData() {
    _sizedDirection = Direction::None;
    // Walks a copy, since _moveCellOutOfSight erases from _usedCells. The reset comes second, so
    // the delegate still sees the old index.
    for (const Cells used = _usedCells; CustomTableViewCell * cell : used) {
        _moveCellOutOfSight(cell);
        cell->reset();
    }
    _updateCellPositions();
    _updateContentSize();
    scrollViewDidScroll(this);
}

CustomTableViewCell* CustomTableView::dequeueCell() {
    return takeFreeCell(_freeCells.begin());
}

// With period 5 and id 2, a free cell last used at 7 fits, since 7 % 5 is 2.
CustomTableViewCell* CustomTableView::dequeueCellByID(int id, int period) {
    return takeFreeCell(std::ranges::find_if(_freeCells, [=](const CustomTableViewCell* cell) {
        return (period != 0 ? cell->getIdx() % period : cell->getIdx()) == id;
    }));
}

CustomTableViewCell* CustomTableView::takeFreeCell(Cells::iterator cell) {
    if (cell == _freeCells.end())
        return nullptr;
    CustomTableViewCell* taken = *cell;
    // The list may hold the last reference, so the cell gets an autoreleased one before the erase
    // and lives on for the caller to place.
    taken->retain();
    taken->autorelease();
    _freeCells.erase(cell);
    return taken;
}

void CustomTableView::_setIndexForCell(int index, CustomTableViewCell* cell) {
    cell->setAnchorPoint({0, 0});
    cell->setPosition(_offsetFromIndex(index));
    cell->setIdx(index);
}

void CustomTableView::placeCell(int index) {
    CustomTableViewCell* cell = _source->tableCellAtIndex(this, index);
    if (!cell)
        return;
    _setIndexForCell(index, cell);
    _addCellIfNecessary(cell);
}

void CustomTableView::_addCellIfNecessary(CustomTableViewCell* cell) {
    const int index = cell->getIdx();
    // Where two overlap, the lower one lies on top.
    if (cell->getParent() != getContainer())
        getContainer()->addChild(cell, cellCount() - index);
    _usedCells.emplace_back(cell);
    cell->refreshUi(_source->tableCellLevelNumForIndex(this, index));
}

// The parameter holds a reference of its own, because a caller may pass the very element of
// _usedCells that is erased here.
void CustomTableView::_moveCellOutOfSight(RefPtr<CustomTableViewCell> cell) {
    if (_tableDelegate)
        _tableDelegate->tableCellWillRecycle(this, cell);
    _freeCells.push_back(cell);
    std::erase(_usedCells, cell.get());
    if (cell->getParent() == getContainer())
        cell->removeFromParent();
}

// Yields one entry more than there are cells: lengths of 100, 150 and 200 give 0, 100, 250 and
// 450. Without a source only the 0 remains, and cellCount is 0.
void CustomTableView::_updateCellPositions() {
    const int count = _source ? _source->numberOfCellsInTableView(this) : 0;
    _positions = {0};
    for (int i = 0; i < count; ++i)
        _positions.push_back(_positions.back() + lengthOf(_source->tableCellSizeForIndex(this, i)));
    _updateCellContentSize();
}

void CustomTableView::_updateCellContentSize() {
    _extents.resize(cellCount());
    for (int i = 0; i < cellCount(); ++i)
        _extents[i] = lengthOf(_source->tableCellContentSizeForIndex(this, i));
}

Size CustomTableView::sizeOfLength(float length) const {
    return isHorizontal() ? Size(length, getViewSize().height) : Size(getViewSize().width, length);
}

void CustomTableView::_updateContentSize() {
    resizeContent(cellCount() > 0 ? sizeOfLength(_positions.back()) : Size());
}

// With two cells unlocked, the second beginning at 100 and covering 180, the height is 100 + 180 +
// 500 = 780.
void CustomTableView::_customUpdateContentSize() {
    const int last = std::min(_source ? _source->numberOfUnlockCellsInTableView(this) : 0, cellCount()) - 1;
    Size size = last >= 0 ? sizeOfLength(_positions[last] + _extents[last]) : Size();
    size.height += kLockedMargin;
    resizeContent(size);
}

void CustomTableView::resizeContent(Size size) {
    setContentSize(size);
    if (std::exchange(_sizedDirection, getDirection()) != getDirection() && isHorizontal())
        setContentOffset({0, 0});
}

Vec2 CustomTableView::_offsetFromIndex(int index) {
    index = std::clamp(index, 0, cellCount());
    if (isHorizontal())
        return {_positions[index], 0};
    if (!fillsTopDown())
        return {0, _positions[index]};
    // Heights grow upward, so a cell stands at the lower edge of its row: with rows of 100, 150
    // and 200 in a content of 450, cell 0 is at 350 and cell 2 at 0.
    return {0, getContentSize().height - _positions[std::min(index + 1, cellCount())]};
}

bool CustomTableView::covers(int index, float distance) const {
    return index >= 0 && index < cellCount() && distance >= _positions[index] &&
           distance <= _positions[index] + _extents[index];
}

int CustomTableView::_indexFromOffset(Vec2 point, bool preferLower) const {
    if (cellCount() == 0)
        return kNoIndex;
    const float distance = isHorizontal() ? point.x : fillsTopDown() ? getContentSize().height - point.y : point.y;
    // Finds the last cell that begins at or before the distance; the final entry is left out, as
    // it is an end. With beginnings 0, 100 and 250 and a first cell covering 120, distance 110
    // gives cell 1, or cell 0 if the lower is preferred.
    const auto begun = std::upper_bound(_positions.begin(), _positions.end() - 1, distance) - _positions.begin();
    const int index = std::max(static_cast<int>(begun) - 1, 0);
    if (preferLower && covers(index - 1, distance))
        return index - 1;
    const bool pastTheEnd = index == cellCount() - 1 && distance > _positions[index] + _extents[index];
    return pastTheEnd ? kNoIndex : index;
}

void CustomTableView::scrollViewDidScroll(ScrollView*) {
    if (cellCount() == 0 || !_source)
        return;
    if (_tableDelegate)
        _tableDelegate->scrollViewDidScroll(this);

    // Offset -200 in a view 300 high at scale 1 shows 200 to 500 of the container. Filled from the
    // top, distances count from the upper edge, hence the swap below.
    Vec2 start = -getContentOffset();
    Vec2 end = start + Vec2(getViewSize().width / getContainer()->getScaleX(),
                            getViewSize().height / getContainer()->getScaleY());
    if (fillsTopDown())
        std::swap(start, end);
    const auto orLast = [this](int index) { return index == kNoIndex ? cellCount() - 1 : index; };
    // At the near edge the lower of two overlapping cells counts, so one that merely reaches into
    // view stays placed.
    const int first = orLast(_indexFromOffset(start, true));
    const int last = orLast(_indexFromOffset(end, false));

    // Runs backward, because freeing a cell erases it from the list being walked.
    for (size_t i = _usedCells.size(); i-- > 0;) {
        if (const int index = _usedCells[i]->getIdx(); index < first || index > last)
            _moveCellOutOfSight(_usedCells[i]);
    }
    for (int index = first; index <= last; ++index) {
        if (!cellAtIndex(index))
            updateCellAtIndex(index);
    }
}

bool CustomTableView::onTouchBegan(Touch* touch) {
    if (!isShown())
        return false;
    const bool claimed = ScrollView::onTouchBegan(touch);
    dropTouchedCell();
    if (claimed && !isTouchMoved()) {
        _touchedCell = cellAtIndex(_indexFromOffset(convertTouchToContainer(touch), true));
        if (_touchedCell && _tableDelegate)
            _tableDelegate->tableCellHighlight(this, _touchedCell);
    }
    return claimed;
}

void CustomTableView::onTouchMoved(Touch* touch) {
    ScrollView::onTouchMoved(touch);
    if (isTouchMoved())
        dropTouchedCell();
}

// Any end inside the view reports tableCellTouched if a cell is still held; tableCellTouchedHandle
// also needs the end within 50 of the start on both axes. A travel of (30, -45) is a tap, one of
// (60, 0) is not.
void CustomTableView::onTouchEnded(Touch* touch) {
    const RefPtr<CustomTableViewCell> cell = _touchedCell;
    dropTouchedCell();
    const bool inView = Rect({}, getViewSize()).contains(convertTouchToNodeSpace(touch));
    if (cell && _tableDelegate && inView && isShown()) {
        _tableDelegate->tableCellTouched(this, cell);
        const Vec2 travel = touch->getLocation() - touch->getStartLocation();
        if (std::abs(travel.x) <= kTapSlop && std::abs(travel.y) <= kTapSlop)
            _tableDelegate->tableCellTouchedHandle(this, cell, touch);
    }
    ScrollView::onTouchEnded(touch);
}

void CustomTableView::onTouchCancelled(Touch* touch) {
    ScrollView::onTouchCancelled(touch);
    dropTouchedCell();
}

void CustomTableView::dropTouchedCell() {
    if (CustomTableViewCell* cell = std::exchange(_touchedCell, nullptr); cell && _tableDelegate)
        _tableDelegate->tableCellUnhighlight(this, cell);
}
