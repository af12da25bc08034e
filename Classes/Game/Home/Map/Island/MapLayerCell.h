#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// One of the two islands that take turns to carry the island map's repeating block of levels.
class MapLayerCell : public QCoreLayer {
public:
    static MapLayerCell* Layer() { return SceneFile("MapLayerCell").read<MapLayerCell>(); }
};

using MapLayerCellLoader = LoaderOf<MapLayerCell>;
