#pragma once

#include "Classes/Game/Home/Map/Island/MapLayerCell.h"

#include <array>

class MapLayer;

/// The scenery of the island map. Two cells cover a map of any length: the one that has left the screen moves to the
/// far side of the other, and the island map relabels its buttons.
class MapLayer2 : public QCoreLayer {
public:
    enum Direction { kDown = 0, kUp = 1 };

    MapLayer2();

    static MapLayer2* Layer();
    void setContent();

    MapLayerCell* getSbxMapCell1() const { return _cells[0]; }
    MapLayerCell* getSbxMapCell2() const { return _cells[1]; }
    engine::Node* getNode2() const { return _storyOverlay; }
    void setMapLayer(MapLayer* map);
    int getTotalContentSize() const;

    /// After a scroll towards the higher or the lower levels.
    void updateMap(int direction);
    /// After a jump far up the map.
    void adjustStartMapOffset();
    void changeZorder();

    void playAnimCloud(float y, bool withEffect);
    void addCloudEffect();

    void onEnter() override;

    // For callers outside this repository.
    void addChildForNode3(engine::Node* node);
    MapLayer* getMapLayer() const { return _map; }
    /// Lets the overlays follow the scroll offset, and the background in proportion.
    void setNodeOffsetPosition(float offset);
    void setCloudOpacity(uint8_t opacity);

private:
    bool moveCells(bool upward);

    std::array<engine::WeakPtr<MapLayerCell>, 2> _cells;
    engine::WeakPtr<engine::Node> _storyOverlay;
    engine::WeakPtr<engine::Node> _cloudOverlay;
    engine::WeakPtr<engine::Node> _scrolled;
    engine::WeakPtr<engine::Node> _background;
    engine::WeakPtr<engine::Node> _cloud;
    engine::WeakPtr<MapLayer> _map;
    float _lowestCellY = 0;
};

using MapLayer2Loader = LoaderOf<MapLayer2>;
