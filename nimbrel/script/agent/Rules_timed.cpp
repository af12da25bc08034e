/*
 * Starts what takes time: effects on nodes, timelines, other trees, loops, notifications and ads.
 * Where a rule takes a Form, it says whether the tree goes on, waits for the end, or has a
 * callback tree run afterwards. Waiters that hold up the agent start through wait(), those with a
 * callback tree through callBack(), while rotation, scaling and counting go to their managers.
 * Errors gather in step.error.
 */
#include "engine/draw/ProgressTimer.h"
#include "nimbrel/script/agent/Rules.h"
#include "nimbrel/script/wait/AdWaiter.h"
#include "nimbrel/script/wait/EffectWaiters.h"
#include "nimbrel/script/wait/LoopWaiter.h"
#include "nimbrel/script/wait/NotifyDevelopmentWaiter.h"
#include "nimbrel/script/wait/SubTreeWaiter.h"
#include "nimbrel/script/wait/TimedActions.h"

using namespace engine;
using namespace nimbrel;

namespace kiv::rules {
namespace {

constexpr int kMostEffects = 1000;

/// Null, with an error, for a node that runs so many effects already that only an endless loop can have started them.
template <class T>
RefPtr<T> unlessCrowded(Step& step, T* node) {
    // A node with 999 running effects still gets another; at 1000 it is refused. A null node
    // passes through without a new error, as the lookup has had its chance to record one.
    if (!node || node->getNumberOfRunningActions() < kMostEffects)
        return node;
    step.error = TrovikErrorInfo::ofAgent("too many effects run on the node already");
    return nullptr;
}

/// For work that may end inside the call: the tree learns of that from its next node.
void wait(Step& step, const RefPtr<WaitableStateBase>& waiter) {
    // Has to come before runFor: afterwards it could undo a state that the waiter has set on the
    // agent in there.
    step.agent.unpark();
    waiter->runFor(step.agent, step.error);
}

void callBack(Step& step, TreeName tree, const RefPtr<AsyncWaiter>& waiter) {
    waiter->runFor({step.host, tree}, step.error);
}

} // namespace

void rotate(Step& step, Key key, NumberVar seconds, NumberVar degrees, Form form) {
    using Rotation = NodeRotationToTrovikManager;
    // The reference keeps the node alive to the end of the call, even if starting the effect takes
    // it out of the scene.
    const RefPtr<Node> node = unlessCrowded(step, step.node(key));
    if (!node)
        return;
    const float duration = seconds, angle = degrees;
    if (form.waits)
        Rotation::NodeRotationToSync(step.agent, node, duration, angle);
    else if (form.callbackTree)
        Rotation::NodeRotationToWithCallback(step.host, node, duration, angle, *form.callbackTree);
    else
        Rotation::NodeRotationToAsyn(node, duration, angle);
}

void scale(Step& step, Key key, NumberVar seconds, NumberVar factor, Form form) {
    using Scaling = NodeScaleToTrovikManager;
    const RefPtr<Node> node = unlessCrowded(step, step.node(key));
    if (!node)
        return;
    const float duration = seconds, goal = factor;
    if (form.waits)
        Scaling::NodeScaleToSync(step.agent, node, duration, goal);
    else if (form.callbackTree)
        Scaling::NodeScaleToWithCallback(step.host, node, duration, goal, *form.callbackTree);
    else
        Scaling::NodeScaleToAsyn(node, duration, goal);
}

void fly(Step& step, Key key, Text file, Way way, Form form) {
    // Carries the agent's temporary bool variables along with the two points, so that the effect
    // can use them.
    const Host::Flight flight{file, {way.x, way.y}, {way.toX, way.toY}, step.agent.temporaryVariablesBool};
    const RefPtr<Node> node = unlessCrowded(step, step.node(key));
    if (!node)
        return;
    // The plain form passes the key and not the node, yet the lookup above is needed for the limit
    // on effects and the early return.
    if (form.isPlain())
        step.ask(&Host::nodeSetAnimAction, key, flight);
    else if (form.waits)
        wait(step, makeRef<NodeAnimWaiter>(node, flight));
    else
        callBack(step, *form.callbackTree, makeRef<NodeAnimAsyncWaiter>(node, flight));
}

// Has no form: the counting runs beside the tree, which goes on at once.
void countUp(Step& step, Key key, NumberVar seconds, NumberVar from, NumberVar to) {
    const RefPtr<Node> label = unlessCrowded(step, step.ask(&Host::getLabelByKey, key));
    if (!label)
        return;
    const float duration = seconds, start = from, end = to;
    LBNumberIncreaseTrovikManager::LBNumberIncreaseAsyn(label, duration, start, end);
}

void fillBar(Step& step, Key key, NumberVar seconds, NumberVar from, NumberVar to) {
    const RefPtr<ProgressTimer> bar = unlessCrowded(step, step.ask(&Host::getProgressByKey, key));
    if (!bar)
        return;
    const float duration = seconds, start = from, end = to;
    ProgressFromToTrovikManager::ProgressFromToAsyn(bar, duration, start, end);
}

// The form must either wait or name a tree. kGoOn does neither, and the second branch dereferences
// callbackTree.
void awaitTimeline(Step& step, Text id, Form form) {
    // The optional goes on unopened, so the waiter has to cope with there being no id.
    const std::optional<int> sequenceId = Host::parseTimeLineId(id, step.error);
    if (form.waits)
        wait(step, makeRef<PlayTimelineWaiter>(step.player(), sequenceId));
    else
        callBack(step, *form.callbackTree, makeRef<PlayTimeLineAsyncWaiter>(step.player(), sequenceId));
}

void stopSubFileTimeline(Step& step, Text path) {
    // What is not there is as good as stopped.
    TrovikErrorInfo unreported;
    step.host.stopSubkivTimeLine(path, unreported);
}

// A wrong path leaves an error and a null creator, but the tree is started all the same. Reporting
// first empties step.error, so that what goes wrong in the start is recorded separately.
void callTree(Step& step, TreeName tree) {
    Host* creator = step.file();
    step.reportError();
    wait(step, makeRef<SubTreeWaiter>(tree, step.agent.getCallArguments(), creator));
}

void startLoop(Step& step) {
    // The block id is only a view of a text that belongs to the call, so the waiter gets a string
    // of its own.
    wait(step, makeRef<LoopWaiter>(std::string(step.getBlock()), step.agent.getCallArguments()));
}

// Uses a waiter even if the tree goes on; form.waits tells it which case it is. A callback tree in
// the form is not looked at.
void notify(Step& step, Text name, Text parameter, Node* node, Form form) {
    wait(step, makeRef<NotifyDevelopmentWaiter>(name, parameter, form.waits, node));
}

void showInterstitial(Step& step, Text placement) {
    wait(step, makeRef<InterstitialAdWaiter>(placement));
}

void showVideo(Step& step, Text placement) {
    wait(step, makeRef<RewardedAdWaiter>(placement));
}

// The state is read after the announcement, so a change made by that is already in the result.
Status reportAndPoll(Step& step) {
    step.agent.onTreeStepStart("");
    return step.poll();
}

} // namespace kiv::rules
