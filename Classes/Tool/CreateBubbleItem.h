#pragma once

#include "Classes/Tool/SceneFile.h"
#include "Classes/Tool/SceneFileNode.h"
#include "engine/scene/Layer.h"

/// What a bubble asks of its look.
class BubbleAnimation {
public:
    virtual void playAnim(const std::string& name, SceneOwner::Done done, bool removeWhenDone, float delay,
                          bool visibleDuringDelay) = 0;
    virtual void playAnimN(const std::string& name, SceneOwner::DoneWithNode done, float delay,
                           bool visibleDuringDelay) = 0;

protected:
    ~BubbleAnimation() = default;
};

/// The look of a bubble, a decoration or a short effect: a small scene file and its timelines.
class CreateBubbleItem : public SceneFileNode<engine::Layer>, public BubbleAnimation {
public:
    /// Null when the file cannot be read.
    static CreateBubbleItem* LoadFromSBXI(const std::string& name);

    template <class T = engine::Node>
    T* getByName(const std::string& name, std::source_location place = std::source_location::current()) const {
        return getSbxVarByName<T>(name, place);
    }

    void playAnim(const std::string& name, Done done = {}, bool removeWhenDone = false, float delay = 0,
                  bool visibleDuringDelay = false) override;
    void playAnimN(const std::string& name, DoneWithNode done, float delay = 0,
                   bool visibleDuringDelay = false) override;
    /// Plays one of "normal1", "normal2"... after another until the next play operation, calling back after each.
    virtual void playRandAnimInRange(Done done = {});

    void playAnimDelayFinished() override;
    void resetVar() override;
    bool onAssignKIVMemberVariable(engine::Ref* target, const std::string& name, engine::Node* node) override;
    void onNodeLoaded(engine::Node* node, nimbrel::NodeLoader* loader) override;
    void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) override;

private:
    std::string drawTimeline() const;

    engine::WeakPtr<engine::Node> _controlNode;
    bool _randomMode = false;
    int _randomRange = 0;
    Done _randomDone;
};

using CreateBubbleItemLoader = LoaderOf<CreateBubbleItem>;
