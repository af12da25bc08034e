/*
 * Keeps editor layers in step with one shared rectangle. A layer registers when constructed, takes
 * the current rectangle in init and later ones from updateSafeAreaRect, and unregisters when
 * destroyed, so the manager's list holds no dead pointers.
 */
#include "nimbrel/nodes/EditorKivSafeAreaLayer.h"

using namespace engine;

EditorKivSafeAreaLayer::EditorKivSafeAreaLayer() {
    EditorKivSafeAreaManager::getInstance()->addKivSafeAreaLayer(this);
}

EditorKivSafeAreaLayer::~EditorKivSafeAreaLayer() {
    EditorKivSafeAreaManager::getInstance()->removeKivSafeAreaLayer(this);
}

bool EditorKivSafeAreaLayer::init() {
    updateSafeArea(EditorKivSafeAreaManager::getInstance()->getSafeAreaRect());
    return true;
}

EditorKivSafeAreaManager* EditorKivSafeAreaManager::getInstance() {
    // Never deleted, so that layers destroyed at program exit can still unregister.
    static auto* instance = new EditorKivSafeAreaManager;
    return instance;
}

void EditorKivSafeAreaManager::updateSafeAreaRect(const Rect& area) {
    _safeAreaRect = area;
    for (EditorKivSafeAreaLayer* layer : _layers)
        layer->updateSafeArea(area);
}

void EditorKivSafeAreaManager::addKivSafeAreaLayer(EditorKivSafeAreaLayer* layer) {
    if (layer && !std::ranges::count(_layers, layer))
        _layers.push_back(layer);
}
