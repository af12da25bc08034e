#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/input/EventListener.h"
#include "engine/ui/ControlButton.h"

/// The house-ad icon on the map: the next one at every visit, or hidden without any. A touch opens that ad.
class GorvanMapIconAdLayer : public SceneFileNode<engine::Layer> {
public:
    GorvanMapIconAdLayer();

    void onEnter() override;
    void onExit() override;

private:
    bool showNextIcon();
    bool openIfTouched(const engine::Touch* touch);

    engine::WeakPtr<engine::ControlButton> _openButton;
    engine::WeakPtr<engine::Node> _iconHolder;
    engine::RefPtr<engine::TouchListener> _listener;
};

using GorvanMapIconAdLayerLoader = LoaderOf<GorvanMapIconAdLayer>;
