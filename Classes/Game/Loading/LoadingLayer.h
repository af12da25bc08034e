#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"

/// The screen behind which a scene preloads.
class LoadingLayer : public SceneFileNode<engine::Layer> {
public:
    static LoadingLayer* LoadFromSBXI();

    LoadingLayer();

    /// Centres the node in the place for the bar.
    void addProgressBar(engine::Node* node);

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;

    // For callers outside this repository.
    /// One loading screen for the whole process, until `Dismiss`.
    static LoadingLayer* Show();
    static void Dismiss();
    void onStartClick(engine::Ref*, engine::ControlEvent) {}

private:
    engine::WeakPtr<engine::Node> _barPlace;
    engine::WeakPtr<engine::Node> _wrapper;
    engine::WeakPtr<engine::Node> _background;
};

using LoadingLayerLoader = LoaderOf<LoadingLayer>;

// For callers outside this repository.
inline void LoadingLayerhelp() {}
