/*
 * Runs rotation, scaling, number counting and bar filling as actions on a node, and connects their
 * ends to the script. In each group the RunAnim function builds the action, and the other three
 * forms lead to it. The Sync and WithCallback forms go through begin, which makes a TimedWait and
 * hands it to an agent or to a host with a callback tree. The Asyn forms call RunAnim directly
 * with no completion, so nothing is told of the end.
 */
#include "nimbrel/script/wait/TimedActions.h"

#include "engine/action/Actions.h"
#include "engine/draw/ProgressTimer.h"
#include "nimbrel/script/wait/AsyncWaiter.h"
#include "nimbrel/script/wait/WaitableStateBase.h"
#include "nimbrel/timeline/LbNumberIncrease.h"

using namespace engine;
using behaviac::truncated;
using kiv::KivBehaviacTree;

namespace nimbrel {
namespace {

/// Waits for the end of what `kRunAnim` starts. `Base` says what that end does: wake the tree, or start a callback
/// tree.
template <class Base, auto kRunAnim>
class TimedWait : public Base {
public:
    // Binds the node and the numbers in the order of kRunAnim's parameters, which leaves only the
    // completion open. The numbers are copied, and the RefPtr keeps the node alive until run.
    explicit TimedWait(auto* node, auto... numbers) : _start(std::bind_front(kRunAnim, RefPtr(node), numbers...)) {}

    /// Lets go of the node, which may be removed during the wait.
    void run(TrovikErrorInfo&) override {
        // The exchange moves the bound call into a temporary that dies with this statement, and
        // the node reference goes with it. That leaves _start empty, so run may be called only
        // once.
        std::exchange(_start, {})(whileAlive(this, [this] { this->onSuccessEnd(); }));
    }

private:
    std::function<void(Completion)> _start;
};

using NodeRotationToWaiter = TimedWait<WaitableStateBase, NodeRotationToTrovikManager::RunAnimRotationTo>;
using NodeRotationToAsyncWaiter = TimedWait<AsyncWaiter, NodeRotationToTrovikManager::RunAnimRotationTo>;
using NodeScaleToWaiter = TimedWait<WaitableStateBase, NodeScaleToTrovikManager::RunAnimScaleTo>;
using NodeScaleToAsyncWaiter = TimedWait<AsyncWaiter, NodeScaleToTrovikManager::RunAnimScaleTo>;
using LBNumberIncreaseWaiter = TimedWait<WaitableStateBase, LBNumberIncreaseTrovikManager::RunAnimLBNumberIncrease>;
using LBNumberIncreaseAsyncWaiter = TimedWait<AsyncWaiter, LBNumberIncreaseTrovikManager::RunAnimLBNumberIncrease>;
using ProgressFromToWaiter = TimedWait<WaitableStateBase, ProgressFromToTrovikManager::RunAnimProgressFromTo>;
using ProgressFromToAsyncWaiter = TimedWait<AsyncWaiter, ProgressFromToTrovikManager::RunAnimProgressFromTo>;

// A given completion becomes the last step of a sequence, so it is reached only after the action
// has finished. With an empty one the action runs by itself.
void runThen(Node* node, Action* action, Completion done) {
    node->runAction(done ? act::sequence({action, act::call(std::move(done))}) : action);
}

/// None of these effects can fail to start, so nobody reads the error record.
template <class Wait>
void begin(auto&& owner, auto* node, auto... numbers) {
    TrovikErrorInfo unused;
    // The reference made here is gone after this statement. A waiter with a callback tree lives on
    // because runFor has put it in the host's container.
    makeRef<Wait>(node, numbers...)->runFor(owner, unused);
}

} // namespace

void NodeRotationToTrovikManager::RunAnimRotationTo(Node* node, float seconds, float degrees, Completion done) {
    runThen(node, act::rotateTo(seconds, degrees), std::move(done));
}

void NodeRotationToTrovikManager::NodeRotationToSync(KivBehaviacTree& agent, Node* node, float seconds, float degrees) {
    // The agent as owner selects the waiter that wakes the tree, while a CallbackTree goes with
    // the AsyncWaiter kind.
    begin<NodeRotationToWaiter>(agent, node, seconds, degrees);
}

void NodeRotationToTrovikManager::NodeRotationToAsyn(Node* node, float seconds, float degrees) {
    RunAnimRotationTo(node, seconds, degrees, {});
}

void NodeRotationToTrovikManager::NodeRotationToWithCallback(TrovikKivManager& host, Node* node, float seconds,
                                                             float degrees, const std::string& tree) {
    // CallbackTree holds only references, but runFor copies the tree's name into the waiter, so
    // the string need not outlive this call.
    begin<NodeRotationToAsyncWaiter>(CallbackTree{host, tree}, node, seconds, degrees);
}

void NodeScaleToTrovikManager::RunAnimScaleTo(Node* node, float seconds, float scale, Completion done) {
    runThen(node, act::scaleTo(seconds, scale), std::move(done));
}

void NodeScaleToTrovikManager::NodeScaleToSync(KivBehaviacTree& agent, Node* node, float seconds, float scale) {
    begin<NodeScaleToWaiter>(agent, node, seconds, scale);
}

void NodeScaleToTrovikManager::NodeScaleToAsyn(Node* node, float seconds, float scale) {
    RunAnimScaleTo(node, seconds, scale, {});
}

void NodeScaleToTrovikManager::NodeScaleToWithCallback(TrovikKivManager& host, Node* node, float seconds, float scale,
                                                       const std::string& tree) {
    // A host that already holds 1000 such waiters lets go of the oldest one to take this one in.
    begin<NodeScaleToAsyncWaiter>(CallbackTree{host, tree}, node, seconds, scale);
}

void LBNumberIncreaseTrovikManager::RunAnimLBNumberIncrease(Node* label, float seconds, float from, float to,
                                                            Completion done) {
    // Both ends lose their fractions before the counting starts, so 3.9 to 7.2 counts from 3 to 7.
    runThen(label, kivaction::LbNumberIncrease::create(seconds, truncated<int>(from), truncated<int>(to)),
            std::move(done));
}

void LBNumberIncreaseTrovikManager::LBNumberIncreaseSync(KivBehaviacTree& agent, Node* label, float seconds, float from,
                                                         float to) {
    // The numbers stay floats in the waiter and are cut to whole ones only when
    // RunAnimLBNumberIncrease is called.
    begin<LBNumberIncreaseWaiter>(agent, label, seconds, from, to);
}

void LBNumberIncreaseTrovikManager::LBNumberIncreaseAsyn(Node* label, float seconds, float from, float to) {
    RunAnimLBNumberIncrease(label, seconds, from, to, {});
}

void LBNumberIncreaseTrovikManager::LBNumberIncreaseAsynWithCallback(TrovikKivManager& host, Node* label, float seconds,
                                                                     float from, float to, const std::string& tree) {
    begin<LBNumberIncreaseAsyncWaiter>(CallbackTree{host, tree}, label, seconds, from, to);
}

void ProgressFromToTrovikManager::RunAnimProgressFromTo(ProgressTimer* bar, float seconds, float from, float to,
                                                        Completion done) {
    // Going from 20 to 80, t = 0.25 sets 35 percent, and a smaller target empties the bar in the
    // same way. The lambda keeps a plain pointer to the bar, and the action that calls it runs on
    // that same bar.
    const auto fill = [=](Node*, float t) { bar->setPercentage(std::lerp(from, to, t)); };
    runThen(bar, act::tween(seconds, fill), std::move(done));
}

void ProgressFromToTrovikManager::ProgressFromToSync(KivBehaviacTree& agent, ProgressTimer* bar, float seconds,
                                                     float from, float to) {
    begin<ProgressFromToWaiter>(agent, bar, seconds, from, to);
}

void ProgressFromToTrovikManager::ProgressFromToAsyn(ProgressTimer* bar, float seconds, float from, float to) {
    RunAnimProgressFromTo(bar, seconds, from, to, {});
}

void ProgressFromToTrovikManager::ProgressFromToAsynWithCallback(TrovikKivManager& host, ProgressTimer* bar,
                                                                 float seconds, float from, float to,
                                                                 const std::string& tree) {
    // At the end of the fill the waiter first leaves the host's container and then starts the
    // tree.
    begin<ProgressFromToAsyncWaiter>(CallbackTree{host, tree}, bar, seconds, from, to);
}

} // namespace nimbrel
