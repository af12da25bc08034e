#pragma once

#include "Classes/Game/Home/Map/CustomTableView.h"
#include "Classes/Game/Home/Map/MapPeriod.h"
#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Label;
}
class MapItemCell;

/// The level map: container, data source and delegate of the map home's table. Four design cells serve all its rows.
/// Over them lie the marker, the opened look of the current level ("flower show") and the cloud on the next locked
/// cell. Levels count from 0.
class MapItemLayer : public QCoreLayer, public CustomTableViewDelegate, public CustomTableViewDataSource {
public:
    static constexpr const char* kScrollEvent = "MapItemLayerScrollViewDidScroll";
    /// Answers of `isUnLockMap` besides the number of a table cell.
    static constexpr int kOpensNoCell = -1;
    static constexpr int kOpensLaterCell = 0;

    MapItemLayer();

    static MapItemLayer* Layer();

    int getTotoalLevelNum() const { return _period.levelCount(); }
    int getIndexOfMap(int level) const { return _period.placeOf(level).designCell(); }
    int getMapCellStartLevel(int tableCell) const { return _period.firstLevelOf(tableCell); }
    /// A design cell shows one period at a time: both are null while the level's cell shows another.
    QCoreLayer* getMapItemLevel(int level) const;
    engine::Label* getMapItemLabel(int level) const;
    /// The level's position in this layer.
    engine::Vec2 getOffsetByLevel(int level) const;

    /// Brings the level to the middle of the window, as far as the map's ends allow.
    void toLevelLocation(int level, bool animated, float duration);
    /// Lets the player scroll to every unlocked level.
    void revealUnlockedCells();
    /// Redraws the cells in view, for progress that was not made by playing.
    void refreshPlacedCells();

    void updateCurEffectPos(int level);
    void updateCloudAnimPos(int level);
    void updateCurBtn();
    void updateFlowerShow();
    void updateMapcell(int level);
    /// Marker, current level and the stars of the level just played.
    void showReturnFromLevel();

    /// Whether a level was won since the marker was last placed.
    bool isPassPending() const;
    /// Then scrolls to a new cell, opens the new level, moves the marker there and calls back. Otherwise nothing
    /// happens.
    void playPassLevelAnim(std::function<void()> callback);
    /// The table cell that the level is the first of, if that is one of the first five.
    int isUnLockMap(int level) const;

    // The steps of a variant of the pass sequence that zooms.
    void playShowLevel();
    void onCallFunc(engine::Node* node);
    void playPassLevelAnimFinish2(float y, float seconds, int cell);
    void playPassLevelAnimFinish3(float y, float seconds, int cell);
    void playMapAnimFinish(int cell);

    int numberOfCellsInTableView(CustomTableView* table) override;
    int numberOfUnlockCellsInTableView(CustomTableView* table) override;
    engine::Size tableCellSizeForIndex(CustomTableView* table, int index) override;
    engine::Size tableCellContentSizeForIndex(CustomTableView* table, int index) override;
    int tableCellLevelNumForIndex(CustomTableView*, int index) override { return getMapCellStartLevel(index); }
    CustomTableViewCell* tableCellAtIndex(CustomTableView* table, int index) override;
    void scrollViewDidScroll(engine::ScrollView* view) override;
    void tableCellTouchedHandle(CustomTableView* table, CustomTableViewCell* cell, engine::Touch* touch) override;

    // For callers outside this repository.
    int getIndexByLevel(int level, int tableCell) const { return level - getMapCellStartLevel(tableCell); }

private:
    void setContent();
    void initMapCellSize();
    CustomTableView* table() const;
    MapItemCell* cellOf(int level) const;
    float cellStart(int tableCell) const;
    /// The level whose button the touch is on, if any.
    std::optional<int> levelAt(const engine::Touch* touch) const;
    void scrollTo(float y, float seconds);

    void playPassLevelAnimFinish();
    void openCloud(float y, float seconds, std::function<void()> scrolled);
    void playUnLockLevelAnim();
    void playUnLockLevelAnimFinish();
    void playCurEffectAnim();
    void playCurEffectAnimFinish();

    std::array<engine::WeakPtr<MapItemCell>, MapPeriod::kCells> _cells;
    std::array<engine::Size, MapPeriod::kCells> _rowSizes;
    MapPeriod _period;
    engine::RefPtr<engine::Node> _marker;
    engine::RefPtr<engine::Node> _flower;
    engine::RefPtr<QCoreLayer> _cloud;
    std::function<void()> _onPassed;
    int _markerLevel = 0;
    bool _passing = false;
};

using MapItemLayerLoader = LoaderOf<MapItemLayer>;
