#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class ProgressTimer;
class Sprite;
} // namespace engine

/// A box whose bar fills with every counted step. Pressed when full, it sends a random power bubble to the launcher.
class GamePowerPropBox : public QCoreLayer {
public:
    GamePowerPropBox();

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void setOpacity(uint8_t opacity) override;

    void onButtonClick2();
    void updatePercent(float percent);
    /// The id of a power bubble.
    int getRandomProp() const;

    // For callers outside this repository.
    void renewGamePowePropBox();
    void playGameOverAnim(bool won);

private:
    bool isFull() const;
    void onStep(int count);
    void playIdle();
    void leaveTutorialAndOpen();
    void open();
    void sendTrail();
    void loadProp();

    engine::WeakPtr<engine::Sprite> _barPicture;
    engine::WeakPtr<engine::Node> _flash;
    engine::WeakPtr<engine::ProgressTimer> _bar;
    bool _ready = true;
};

using GamePowerPropBoxLoader = LoaderOf<GamePowerPropBox>;
