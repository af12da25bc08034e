#pragma once

#include "Classes/Tool/QCoreLayer.h"
#include "engine/base/Value.h"

/// Plays one tutorial over the game, step by step, and takes every touch meanwhile.
class GuideLevelLayer : public QCoreLayer {
public:
    /// What ends a step, and whether the next follows. A valid click lies in the step's touch area, if it has one.
    enum class ActionType { none, animNext, clickNext, animClose, clickClose, clickValidNext, clickValidClose };

    GuideLevelLayer();

    static GuideLevelLayer* Layer();
    void startGuideLayer(int key);
    /// A step that cannot be played closes the tutorial unfinished.
    void nextStep();
    ActionType getActionType() const;
    bool isEveryTime() const;

    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) override;
    bool onTouchBegan(engine::Touch* touch) override;

private:
    const engine::Value& step() const;
    engine::Node* touchArea() const;
    void markFinished() const;
    /// Goes on or closes, if the step's action type is one of the two.
    void advance(ActionType next, ActionType close);

    std::map<std::string, engine::WeakPtr<engine::Node>> _touchAreas;
    engine::WeakPtr<engine::Node> _wrapper;
    int _key = 0;
    int _step = 0;
};

using GuideLevelLayerLoader = LoaderOf<GuideLevelLayer>;
