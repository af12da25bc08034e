#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The scenery behind the board. While the camera comes down, its front slides further than its back.
class GameBackdropLayer : public QCoreLayer {
public:
    GameBackdropLayer();

    /// The backdrop of that number, 1 to 4.
    static GameBackdropLayer* Layer(int number);
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;

    void setHeight(float height);
    /// Slides both layers to rest.
    void startAnim(float seconds);
    /// Also acts on a slide under way.
    void setSpeed(float speed);

    // For callers outside this repository.
    void moveAnim();

private:
    engine::WeakPtr<engine::Node> _back;
    engine::WeakPtr<engine::Node> _front;
    float _speed = 1;
};

using GameBackdropLayerLoader = LoaderOf<GameBackdropLayer>;
