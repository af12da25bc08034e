#pragma once

#include "Classes/Game/Box2dEffects/Box2dEffectsListener.h"
#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

/// The stage of the board: the layers that bubbles and their overlays are put into, and the bonus bubbles of a win.
class MGameLayer : public SceneFileNode<engine::Layer>, public Box2dEffectsListener {
public:
    MGameLayer();

    static MGameLayer* Layer();
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    /// Replaces the rotation layer and all that is in it.
    void resetGameLayer();

    /// Scrolls with the board; its child with tag 1 is the rotation layer.
    engine::Layer* getBattleLayer() const { return _battleLayer; }
    engine::Layer* getRotationLayer() const { return _rotationLayer; }
    engine::Node* getBubbleLayer() const { return _bubbleLayer; }
    engine::Node* getItemLayer() const { return _itemLayer; }
    engine::Node* getSnowBatchNode() const { return _snowLayer; }
    engine::Node* getSpdrLayer() const { return _spiderLayer; }
    engine::Node* getSmogLayer() const { return _smogLayer; }
    engine::Node* getBombEffectLayer() const { return _bombEffectLayer; }
    /// Takes the bubbles that fall; it neither scrolls nor turns.
    engine::Layer* getDropLayer() const { return _dropLayer; }

    void setRestBubbleCount(int count);
    void setRestBubbleCountCallback(int count) { setRestBubbleCount(count); }

    /// After the delay throws one bubble a frame from the point, one for each shot left, and then goes on to the win.
    void popBubbles(unsigned count, float delay, const engine::Vec2& from);

    bool onTouchBegan(engine::Touch* touch) override;
    void onTouchEnded(engine::Touch* touch) override;
    void box2dBubbleDieCallback(const engine::Vec2& position, int score, int stillFalling,
                                Box2dBubble* bubble) override;

    // For callers outside this repository.
    engine::Vec2 getPre1Pos() const;
    engine::Vec2 getPre2Pos() const;

private:
    void buildBoardLayers();
    void startBonus();
    void throwBonusBubble();

    engine::WeakPtr<engine::Layer> _battleLayer;
    engine::WeakPtr<engine::Layer> _rotationLayer;
    engine::WeakPtr<engine::Layer> _dropLayer;
    engine::WeakPtr<engine::Node> _bubbleLayer;
    engine::WeakPtr<engine::Node> _itemLayer;
    engine::WeakPtr<engine::Node> _snowLayer;
    engine::WeakPtr<engine::Node> _spiderLayer;
    engine::WeakPtr<engine::Node> _smogLayer;
    engine::WeakPtr<engine::Node> _bombEffectLayer;
    unsigned _bonusCount = 0;
    engine::Vec2 _bonusPoint;
};

using MGameLayerLoader = LoaderOf<MGameLayer>;
