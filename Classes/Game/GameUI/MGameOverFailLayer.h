#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The popup of a lost level, which gives way to the retry dialog at a touch.
class MGameOverFailLayer : public QCoreLayer {
public:
    MGameOverFailLayer();

    static MGameOverFailLayer* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void setContent();
    bool onTouchBegan(engine::Touch* touch) override;

private:
    engine::WeakPtr<engine::Node> _wrapper;
    engine::WeakPtr<engine::Node> _lostLife;
    engine::WeakPtr<engine::Node> _chinUp;
    engine::WeakPtr<engine::Node> _outOfShots;
    bool _closing = false;
};

using MGameOverFailLayerLoader = LoaderOf<MGameOverFailLayer>;
