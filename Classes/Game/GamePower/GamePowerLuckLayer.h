#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class ControlButton;
}
class GamePowerLuckCell;

/// The lucky box of the level and retry dialogs. It fills up over the first levels, and from then on gives one item
/// for the level about to be played.
class GamePowerLuckLayer : public QCoreLayer {
public:
    GamePowerLuckLayer();

    static GamePowerLuckLayer* Layer();
    /// Shows the box, unopened, for the level of that index.
    void setContent(int level);
    bool checkIsSpecialBox();

    /// Opens the box; once it is open, starts the level.
    void onLuckClick();
    void onLuckClickHandel();
    void openFiniehd();
    void handleGuideFinger();
    void onAdDeclareClick();

private:
    void givePrize();
    int drawExtraShots() const;
    void reportOpened(int level) const;

    engine::WeakPtr<engine::ControlButton> _button;
    engine::WeakPtr<engine::ControlButton> _adDeclareButton;
    engine::WeakPtr<GamePowerLuckCell> _prize;
    engine::WeakPtr<engine::Node> _hammer;
    engine::WeakPtr<engine::Node> _adMark;
    bool _opened = false;
    bool _special = false;
};

using GamePowerLuckLayerLoader = LoaderOf<GamePowerLuckLayer>;
