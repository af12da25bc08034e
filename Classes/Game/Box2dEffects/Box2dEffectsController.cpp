/*
 * Passes bubbles on to the drop layer created last. The weak pointer does not keep that layer
 * alive: once it is gone, bubbles are ignored again.
 */
#include "Classes/Game/Box2dEffects/Box2dEffectsController.h"

#include "Classes/Game/Box2dEffects/MGameDropLayer.h"

Box2dEffectsController::Box2dEffectsController() = default;

Box2dEffectsController* Box2dEffectsController::getInstance() {
    static auto* instance = new Box2dEffectsController;
    return instance;
}

MGameDropLayer* Box2dEffectsController::createGameDropLayer(const char* name) {
    _layer = MGameDropLayer::Layer();
    // Builds the physics world, without which the layer turns bubbles away.
    if (_layer)
        _layer->initSpriteBatchNode(name);
    return _layer;
}

MGameDropLayer* Box2dEffectsController::getGameDropLayer() const {
    return _layer;
}

void Box2dEffectsController::addDropBubble(MBubble* bubble) {
    if (_layer)
        _layer->addDropBubble(bubble);
}

void Box2dEffectsController::addShootBubble(MBubble* bubble) {
    if (_layer)
        _layer->addShootBubble(bubble);
}
