#pragma once

#include "Classes/Game/GamePower/LuckyBoxDialog.h"

/// The lucky box inside a level: draws power bubbles for the item button that opened it.
class GamePowerInLuckLayer : public LuckyBoxDialog {
public:
    static GamePowerInLuckLayer* Layer();
    /// Explains an item, unless the player has seen that before.
    static void startItemTutorial(int type);

    /// Draws the prize of the left box (`power::kRainbow`) or the right one (`power::kFire`).
    void setInLuckType(int boxType);
    void setIsLuckFirstShow(bool first) { _firstShow = first; }
    bool checkIsSpecialBox() const;

private:
    float open() override;
    float collect() override;
    void onClosed() override;

    int _boxType = 0;
    int _drawnType = 0;
    int _amount = 0;
    bool _firstShow = false;
};

using GamePowerInLuckLayerLoader = LoaderOf<GamePowerInLuckLayer>;
