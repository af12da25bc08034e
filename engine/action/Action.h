#pragma once

#include "engine/base/Ref.h"

#include <cstdint>
#include <string>

namespace engine {

class Node;

/// Something that happens to a node over time. The ready-made ones come from the functions of Actions.h.
class Action : public Ref {
public:
    static constexpr int kNoTag = -1;

    Action() = default;
    /// A copy does not run.
    Action(const Action& other) : Ref(other), _duration(other._duration), _tag(other._tag) {}

    virtual std::string description() const;
    /// Null where an action cannot be copied, or turned round.
    virtual Action* clone() const { return nullptr; }
    virtual Action* reverse() const { return nullptr; }
    virtual bool isDone() const = 0;
    virtual void startWithTarget(Node* target) { _target = target; }
    /// At the end, and when the action is stopped early.
    virtual void stop() { _target = nullptr; }
    virtual void step(float dt) = 0;
    /// Shows progress `t`: 0 at the start, exactly 1 at the end; an easing may overshoot in between.
    virtual void update(float /*t*/) {}

    float getDuration() const { return _duration; }
    Node* getTarget() const { return _target; }
    void setTag(int tag) { _tag = tag; }
    int getTag() const { return _tag; }

protected:
    Node* _target = nullptr;
    float _duration = 0;

private:
    friend class ActionManager;

    int _tag = kNoTag;
    Node* _runner = nullptr;
    uint64_t _run = 0;
};

/// Does its work in a single `update`.
class InstantAction : public Action {
public:
    bool isDone() const override { return _done; }
    void startWithTarget(Node* target) override;
    void step(float dt) override;

private:
    bool _done = false;
};

/// Takes a time: the first step shows progress 0, the last exactly 1.
class IntervalAction : public Action {
public:
    explicit IntervalAction(float duration = 0) { initWithDuration(duration); }

    bool initWithDuration(float duration);
    float getElapsed() const { return static_cast<float>(_elapsed); }

    bool isDone() const override;
    void startWithTarget(Node* target) override;
    void step(float dt) override;

protected:
    /// Sixty frames of 1/60 s must make a second, however the floats round.
    static bool hasReached(double time, double moment) { return time + 1e-5 >= moment; }

private:
    double _elapsed = 0;
    bool _firstStep = true;
};

} // namespace engine
