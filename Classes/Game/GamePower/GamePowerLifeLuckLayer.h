#pragma once

#include "Classes/Game/GamePower/LuckyBoxDialog.h"

/// The lucky box behind the map's add-life button: draws one to five lives.
class GamePowerLifeLuckLayer : public LuckyBoxDialog {
public:
    static GamePowerLifeLuckLayer* Layer();

private:
    float open() override;
    float collect() override;

    int _amount = 0;
};

using GamePowerLifeLuckLayerLoader = LoaderOf<GamePowerLifeLuckLayer>;
