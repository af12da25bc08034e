#pragma once

#include "engine/action/Action.h"
#include "engine/action/Easing.h"
#include "engine/action/Speed.h"
#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

#include <functional>
#include <vector>

/// The ready-made actions, all autoreleased. "To" actions read their start when their turn comes and end exactly on
/// their goal. A wrapper round null is null; lists skip null.
namespace engine::act {

Action* sequence(const std::vector<Action*>& actions);
/// All at once; lasts as long as the longest.
Action* spawn(const std::vector<Action*>& actions);
/// The outermost action of its run, or inside `speed`.
Action* repeatForever(Action* action);
Speed* speed(Action* action, float factor);
/// Runs the action on another node, which it holds. Without a node only calls still run.
Action* targeted(Node* target, Action* action);
/// Sets the tag and hands the action on.
Action* tagged(int tag, Action* action);

Action* delay(float seconds);
Action* call(std::function<void()> function);
Action* callWithNode(std::function<void(Node*)> function);
/// A delay, then a call.
Action* after(float seconds, std::function<void()> function);
/// Calls the function with the progress from 0 to 1 in every step.
Action* tween(float seconds, std::function<void(Node*, float t)> function);
Action* removeSelf();
Action* show();
Action* hide();

Action* moveTo(float seconds, Vec2 position);
Action* moveBy(float seconds, Vec2 delta);
Action* jumpTo(float seconds, Vec2 end, float height, int jumps);
/// A cubic curve; all three points lie in the parent's space.
Action* bezierTo(float seconds, Vec2 control1, Vec2 control2, Vec2 end);
Action* scaleTo(float seconds, float scale);
Action* scaleTo(float seconds, float x, float y);
Action* skewTo(float seconds, float x, float y);
/// The shorter way round.
Action* rotateTo(float seconds, float degrees);
Action* rotateBy(float seconds, float degrees);
Action* fadeTo(float seconds, uint8_t opacity);
Action* fadeIn(float seconds);
Action* fadeOut(float seconds);
Action* tintTo(float seconds, Color3B color);

Action* ease(Easing easing, Action* action, float option = 0);
inline Action* easeIn(Action* action, float rate) {
    return ease(Easing::RateIn, action, rate);
}
inline Action* easeOut(Action* action, float rate) {
    return ease(Easing::RateOut, action, rate);
}
inline Action* easeBackIn(Action* action) {
    return ease(Easing::BackIn, action);
}
inline Action* easeBackOut(Action* action) {
    return ease(Easing::BackOut, action);
}
inline Action* easeSineOut(Action* action) {
    return ease(Easing::SineOut, action);
}
inline Action* easeExponentialIn(Action* action) {
    return ease(Easing::ExponentialIn, action);
}

} // namespace engine::act
