#include "nimbrel/script/wait/WaitableStateBase.h"

#include "nimbrel/script/agent/KivBehaviacTree.h"

namespace nimbrel {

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
