/*
 * Runs a script as a behaviour tree: runBehaviacTree starts it, update ticks it until it no longer
 * answers "running", and reportEnd then tells observer, host and delegates. A step that must wait
 * leaves a waiter here, which the tree polls during its ticks and which can wake a parked tree
 * through updateBySubTree. Call attach first, because without a host update does nothing.
 */
#include "nimbrel/script/agent/KivBehaviacTree.h"

#include "engine/base/Json.h"
#include "nimbrel/script/agent/ExtraTurn.h"
#include "nimbrel/script/host/ScriptObserver.h"
#include "nimbrel/script/host/TrovikKivManager.h"
#include "nimbrel/script/wait/LoopWaiter.h"

#include <algorithm>

using namespace behaviac;
using namespace nimbrel;
using engine::RefPtr;

namespace kiv {

void KivBehaviacTree::attach(TrovikKivManager* host, std::string name, ScriptObserver* observer,
                             const TreeParameters& parameters) {
    _host = host;
    _name = std::move(name);
    _observer = observer;
    _parameters.bools.insert(parameters.bools.begin(), parameters.bools.end());
    _parameters.strings.insert(parameters.strings.begin(), parameters.strings.end());
}

TreeParameters KivBehaviacTree::getCallArguments() const {
    return {{_callArguments.bools.begin(), _callArguments.bools.end()},
            {_callArguments.strings.begin(), _callArguments.strings.end()}};
}

void KivBehaviacTree::runBehaviacTree() {
    _running = true;
    if (_observer)
        _observer->onTreeStart(_name);
    updateAtOnce();
}

void KivBehaviacTree::updateAtOnce() {
    // The turn lives until the end of this statement, so trees started inside update count as
    // nested. A refused tree stays marked as running and gets its tick from the host's next
    // update.
    if (const ExtraTurn turn; turn.isGranted())
        update();
}

void KivBehaviacTree::update() {
    // Any step may remove the scene; host and agent stay until the tick has returned.
    const RefPtr<TrovikKivManager> host = _host;
    if (!_running || !host || !host->getRootNode())
        return;
    const RefPtr<KivBehaviacTree> self = this;
    const EBTStatus status = btexec();
    // A step may have called stop during the tick; the flag is then already false and no end is
    // reported. Clearing it before the report lets a listener start the tree again.
    if (status != BT_RUNNING && std::exchange(_running, false))
        reportEnd(status);
}

void KivBehaviacTree::reportEnd(EBTStatus status) {
    if (_observer)
        _observer->onTreeEnd(_name, status, {});
    _host->onTreeRunEnd(status, _name);
    // Goes by index, since a delegate may add or remove entries during its call, which would
    // invalidate iterators. Delegates that are gone read as null.
    for (std::size_t i = 0; i < _delegates.size(); ++i) {
        if (KivBehaviacTreeDelegate* delegate = _delegates[i]) {
            // Keeps a delegate that is a Ref alive until its own call has returned.
            const RefPtr<Ref> held = dynamic_cast<Ref*>(delegate);
            delegate->onTreeRunningEnd(this, status, _name);
        }
    }
}

void KivBehaviacTree::updateBySubTree() {
    // A tree that has not yet asked for the waiter's state is not ticked from here; it learns the
    // outcome when it polls.
    if (_parked)
        updateAtOnce();
}

void KivBehaviacTree::stop() {
    if (std::exchange(_running, false))
        btresetcurrent();
    removeAllKivBehaviacTreeDelegate();
    setWaitableStateBase(nullptr);
}

void KivBehaviacTree::setWaitableStateBase(WaitableStateBase* waiter) {
    // Detaching the old waiter comes before attaching the new one, so setting the same waiter
    // again leaves it attached.
    if (_waiter)
        _waiter->setFatherTree(nullptr);
    if (waiter)
        waiter->setFatherTree(this);
    _waiter = waiter;
}

EBTStatus KivBehaviacTree::getWaitableState() {
    _parked = true;
    return pollWaiter();
}

EBTStatus KivBehaviacTree::getRewardVideoAdsState() {
    // Has to be read before pollWaiter, which lets go of a waiter that has succeeded. A success
    // without the reward sets the flag to false.
    if (_waiter && _waiter->getRunningState().status == BT_SUCCESS)
        videoIsSuccess = _waiter->getRunningState().detail == WaitableStateBase::EndDetail::Rewarded;
    return pollWaiter();
}

EBTStatus KivBehaviacTree::pollWaiter() {
    const EBTStatus status = _waiter ? _waiter->getRunningState().status : BT_FAILURE;
    // A failed waiter is kept until another replaces it or the tree stops.
    if (status == BT_SUCCESS)
        setWaitableStateBase(nullptr);
    return status;
}

void KivBehaviacTree::addKivBehaviacTreeDelegate(KivBehaviacTreeDelegate* delegate) {
    _delegates.emplace_back(delegate);
}

void KivBehaviacTree::removeKivBehaviacTreeDelegate(KivBehaviacTreeDelegate* delegate) {
    // Takes out one entry per call, so a delegate that was added twice must be removed twice.
    if (const auto found = std::find(_delegates.begin(), _delegates.end(), delegate); found != _delegates.end())
        _delegates.erase(found);
}

void KivBehaviacTree::setLoop(LoopWaiter* loop) {
    _loop = loop;
}

float KivBehaviacTree::getLoopTimes() const {
    return _loop ? static_cast<float>(_loop->getLoopTimes()) : 0;
}

void KivBehaviacTree::onLoopEnd() {
    // The loop is held only weakly, so this reference keeps it alive through its own call.
    if (const RefPtr<LoopWaiter> loop = _loop)
        loop->onLoopEnd();
}

void KivBehaviacTree::onTreeStepStart(std::string_view blockId) const {
    if (_observer)
        _observer->onStepStart(_name, std::string(blockId));
}

void KivBehaviacTree::processError(std::string_view blockId, const TrovikErrorInfo& error) const {
    // Callers can pass on a step's result unchecked, as None is not reported.
    if (!_observer || error.errorType == TrovikErrorInfo::None)
        return;
    const engine::Json::Object report{{"treeName", _name},
                                      {"blockId", std::string(blockId)},
                                      {"errorType", static_cast<int>(error.errorType)},
                                      {"errorDes", error.errorDes}};
    _observer->onError(engine::Json(report).dump());
}

} // namespace kiv
