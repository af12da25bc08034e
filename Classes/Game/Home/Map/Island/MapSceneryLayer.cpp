/*
 * Repeats a small set of scenery cells down a long table. Loading collects the cells found under
 * numbered names, and the data source methods map a row to one of them by its remainder modulo the
 * number collected.
 */
#include "Classes/Game/Home/Map/Island/MapSceneryLayer.h"

#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr int kRows = 500;

} // namespace

MapSceneryLayer* MapSceneryLayer::LoadWithCellNum(int count, const std::string& file) {
    auto* layer = SceneFile(file).with<MapSceneryCell>("MapSceneryCell").read<MapSceneryLayer>();
    if (layer)
        layer->setContent(count);
    return layer;
}

void MapSceneryLayer::setContent(int count) {
    for (int number = 1; number <= count; ++number) {
        if (auto* cell = getSbxVarByName<MapSceneryCell>(format("sbxMapItem%d", number))) {
            // The index is taken before the append, so it equals the cell's position in `_cells`.
            // If only numbers 1 and 3 exist, they get 0 and 1.
            cell->setIdx(period());
            _cells.emplace_back(cell);
        }
    }
}

int MapSceneryLayer::numberOfCellsInTableView(CustomTableView*) {
    // Answering zero rows for an empty set keeps the modulo in the other methods from dividing by
    // zero.
    return _cells.empty() ? 0 : kRows;
}

Size MapSceneryLayer::tableCellSizeForIndex(CustomTableView*, int index) {
    return _cells[index % period()]->getContentSize();
}

Size MapSceneryLayer::tableCellContentSizeForIndex(CustomTableView*, int index) {
    return _cells[index % period()]->getBoundingBox().size;
}

CustomTableViewCell* MapSceneryLayer::tableCellAtIndex(CustomTableView* table, int index) {
    return table->dequeueCellByID(index % period(), period());
}
