/*
 * Builds the level map from a few design cells that the table places again and again, and keeps
 * the marker, flower and cloud over the right level. `MapPeriod` translates between a level, its
 * table row and its button, and nearly every method goes through it. Positions come from the
 * design cell plus the start of the row, so they hold for rows out of view too. `_markerLevel`
 * remembers where the marker stands, which may lag behind the player's last level until a win has
 * been shown.
 */
#include "Classes/Game/Home/Map/MapItemLayer.h"

#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/Map/CurLevelEffect.h"
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Home/Map/MapItemCell.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/base/Strings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/text/Label.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int kTableCells = 500;
// Above every cell, whose z is at most the number of cells.
constexpr int kFlowerZ = 999;
constexpr int kMarkerZ = 1000;
constexpr int kCloudZ = 10000;
constexpr float kMarkerHop = 10;

} // namespace

MapItemLayer::MapItemLayer() {
    // Names in the scene file count from 1, the array from 0.
    for (int i = 0; i < MapPeriod::kCells; ++i)
        bindMember(format("sbxMapItem%d", i + 1), _cells[i]);
    bindControl("onCloseClick", [] {});
}

MapItemLayer* MapItemLayer::Layer() {
    auto* map = SceneFile("MapItemLayer").with<MapItemCell>("MapItemCell").read<MapItemLayer>();
    if (map)
        map->setContent();
    return map;
}

void MapItemLayer::setContent() {
    // Comes first because it fills `_period`, on which every lookup by level depends.
    initMapCellSize();
    _cloud = screen::effect("Map_UnLockAnim");
    addChild(_cloud, kCloudZ);
    _flower = screen::effect("FlowerShow");
    addChild(_flower, kFlowerZ);

    _marker = Node::create();
    _marker->setName("marker");
    addChild(_marker, kMarkerZ);
    _markerLevel = lastLevel();
    if (Node* figure = CurLevelEffect::LoadFromSBXI("CurLevelEffect")) {
        _marker->addChild(figure, 1);
        screen::play(figure, "begin");
    }
}

/// The scene file's spacing decides where the next cell starts; only the last one's row is as high as it is itself.
void MapItemLayer::initMapCellSize() {
    MapPeriod::Counts counts{};
    for (int i = 0; i < MapPeriod::kCells; ++i) {
        MapItemCell* cell = _cells[i];
        // A missing cell keeps a zero size and a level count of 0.
        if (!cell)
            continue;
        _rowSizes[i] = cell->getBoundingBox().size;
        // Relies on the positions of the scene file, so it must run before the table moves the
        // cells. Cells at 0 and 900 give the first row a height of 900, even if its picture is 950
        // high and overlaps the next.
        if (i + 1 < MapPeriod::kCells && _cells[i + 1])
            _rowSizes[i].height = _cells[i + 1]->getPositionY() - cell->getPositionY();
        counts[i] = cell->getLevelNum();
        cell->setIdx(i);
    }
    _period = MapPeriod(counts);
}

CustomTableView* MapItemLayer::table() const {
    // Null until this layer is a direct child of the table. Until then `cellStart` answers 0 and
    // `scrollTo` does nothing.
    return dynamic_cast<CustomTableView*>(getParent());
}

MapItemCell* MapItemLayer::cellOf(int level) const {
    return _cells[getIndexOfMap(level)];
}

float MapItemLayer::cellStart(int tableCell) const {
    return table() ? table()->_offsetFromIndex(tableCell).y : 0;
}

QCoreLayer* MapItemLayer::getMapItemLevel(int level) const {
    QCoreLayer* button = cellOf(level) ? cellOf(level)->getMapItemLevel(_period.placeOf(level).button) : nullptr;
    // Levels one period apart share a button. If a period held 60 levels, 5 and 65 would both lead
    // here, and the number stored at the last refresh tells which of them is showing.
    return button && MapItemCell::levelOf(button) == level ? button : nullptr;
}

Label* MapItemLayer::getMapItemLabel(int level) const {
    return getMapItemLevel(level) ? cellOf(level)->getMapItemLabel(_period.placeOf(level).button) : nullptr;
}

Vec2 MapItemLayer::getOffsetByLevel(int level) const {
    const MapPeriod::Place place = _period.placeOf(level);
    // Needs only the button's place in its design cell, not the level it shows now, so it also
    // serves levels whose row is out of view.
    const Vec2 inCell = cellOf(level) ? cellOf(level)->getOffsetByLevel(place.button) : Vec2();
    return inCell + Vec2(0, cellStart(place.tableCell));
}

void MapItemLayer::toLevelLocation(int level, bool animated, float duration) {
    // In a window 1000 high, a level at 1500 puts height 1000 at the bottom edge. Level 0 goes
    // straight to the start of the map.
    scrollTo(level == 0 ? 0 : getOffsetByLevel(level).y - screen::windowSize().height / 2, animated ? duration : 0);
}

/// Brings that height of the map to the bottom of the window.
void MapItemLayer::scrollTo(float y, float seconds) {
    if (!table())
        return;
    // Content of 3000 in a view of 1000 can scroll by 2000. Content shorter than the view gives 0,
    // which also keeps the bounds of the clamp in order.
    const float highest = std::max(table()->getContentSize().height - table()->getViewSize().height, 0.0f);
    table()->setContentOffsetInDuration({getPositionX(), -std::clamp(y, 0.0f, highest)}, seconds);
}

void MapItemLayer::revealUnlockedCells() {
    if (table())
        table()->_customUpdateContentSize();
}

void MapItemLayer::refreshPlacedCells() {
    for (MapItemCell* cell : _cells) {
        // A cell without a parent is not placed in the table, so its index names no row in view.
        if (cell && cell->getParent())
            cell->refreshUi(getMapCellStartLevel(cell->getIdx()));
    }
}

void MapItemLayer::updateCurEffectPos(int level) {
    // After the final win the last level lies past the table, and the marker then stays on the
    // final one.
    _marker->setPosition(getOffsetByLevel(existingLevel(level)));
}

void MapItemLayer::updateCloudAnimPos(int level) {
    const int nextCell = _period.placeOf(existingLevel(level)).tableCell + 1;
    _cloud->setPositionY(cellStart(nextCell));
    // It promises levels behind the clouds.
    screen::setVisible(_cloud->getSbxVarByName("padlock"), levelExists(_period.firstLevelOf(nextCell)));
    // It may have parted over the cell before; here it is closed again.
    if (nimbrel::KIVAnimationManager* player = screen::playerOf(_cloud))
        player->refreshStatusOnFirstFream(player->getSequenceId("2"), 0);
    screen::restartAutoPlay(_cloud);
}

void MapItemLayer::updateCurBtn() {
    const int level = lastLevel();
    const bool pending = isPassPending();
    // While a win waits to be shown, the new level keeps its plain button. The flower is also left
    // out for a level that has no look.
    const bool opened = !pending && LevelLook(level).kind() != LevelLook::kNone;
    if (pending)
        _marker->setPositionY(_marker->getPositionY() + kMarkerHop);
    // The lift adds to the present height, so the marker must be placed anew before this method is
    // called again, or it climbs further each time.
    _flower->setPosition(getOffsetByLevel(level));
    _flower->setVisible(opened);
    if (opened)
        screen::play(_flower, LevelLook(level).current());
    // Flower and button stand in for each other: where the one is shown, the other is hidden. Past
    // the table neither appears.
    screen::setVisible(getMapItemLevel(level), !opened && levelExists(level));
}

void MapItemLayer::updateFlowerShow() {
    const int played = GameModelController::getInstance()->getGameLevel();
    // The level just played may have been an old one, so its stars are redrawn whether or not a
    // new level was won.
    MapItemCell::refreshStarFrame(getMapItemLevel(played), played);
    if (isPassPending())
        updateMapcell(_markerLevel);
}

void MapItemLayer::updateMapcell(int level) {
    QCoreLayer* button = getMapItemLevel(level);
    screen::setVisible(button, true);
    screen::setVisible(getMapItemLabel(level), true);
    MapItemCell::refreshMapCell(button, level);
}

void MapItemLayer::showReturnFromLevel() {
    // With a win pending the old level is kept, because the marker has yet to travel from there.
    if (!isPassPending())
        _markerLevel = lastLevel();
    // An action still running would go on moving the marker after it has been placed.
    _marker->stopAllActions();
    updateCurEffectPos(_markerLevel);
    updateCurBtn();
    // Comes on top of the lift in `updateCurBtn`: a level at height 500 leaves the marker at 510,
    // or at 520 while a win is pending.
    _marker->setPositionY(_marker->getPositionY() + kMarkerHop);
    updateFlowerShow();
}

int MapItemLayer::numberOfCellsInTableView(CustomTableView*) {
    return getTotoalLevelNum() > 0 ? kTableCells : 0;
}

int MapItemLayer::numberOfUnlockCellsInTableView(CustomTableView*) {
    // Rows count from 0, so a current level in row 6 opens 7 rows.
    return _period.placeOf(existingLevel(lastLevel())).tableCell + 1;
}

Size MapItemLayer::tableCellSizeForIndex(CustomTableView*, int index) {
    return _rowSizes[index % MapPeriod::kCells];
}

Size MapItemLayer::tableCellContentSizeForIndex(CustomTableView*, int index) {
    const MapItemCell* cell = _cells[index % MapPeriod::kCells];
    return cell ? cell->getBoundingBox().size : Size();
}

CustomTableViewCell* MapItemLayer::tableCellAtIndex(CustomTableView* table, int index) {
    // With four design cells, row 9 is served by cell 1, the same one as rows 1 and 5.
    return table->dequeueCellByID(index % MapPeriod::kCells, MapPeriod::kCells);
}

void MapItemLayer::scrollViewDidScroll(ScrollView*) {
    EventDispatcher::getInstance()->dispatchCustomEvent(kScrollEvent);
}

std::optional<int> MapItemLayer::levelAt(const Touch* touch) const {
    // Every placed cell is asked: where two overlap, the table names the lower one, but the button may be the upper's.
    for (const MapItemCell* cell : _cells) {
        if (!cell || !cell->getParent())
            continue;
        // The point is converted for each cell, as `handleTableViewCellTouch` compares it with
        // positions inside the cell. An answer of `kNoLevel` or a level past the table fails the
        // next test, and the search goes on.
        const int level = cell->handleTableViewCellTouch(cell->convertTouchToNodeSpace(touch));
        if (levelExists(level))
            return level;
    }
    return std::nullopt;
}

void MapItemLayer::tableCellTouchedHandle(CustomTableView*, CustomTableViewCell*, Touch* touch) {
    const auto level = levelAt(touch);
    if (!level)
        return;
    if (!isLevelOpen(*level)) {
        // A locked level only plays its tap timeline and opens nothing.
        screen::play(getMapItemLevel(*level), LevelLook(*level).lockedTap());
        return;
    }
    MapLevelController::getInstance()->openLevelLayer(*level);
    // Asked for only after the opening, since the dialog may not exist before; if there is none,
    // the touch position is dropped.
    if (MLevelLayer* dialog = MapLevelController::getInstance()->getMLevelLayer())
        dialog->setOpeningClick(touch->getLocation());
}
