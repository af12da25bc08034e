/*
 * Builds the actions that change a single node or call a function. A property action hands `Tween`
 * a reader for the start value and a function that shows progress; calls go through `Call` instead
 * and run once, in their single `update`. Values are worked out from the start value and the
 * progress, not from the previous frame, so uneven frames add no drift and an easing may run past
 * the goal and come back. Two such actions on the same property overwrite each other, and the
 * later one in a frame wins.
 */
#include "engine/action/Actions.h"
#include "engine/action/FadeTo.h"
#include "engine/scene/Node.h"

namespace engine::act {
namespace {

class Call : public InstantAction {
public:
    explicit Call(std::function<void(Node*)> function) : _function(std::move(function)) {}

    Action* clone() const override { return autoreleased<Call>(*this); }
    // `_target` is null when the action was started without a node, and the function then gets
    // that null.
    void update(float) override { _function(_target); }

private:
    std::function<void(Node*)> _function;
};

// Inherits the empty `update`, so nothing happens but the passing of time.
class Delay : public IntervalAction {
public:
    using IntervalAction::IntervalAction;

    Action* clone() const override { return autoreleased<Delay>(*this); }
};

/// Reads a start value from the node when its turn comes, then shows every progress from that value.
template <class Read, class Show>
class Tween : public IntervalAction {
public:
    Tween(float seconds, Read read, Show show) : IntervalAction(seconds), _read(read), _show(std::move(show)) {}

    // The copy takes the old `_from` along, but its own start reads a new one before anything is
    // shown.
    Action* clone() const override { return autoreleased<Tween>(*this); }

    void startWithTarget(Node* target) override {
        IntervalAction::startWithTarget(target);
        if (target)
            _from = std::invoke(_read, *target);
    }

    // Without a node there is no start value either, so nothing is shown, yet the time still runs
    // and a sequence goes on as usual.
    void update(float t) override {
        if (_target)
            _show(*_target, _from, t);
    }

private:
    Read _read;
    Show _show;
    std::remove_cvref_t<std::invoke_result_t<Read, Node&>> _from{};
};

template <class Read, class Show>
Action* tweenFrom(float seconds, Read read, Show show) {
    return autoreleased<Tween<Read, Show>>(seconds, read, std::move(show));
}

/// Exact at both ends, and still where they are equal.
Vec2 between(Vec2 from, Vec2 to, float t) {
    return {std::lerp(from.x, to.x, t), std::lerp(from.y, to.y, t)};
}

// Wraps a change that needs a node, so that an action started without one does nothing instead of
// dereferencing null.
Action* onNode(void (*change)(Node&)) {
    return callWithNode([change](Node* node) {
        if (node)
            change(*node);
    });
}

} // namespace

Action* delay(float seconds) {
    return autoreleased<Delay>(seconds);
}

// Calling an empty `std::function` throws, so an empty one becomes a delay of no length, which
// still fills its place in a list.
Action* call(std::function<void()> function) {
    return function ? callWithNode([function = std::move(function)](Node*) { function(); }) : delay(0);
}

Action* callWithNode(std::function<void(Node*)> function) {
    return function ? autoreleased<Call>(std::move(function)) : delay(0);
}

// `Tween` must read something at the start, so the tag serves as a cheap value that the lambda
// ignores.
Action* tween(float seconds, std::function<void(Node*, float)> function) {
    return tweenFrom(seconds, &Node::getTag,
                     [function = std::move(function)](Node& node, int, float t) { function(&node, t); });
}

Action* removeSelf() {
    return onNode([](Node& node) { node.removeFromParent(); });
}

Action* show() {
    return onNode([](Node& node) { node.setVisible(true); });
}

Action* hide() {
    return onNode([](Node& node) { node.setVisible(false); });
}

Action* moveTo(float seconds, Vec2 position) {
    return tweenFrom(seconds, &Node::getPosition,
                     [=](Node& node, Vec2 from, float t) { node.setPosition(between(from, position, t)); });
}

// The goal depends on where the node is at the start: from (10, 0) with a delta of (20, 0),
// half-way is (20, 0). Running it again moves the node on by another delta.
Action* moveBy(float seconds, Vec2 delta) {
    return tweenFrom(seconds, &Node::getPosition,
                     [=](Node& node, Vec2 from, float t) { node.setPosition(from + delta * t); });
}

Action* jumpTo(float seconds, Vec2 end, float height, int jumps) {
    return tweenFrom(seconds, &Node::getPosition, [=](Node& node, Vec2 from, float t) {
        // The fraction of the current jump. With 2 jumps, t = 0.25 gives phase 0.5, the top of the
        // first, where 4 * 0.5 * 0.5 lifts the node by the full height. At t = 1 the phase is 0,
        // so the node lands on `end`; with 0 jumps it slides in a straight line.
        const float phase = std::fmod(t * static_cast<float>(jumps), 1.0f);
        node.setPosition(between(from, end, t) + Vec2(0, 4 * height * phase * (1 - phase)));
    });
}

Action* bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
    return tweenFrom(seconds, &Node::getPosition, [=](Node& node, Vec2 from, float t) {
        // The four weights add up to 1. At t = 1 `rest` is 0 and `end` alone remains.
        const float rest = 1 - t;
        node.setPosition(from * (rest * rest * rest) + control1 * (3 * rest * rest * t) +
                         control2 * (3 * rest * t * t) + end * (t * t * t));
    });
}

Action* scaleTo(float seconds, float scale) {
    return scaleTo(seconds, scale, scale);
}

Action* scaleTo(float seconds, float x, float y) {
    const auto read = [](Node& node) { return Vec2(node.getScaleX(), node.getScaleY()); };
    return tweenFrom(seconds, read, [=](Node& node, Vec2 from, float t) {
        node.setScaleX(std::lerp(from.x, x, t));
        node.setScaleY(std::lerp(from.y, y, t));
    });
}

Action* skewTo(float seconds, float x, float y) {
    const auto read = [](Node& node) { return Vec2(node.getSkewX(), node.getSkewY()); };
    return tweenFrom(seconds, read, [=](Node& node, Vec2 from, float t) {
        node.setSkewX(std::lerp(from.x, x, t));
        node.setSkewY(std::lerp(from.y, y, t));
    });
}

Action* rotateTo(float seconds, float degrees) {
    return tweenFrom(seconds, &Node::getRotation, [=](Node& node, float from, float t) {
        // `remainder` brings the turn within -180..180: from 350 to 10 it is 20, not -340. The
        // node thus passes through 360 towards 370, and the last step writes the 10 that was asked
        // for.
        node.setRotation(t == 1 ? degrees : from + std::remainder(degrees - from, 360.0f) * t);
    });
}

Action* rotateBy(float seconds, float degrees) {
    return tweenFrom(seconds, &Node::getRotation,
                     [=](Node& node, float from, float t) { node.setRotation(from + degrees * t); });
}

Action* fadeTo(float seconds, uint8_t opacity) {
    return autoreleased<FadeTo>(seconds, opacity);
}

Action* fadeIn(float seconds) {
    return fadeTo(seconds, 255);
}

Action* fadeOut(float seconds) {
    return fadeTo(seconds, 0);
}

Action* tintTo(float seconds, Color3B color) {
    return tweenFrom(seconds, &Node::getColor, [=](Node& node, Color3B from, float t) {
        // Blends each channel as a float, and `toByte` turns the result back into a byte.
        const auto mix = [t](float a, float b) { return toByte(std::lerp(a, b, t)); };
        node.setColor({mix(from.r, color.r), mix(from.g, color.g), mix(from.b, color.b)});
    });
}

} // namespace engine::act
