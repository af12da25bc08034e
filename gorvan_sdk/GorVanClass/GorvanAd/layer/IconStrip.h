#pragma once

#include "engine/render/SpriteFrameCache.h"
#include "engine/ui/TableView.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAd.h"

/// A row of house-ad icons that slides in from the left and scrolls. There are few, so all cells are built at once.
class IconStrip : public engine::Layer, public engine::TableViewDataSource, public engine::TableViewDelegate {
public:
    int numberOfCellsInTableView(engine::TableView*) override { return cellCount(); }
    engine::Size cellSizeForTable(engine::TableView*) override;
    engine::TableViewCell* tableCellAtIndex(engine::TableView*, int index) override { return _cells.at(index); }

protected:
    /// One `Cell` for each icon, in place of those before; none when the cell's file cannot be read.
    template <class Cell>
    void buildCells(const std::vector<IconSbxiPathData>& icons) {
        _cells.clear();
        for (const IconSbxiPathData& icon : icons) {
            if (Cell* cell = Cell::Layer()) {
                engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(icon.plistPath);
                cell->setContent(icon.sbxiPath);
                _cells.emplace_back(cell);
            }
        }
    }
    int cellCount() const { return static_cast<int>(_cells.size()); }
    /// Puts the cells into the slide holder; nothing without one.
    void slideIn(float seconds);

    engine::WeakPtr<engine::Node> _slideHolder;

private:
    std::vector<engine::RefPtr<engine::TableViewCell>> _cells;
    engine::WeakPtr<engine::TableView> _table;
};
