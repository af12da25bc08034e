#pragma once

#include "nimbrel/nodes/KivSafeAreaLayer.h"

#include <vector>

/// A safe-area layer that follows the rectangle that an editing tool gives `EditorKivSafeAreaManager`.
class EditorKivSafeAreaLayer : public KivSafeAreaLayer {
public:
    using KivSafeAreaLayer::updateSafeArea;

    static EditorKivSafeAreaLayer* create() { return engine::create<EditorKivSafeAreaLayer>(); }
    EditorKivSafeAreaLayer();
    ~EditorKivSafeAreaLayer() override;
    bool init() override;
};

/// Knows the living editor layers; it does not own them.
class EditorKivSafeAreaManager {
public:
    static EditorKivSafeAreaManager* getInstance();

    engine::Rect getSafeAreaRect() const { return _safeAreaRect; }
    void addKivSafeAreaLayer(EditorKivSafeAreaLayer* layer);
    void removeKivSafeAreaLayer(EditorKivSafeAreaLayer* layer) { std::erase(_layers, layer); }

    // For callers outside this repository.
    void updateSafeAreaRect(const engine::Rect& area);

private:
    engine::Rect _safeAreaRect;
    std::vector<EditorKivSafeAreaLayer*> _layers;
};
