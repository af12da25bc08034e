#include "nimbrel/script/wait/WaitableStateBase.h"

#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/TrovikKivManager.h"

namespace nimbrel {

// The waiter before it goes first, so that what it cancels is its own work and not this one's.
void WaitableStateBase::runFor(kiv::KivBehaviacTree& agent, TrovikErrorInfo& error) {
    setTrovikKivManager(agent.getHost());
    agent.setWaitableStateBase(this);
    run(error);
}

void WaitableStateBase::setFatherTree(kiv::KivBehaviacTree* agent) {
    _fatherTree = agent;
}

void WaitableStateBase::end(behaviac::EBTStatus status) {
    if (!isRunning())
        return;
    _state.status = status;
    if (_fatherTree)
        _fatherTree->updateBySubTree();
}

} // namespace nimbrel
