/*
 * Combines actions into larger ones by passing start, progress and stop on to the actions inside.
 * `Group`, `Targeted` and the eases drive their inner actions through `update` alone, so inner
 * clocks stand still and the outer duration counts. `RepeatForever` is the exception: it calls the
 * inner `step`, because each round needs its own clock. Calls inside may stop or restart the very
 * action that is running them, so the code checks for that after handing over control.
 */
#include "engine/action/Actions.h"
#include "engine/action/EaseAction.h"
#include "engine/scene/Node.h"

#include <algorithm>

namespace engine::act {
namespace {

/// Actions laid out in time: one after the other, or all from the start.
class Group : public IntervalAction {
public:
    enum class Layout { InTurn, Together };

    // Works out when each member begins. Members of 1 s and 2 s begin at 0 and 1 in turn, with a
    // length of 3; together both begin at 0 and the length is 2. An empty list gives a group of no
    // length.
    Group(const std::vector<Action*>& actions, Layout layout) : _layout(layout) {
        for (Action* action : actions) {
            if (!action)
                continue;
            const double begin = layout == Layout::InTurn ? _length : 0;
            _members.push_back({action, begin});
            _length = std::max(_length, begin + action->getDuration());
        }
        initWithDuration(static_cast<float>(_length));
    }

    // One member that cannot be copied makes the whole group impossible to copy, rather than
    // leaving a gap in it.
    Action* clone() const override {
        std::vector<Action*> copies;
        for (const Member& member : _members)
            if (!copies.emplace_back(member.action->clone()))
                return nullptr;
        return autoreleased<Group>(copies, _layout);
    }

    void startWithTarget(Node* target) override {
        IntervalAction::startWithTarget(target);
        // A new number tells an `update` still running further up the stack that its round is
        // over.
        ++_pass;
        _firstOpen = 0;
        for (Member& member : _members)
            member.state = State::Waiting;
        // Members that run together start now, so they read their start values before any of them
        // changes the node. Members in turn start in `update`, after their predecessors have
        // ended.
        if (_layout == Layout::Together)
            for (Member& member : _members)
                begin(member);
    }

    void stop() override {
        ++_pass;
        // `_firstOpen` moves to the end before any member is stopped, so a nested stop finds
        // nothing left to do. Members that never began are not stopped.
        for (size_t i = std::exchange(_firstOpen, _members.size()); i < _members.size(); ++i)
            if (_members[i].state == State::Running)
                end(_members[i]);
        IntervalAction::stop();
    }

    void update(float t) override {
        const unsigned pass = _pass;
        // An easing can make this negative or longer than the group.
        const double time = t * _length;
        // One update may cross several members. With 1 s and 2 s in turn, time 1.5 shows the first
        // its progress 1 and ends it, then begins the second and shows it 0.25. No member is
        // skipped, however long the frame.
        for (size_t i = _firstOpen; i < _members.size(); ++i) {
            Member& member = _members[i];
            if (member.state == State::Ended)
                continue;
            if (member.state == State::Waiting)
                begin(member);
            const float duration = member.action->getDuration();
            // Progress 1 ends every member, whatever the rounding of the sums. Negative time
            // counts as 0, so that a member of no length at the start is over and does not reach
            // the division below.
            const bool isOver = t == 1 || hasReached(std::max(time, 0.0), member.begin + duration);
            member.action->update(isOver ? 1 : static_cast<float>(std::max(time - member.begin, 0.0) / duration));
            // A call may have stopped the group, or started it anew.
            if (pass != _pass)
                return;
            if (isOver)
                end(member);
            else if (_layout == Layout::InTurn)
                return;
            // Moves only past an unbroken run of ended members. Where a later one ends first, it
            // stays among the open ones and the check for `Ended` passes over it.
            if (isOver && i == _firstOpen)
                ++_firstOpen;
        }
    }

private:
    enum class State { Waiting, Running, Ended };

    struct Member {
        RefPtr<Action> action;
        double begin;
        State state = State::Waiting;
    };

    void begin(Member& member) {
        member.state = State::Running;
        member.action->startWithTarget(_target);
    }

    // The state changes before `stop` is called, so that a nested stop of the group does not stop
    // this member twice.
    static void end(Member& member) {
        member.state = State::Ended;
        member.action->stop();
    }

    std::vector<Member> _members;
    Layout _layout;
    double _length = 0;
    size_t _firstOpen = 0;
    unsigned _pass = 0;
};

// Its duration is 0 and its `update` is empty, so a group or an ease around it would never move
// the inner action. It has to be driven through `step`.
class RepeatForever : public IntervalAction {
public:
    explicit RepeatForever(Action* inner) : _inner(inner) {}

    Action* clone() const override { return repeatForever(_inner->clone()); }
    bool isDone() const override { return false; }

    void startWithTarget(Node* target) override {
        IntervalAction::startWithTarget(target);
        _inner->startWithTarget(target);
    }

    void stop() override {
        _inner->stop();
        IntervalAction::stop();
    }

    void step(float dt) override {
        _inner->step(dt);
        // The target is null if the step just taken stopped this action; a new round must not
        // start then.
        if (!_target || !_inner->isDone())
            return;
        const auto* interval = dynamic_cast<IntervalAction*>(_inner.get());
        const float duration = _inner->getDuration();
        // With a duration of 1 and 1.02 elapsed, 0.02 is carried into the next round. An inner
        // action that is not an `IntervalAction` carries nothing over.
        const float leftOver = interval ? std::max(0.0f, interval->getElapsed() - duration) : 0;
        _inner->stop();
        _inner->startWithTarget(_target);
        // The next round begins in this frame, so that rounds do not drift; one that takes no time waits a frame.
        if (duration > 0)
            _inner->step(0);
        // The step of 0 above used up the first step, which ignores its dt, so this one counts. A
        // remainder of a whole round or more is dropped, so at most one new round begins per
        // frame.
        if (_target && leftOver > 0 && leftOver < duration)
            _inner->step(leftOver);
    }

private:
    RefPtr<Action> _inner;
};

// Keeps two nodes apart: `_target` is the one that runs this action, `_other` the one that the
// inner action changes.
class Targeted : public IntervalAction {
public:
    Targeted(Node* target, Action* inner) : IntervalAction(inner->getDuration()), _other(target), _inner(inner) {}

    // The copy acts on the same other node. If the inner action cannot be copied, `targeted` gets
    // null and returns null.
    Action* clone() const override { return targeted(_other, _inner->clone()); }
    void update(float t) override { _inner->update(t); }

    void startWithTarget(Node* target) override {
        IntervalAction::startWithTarget(target);
        _inner->startWithTarget(_other);
    }

    void stop() override {
        _inner->stop();
        IntervalAction::stop();
    }

private:
    RefPtr<Node> _other;
    RefPtr<Action> _inner;
};

class StandardEase : public EaseAction {
public:
    StandardEase(Easing easing, Action* inner, float option) : EaseAction(inner), _easing(easing), _option(option) {}

    // The inner action is copied too, since two eases sharing one would overwrite its target and
    // start values.
    Action* clone() const override { return ease(_easing, getInnerAction()->clone(), _option); }

private:
    float curve(float t) const override { return eased(_easing, t, _option); }

    Easing _easing;
    float _option;
};

} // namespace

Action* sequence(const std::vector<Action*>& actions) {
    return autoreleased<Group>(actions, Group::Layout::InTurn);
}

Action* spawn(const std::vector<Action*>& actions) {
    return autoreleased<Group>(actions, Group::Layout::Together);
}

Action* repeatForever(Action* action) {
    return action ? autoreleased<RepeatForever>(action) : nullptr;
}

Speed* speed(Action* action, float factor) {
    return action ? autoreleased<Speed>(action, factor) : nullptr;
}

Action* targeted(Node* target, Action* action) {
    return action ? autoreleased<Targeted>(target, action) : nullptr;
}

// Changes the given action itself, not a copy.
Action* tagged(int tag, Action* action) {
    if (action)
        action->setTag(tag);
    return action;
}

Action* ease(Easing easing, Action* action, float option) {
    return action ? autoreleased<StandardEase>(easing, action, option) : nullptr;
}

// The call has no length and begins where the delay ends, so it runs in the very step that reaches
// `seconds`; with 0 that is the first step.
Action* after(float seconds, std::function<void()> function) {
    return sequence({delay(seconds), call(std::move(function))});
}

} // namespace engine::act
