#include "gorvan_sdk/GorVanClass/GorvanAd/layer/IconStrip.h"

#include <cmath>

using namespace engine;

Size IconStrip::cellSizeForTable(TableView*) {
    return _cells.empty() ? Size() : _cells.front()->getContentSize();
}

void IconStrip::slideIn(float seconds) {
    if (_table)
        _table->removeFromParent();
    if (!_slideHolder)
        return;
    _table = TableView::create(this, _slideHolder->getContentSize());
    _table->setDirection(ScrollView::Direction::Horizontal);
    _table->setDelegate(this);
    _slideHolder->addChild(_table);
    _table->reloadData();

    const float width = std::trunc(cellSizeForTable(_table).width * static_cast<float>(cellCount()));
    _table->setContentOffset({-width, 0});
    _table->setContentOffsetInDuration({}, seconds);
}
