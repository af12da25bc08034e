#pragma once

#include "engine/base/Ref.h"

class Box2dEffectsListener;
class MBubble;
class MGameDropLayer;

/// The way to the physics drop effect. Until somebody creates the drop layer, bubbles handed to it are ignored.
class Box2dEffectsController : public engine::Ref {
public:
    static Box2dEffectsController* getInstance();

    MGameDropLayer* getGameDropLayer() const;
    void addDropBubble(MBubble* bubble);
    void addShootBubble(MBubble* bubble);
    Box2dEffectsListener* getBox2dEffectsListener() const { return _listener; }

    // For callers outside this repository.
    /// The caller adds the layer to the game scene, which then owns it.
    MGameDropLayer* createGameDropLayer(const char* name);
    /// Not owned: clear it before the listener goes.
    void setBox2dEffectsListener(Box2dEffectsListener* listener) { _listener = listener; }
    void setBox2dClick(bool clicked) { _clicked = clicked; }
    bool isBox2dBubbleClick() const { return _clicked; }

private:
    Box2dEffectsController();

    engine::WeakPtr<MGameDropLayer> _layer;
    Box2dEffectsListener* _listener = nullptr;
    bool _clicked = false;
};
