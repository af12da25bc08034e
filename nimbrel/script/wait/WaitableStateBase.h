#pragma once

#include "nimbrel/script/wait/Waiter.h"
#include "runtimes/tree/format/Value.h"

namespace kiv {
class KivBehaviacTree;
}

namespace nimbrel {

/// A waiter that its agent holds and its tree asks for its state. It ends once, and then wakes the tree.
class WaitableStateBase : public Waiter {
public:
    enum class EndDetail { None = 0, NotRewarded = 1, Rewarded = 2 };
    struct RunningState {
        behaviac::EBTStatus status = behaviac::BT_RUNNING;
        EndDetail detail = EndDetail::None;
    };

    /// Becomes the agent's waiter, and runs.
    void runFor(kiv::KivBehaviacTree& agent, TrovikErrorInfo& error);
    void setFatherTree(kiv::KivBehaviacTree* agent);
    RunningState getRunningState() const { return _state; }

protected:
    // The woken tree may let go of this waiter.
    void onSuccessEnd() { end(behaviac::BT_SUCCESS); }
    void onFailureEnd() { end(behaviac::BT_FAILURE); }
    bool isRunning() const { return _state.status == behaviac::BT_RUNNING; }
    /// False once the tree has gone or waits for something else.
    bool isAwaited() const { return _fatherTree.get(); }

    RunningState _state;

private:
    void end(behaviac::EBTStatus status);

    engine::WeakPtr<kiv::KivBehaviacTree> _fatherTree;
};

} // namespace nimbrel
