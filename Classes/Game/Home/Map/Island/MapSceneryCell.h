#pragma once

#include "Classes/Game/Home/Map/CustomTableViewCell.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/QCoreLayer.h"

/// A piece of scenery, whose animations start again wherever the table places it.
class MapSceneryCell : public SceneFileNode<CustomTableViewCell> {
public:
    static MapSceneryCell* Layer() { return SceneFile("MapSceneryCell").read<MapSceneryCell>(); }

    MapSceneryCell() {
        bindControl("onCloseClick", [] {});
    }

    void refreshUi(int) override { screen::restartAllAutoPlay(this); }
};

using MapSceneryCellLoader = LoaderOf<MapSceneryCell>;
