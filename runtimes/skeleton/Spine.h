#pragma once

#include "engine/action/Action.h"
#include "runtimes/skeleton/PreviewNode.h"

// Scene files and scripts tell two generations of skeletons apart. One implementation serves both, under two sets of
// classes that a dynamic_cast keeps apart.
namespace skeleton {

class Atlas;

/// Starts an animation on a node of one generation, and leaves any other alone.
template <class Target>
class PlayAction : public engine::InstantAction {
public:
    static PlayAction* create(SkeletonFrame frame) { return engine::autoreleased<PlayAction>(std::move(frame)); }
    explicit PlayAction(SkeletonFrame frame) : _frame(std::move(frame)) {}

    engine::Action* clone() const override { return create(_frame); }
    engine::Action* reverse() const override { return clone(); }
    void update(float) override {
        if (auto* node = dynamic_cast<Target*>(_target))
            node->play(_frame);
    }

private:
    SkeletonFrame _frame;
};

} // namespace skeleton

namespace spine4 {

using skeleton::SkeletonFrame;

class SkeletonAnimation : public skeleton::SkeletonNode {};

using SpineActionInstant = skeleton::PlayAction<SkeletonAnimation>;
using EditorSkeletonAnimation = skeleton::PreviewNode<SkeletonAnimation>;

} // namespace spine4

namespace spine {

using skeleton::SkeletonFrame;
using skeleton::Slot;
using skeleton::SlotData;

class SkeletonAnimation : public skeleton::SkeletonNode {};

using SpineActionInstant = skeleton::PlayAction<SkeletonAnimation>;
using EditorSkeletonAnimation = skeleton::PreviewNode<SkeletonAnimation>;

/// Lets a preview node play from a pose for a time, and then returns it to the setup pose.
class SpineAction : public engine::IntervalAction {
public:
    static SpineAction* create(float seconds, SkeletonFrame frame);
    SpineAction(float seconds, SkeletonFrame frame) : IntervalAction(seconds), _frame(std::move(frame)) {}

    engine::Action* clone() const override { return create(getDuration(), _frame); }
    void startWithTarget(engine::Node* target) override;
    void stop() override;

private:
    SkeletonFrame _frame;
};

/// Adds every region to the sprite-frame cache, under its name followed by ".png".
void createSpriteFrame(const skeleton::Atlas& atlas);

} // namespace spine
