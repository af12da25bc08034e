#pragma once

#include "Classes/Game/Home/Map/CustomTableView.h"
#include "Classes/Game/Home/Map/Island/MapSceneryCell.h"

/// Container and data source of a table whose rows repeat the scenery cells of one scene file.
class MapSceneryLayer : public QCoreLayer, public CustomTableViewDelegate, public CustomTableViewDataSource {
public:
    /// Cells that the file lacks are left out of the period.
    static MapSceneryLayer* LoadWithCellNum(int count, const std::string& file);

    int numberOfCellsInTableView(CustomTableView* table) override;
    int numberOfUnlockCellsInTableView(CustomTableView* table) override { return numberOfCellsInTableView(table); }
    engine::Size tableCellSizeForIndex(CustomTableView* table, int index) override;
    engine::Size tableCellContentSizeForIndex(CustomTableView* table, int index) override;
    CustomTableViewCell* tableCellAtIndex(CustomTableView* table, int index) override;

private:
    void setContent(int count);
    int period() const { return static_cast<int>(_cells.size()); }

    std::vector<engine::RefPtr<MapSceneryCell>> _cells;
};

using MapSceneryLayerLoader = LoaderOf<MapSceneryLayer>;
