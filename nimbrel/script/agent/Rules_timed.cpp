#include "engine/draw/ProgressTimer.h"
#include "nimbrel/script/agent/Rules.h"
#include "nimbrel/script/wait/AdWaiter.h"
#include "nimbrel/script/wait/EffectWaiters.h"
#include "nimbrel/script/wait/LoopWaiter.h"
#include "nimbrel/script/wait/NotifyDevelopmentWaiter.h"
#include "nimbrel/script/wait/SubTreeWaiter.h"
#include "nimbrel/timeline/LbNumberIncrease.h"

using namespace engine;
using namespace nimbrel;
using behaviac::truncated;

namespace kiv::rules {
namespace {

/// The waiter before it goes first, so that what it cancels is its own work and not the new one's.
void start(Step& step, const RefPtr<WaitableStateBase>& waiter) {
    waiter->setTrovikKivManager(&step.host);
    step.agent.setWaitableStateBase(waiter);
    waiter->run(step.error);
}

/// For work that may end inside the call: the tree learns of that from its next node.
void wait(Step& step, const RefPtr<WaitableStateBase>& waiter) {
    step.agent.unpark();
    start(step, waiter);
}

void callBack(Step& step, TreeName tree, const RefPtr<AsyncWaiter>& waiter) {
    waiter->setTrovikKivManager(&step.host);
    waiter->setCallbackTree(tree);
    waiter->addToContainer(&step.host);
    waiter->run(step.error);
}

void runAction(Step& step, Node* node, Action* action, Form form) {
    if (form.waits)
        start(step, makeRef<NodeActionWaiter>(node, action));
    else if (form.callbackTree)
        callBack(step, *form.callbackTree, makeRef<NodeActionAsyncWaiter>(node, action));
    else
        node->runAction(action);
}

} // namespace

void rotate(Step& step, Key key, NumberVar seconds, NumberVar degrees, Form form) {
    if (const RefPtr<Node> node = step.node(key))
        runAction(step, node, act::rotateTo(seconds, degrees), form);
}

void scale(Step& step, Key key, NumberVar seconds, NumberVar factor, Form form) {
    if (const RefPtr<Node> node = step.node(key))
        runAction(step, node, act::scaleTo(seconds, factor), form);
}

void fly(Step& step, Key key, Text file, Way way, Form form) {
    const Host::Flight flight{file, {way.x, way.y}, {way.toX, way.toY}, step.agent.temporaryVariablesBool};
    if (form.isPlain())
        return step.ask(&Host::nodeSetAnimAction, key, flight);
    const RefPtr<Node> node = step.node(key);
    if (node && form.waits)
        wait(step, makeRef<NodeAnimWaiter>(node, flight));
    else if (node)
        callBack(step, *form.callbackTree, makeRef<NodeAnimAsyncWaiter>(node, flight));
}

void countUp(Step& step, Key key, NumberVar seconds, NumberVar from, NumberVar to) {
    if (Node* label = step.ask(&Host::getLabelByKey, key))
        label->runAction(kivaction::LbNumberIncrease::create(seconds, truncated<int>(from), truncated<int>(to)));
}

void fillBar(Step& step, Key key, NumberVar seconds, NumberVar from, NumberVar to) {
    if (ProgressTimer* bar = step.ask(&Host::getProgressByKey, key)) {
        bar->runAction(act::tween(seconds, [bar, first = float(from), last = float(to)](Node*, float t) {
            bar->setPercentage(std::lerp(first, last, t));
        }));
    }
}

void awaitTimeline(Step& step, Text id, Form form) {
    const std::optional<int> sequenceId = Host::parseTimeLineId(id, step.error);
    if (form.waits)
        wait(step, makeRef<PlayTimelineWaiter>(step.player(), sequenceId));
    else
        callBack(step, *form.callbackTree, makeRef<PlayTimeLineAsyncWaiter>(step.player(), sequenceId));
}

void stopTimeline(Step& step) {
    if (const Host* file = step.file())
        file->stopTimeLine();
    // What is not there is as good as stopped.
    step.error = {};
}

void callTree(Step& step, TreeName tree) {
    Host* creator = step.file();
    step.reportError();
    wait(step, makeRef<SubTreeWaiter>(tree, step.agent.getCallArguments(), creator));
}

void startLoop(Step& step) {
    wait(step, makeRef<LoopWaiter>(std::string(step.getBlock()), step.agent.getCallArguments()));
}

void notify(Step& step, Text name, Text parameter, Node* node, Form form) {
    wait(step, makeRef<NotifyDevelopmentWaiter>(name, parameter, form.waits, node));
}

void showInterstitial(Step& step, Text placement) {
    wait(step, makeRef<InterstitialAdWaiter>(placement));
}

void showVideo(Step& step, Text placement) {
    wait(step, makeRef<RewardedAdWaiter>(placement));
}

Status reportAndPoll(Step& step) {
    step.agent.onTreeStepStart("");
    return step.poll();
}

} // namespace kiv::rules
