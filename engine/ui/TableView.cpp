/*
 * Lays cells out along one axis and fills the view on demand. reloadData asks the data source for
 * the sizes and sums them into _edges; each change of the offset then reaches scrollViewDidScroll,
 * which turns the visible stretch into an index range, retires the cells outside it and requests
 * those that are missing. Retired cells wait in _spareCells until dequeueCell hands them back to
 * the data source.
 */
#include "engine/ui/TableView.h"

#include <algorithm>

namespace engine {

bool TableView::init(TableViewDataSource* source, Size viewSize) {
    if (!initWithViewSize(viewSize))
        return false;
    _source = source;
    setDirection(Direction::Vertical);
    // The table listens to its own scrolling and passes it on to _tableDelegate, which its own
    // setDelegate sets.
    ScrollView::setDelegate(this);
    return true;
}

// Loading waits until the table enters the scene, so direction and fill order can still be set
// after creation.
void TableView::onEnter() {
    if (!_loaded)
        reloadData();
    ScrollView::onEnter();
}

void TableView::cleanup() {
    // Spare cells have no parent, so the cleanup of the children does not reach them.
    for (TableViewCell* cell : _spareCells)
        cell->cleanup();
    ScrollView::cleanup();
}

void TableView::setVerticalFillOrder(VerticalFillOrder order) {
    // Clearing _loaded makes reloadData go to the start position instead of keeping the offset. A
    // table not yet loaded just stores the order.
    if (std::exchange(_fillOrder, order) != order && std::exchange(_loaded, false))
        reloadData();
}

void TableView::reloadData() {
    // No index lies in the empty range from 0 to -1, so this retires every shown cell.
    retireCellsOutside(0, -1);
    _edges = {0};
    for (int index = 0, count = _source ? _source->numberOfCellsInTableView(this) : 0; index < count; ++index) {
        const Size cell = _source->tableCellSizeForIndex(this, index);
        // Cells of 50 and 30 give the edges 0, 50 and 80: one entry more than there are cells.
        _edges.push_back(_edges.back() + (isHorizontal() ? cell.width : cell.height));
    }
    const Size view = getViewSize();
    setContentSize(isHorizontal() ? Size(_edges.back(), view.height) : Size(view.width, _edges.back()));

    const bool startsAtTop = !isHorizontal() && _fillOrder == VerticalFillOrder::TopDown;
    const Vec2 start = {0, startsAtTop ? minContainerOffset().y : 0};
    setContentOffsetInDuration(std::exchange(_loaded, true) ? getContentOffset() : start, 0);
}

TableViewCell* TableView::dequeueCell() {
    if (_spareCells.empty())
        return nullptr;
    TableViewCell* cell = _spareCells.front();
    // Keeps the cell alive for the caller once the list's reference is erased.
    cell->retain();
    cell->autorelease();
    _spareCells.erase(_spareCells.begin());
    return cell;
}

TableViewCell* TableView::cellAtIndex(int index) const {
    const auto found = std::ranges::find(_shownCells, index, &TableViewCell::getIdx);
    return found != _shownCells.end() ? found->get() : nullptr;
}

float TableView::distanceOf(Vec2 containerPoint) const {
    if (isHorizontal())
        return containerPoint.x;
    return _fillOrder == VerticalFillOrder::TopDown ? _edges.back() - containerPoint.y : containerPoint.y;
}

// With the edges 0, 50 and 80, distance 60 gives 1 and an exact 50 also gives 1. A negative
// distance gives -1 and 80 gives 2, one past the last cell, so the result must be limited or
// looked up with cellAtIndex.
int TableView::indexAt(float distance) const {
    return static_cast<int>(std::ranges::upper_bound(_edges, distance) - _edges.begin()) - 1;
}

void TableView::scrollViewDidScroll(ScrollView*) {
    const Vec2 corner = -getContentOffset();
    // Filling from the top measures against the y axis, so the two corners of the view can come in
    // either order.
    const auto [near, far] = std::minmax({distanceOf(corner), distanceOf(corner + getViewSize().center() * 2)});
    const int first = std::max(indexAt(near), 0);
    const int last = std::min(indexAt(far), cellCount() - 1);
    retireCellsOutside(first, last);
    // The data source may reload the table, with fewer cells, while it is asked for one.
    for (int index = first; index <= last && index < cellCount(); ++index)
        if (!cellAtIndex(index))
            showCell(index);
    if (_tableDelegate)
        _tableDelegate->scrollViewDidScroll(this);
}

void TableView::showCell(int index) {
    TableViewCell* cell = _source ? _source->tableCellAtIndex(this, index) : nullptr;
    // Asking for the cell may have reloaded the table, so the index is tested again before _edges
    // is read.
    if (!cell || index >= cellCount())
        return;
    if (std::ranges::find(_shownCells, cell) == _shownCells.end())
        _shownCells.push_back(cell);
    std::erase(_spareCells, cell);

    const float bottom = _fillOrder == VerticalFillOrder::TopDown ? _edges.back() - _edges[index + 1] : _edges[index];
    cell->setIdx(index);
    cell->setAnchorPoint({});
    cell->setPosition(isHorizontal() ? Vec2(_edges[index], 0) : Vec2(0, bottom));
    if (!cell->getParent())
        addChild(cell);
}

void TableView::retireCellsOutside(int first, int last) {
    // Walks a copy, because the loop erases from the list; the copy's references also keep each
    // cell alive meanwhile.
    for (TableViewCell* cell : std::vector(_shownCells)) {
        if (cell->getIdx() >= first && cell->getIdx() <= last)
            continue;
        std::erase(_shownCells, cell);
        _spareCells.push_back(cell);
        cell->setIdx(TableViewCell::kNoIndex);
        cell->removeFromParentAndCleanup(false);
    }
}

void TableView::onTouchEnded(Touch* touch) {
    // Settled before the base class ends the touch, so nothing it does to the finger's state can
    // change the answer.
    const bool tapped = touch && !isTouchMoved() && containsWorldPoint(touch->getLocation());
    ScrollView::onTouchEnded(touch);
    if (!tapped || !_tableDelegate)
        return;
    // The reference keeps the cell alive even if the delegate reloads the table during the call.
    if (const RefPtr<TableViewCell> cell = cellAtIndex(indexAt(distanceOf(convertTouchToContainer(touch)))))
        _tableDelegate->tableCellTouched(this, cell);
}

} // namespace engine
