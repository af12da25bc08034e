#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The prize of a lucky box: the item's picture and how many of it.
class GamePowerLuckCell : public QCoreLayer {
public:
    static GamePowerLuckCell* Layer();
    void setGamePowerType(int type, int count);
};

using GamePowerLuckCellLoader = LoaderOf<GamePowerLuckCell>;
