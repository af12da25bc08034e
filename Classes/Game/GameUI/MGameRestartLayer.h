#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Label;
}
class GamePowerLuckLayer;

/// The retry dialog: prepares a fresh game of the same level and starts it behind the clouds, or leaves for the map.
class MGameRestartLayer : public QCoreLayer {
public:
    MGameRestartLayer();

    static MGameRestartLayer* Layer();
    /// Puts the dialog on the game scene. `covered` is the popup of a win, which stays beneath it until the level
    /// restarts; after a loss there is none.
    static void openOver(engine::Node* covered);

    void setContent();
    void onStartClick(engine::Ref* sender);
    void onCloseClick(engine::Ref* sender);

private:
    void leaveFor(std::function<void()> next);
    void restartBehindClouds();

    engine::WeakPtr<engine::Label> _levelLabel;
    engine::WeakPtr<engine::Node> _wrapper;
    engine::WeakPtr<engine::Node> _adHolder;
    engine::WeakPtr<GamePowerLuckLayer> _luckyBox;
    engine::WeakPtr<engine::Node> _covered;
    int _savedStars = 0;
    bool _leaving = false;
};

using MGameRestartLayerLoader = LoaderOf<MGameRestartLayer>;
