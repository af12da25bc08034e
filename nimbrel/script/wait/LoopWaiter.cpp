#include "nimbrel/script/wait/LoopWaiter.h"

#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/TrovikKivManager.h"

namespace nimbrel {

// Passes that end at once follow each other here, and not from their end notices, where they would pile up on the
// stack.
void LoopWaiter::createTreeAndRun() {
    while (passEndsAtOnce()) {
    }
}

/// True when the loop goes on and the next pass is due.
bool LoopWaiter::passEndsAtOnce() {
    if (!isRunning() || !isAwaited())
        return false;
    ++_passes;
    const auto body = _manager ? _manager->createBehaviacTree(_file, _parameters) : nullptr;
    if (!body) {
        _state.status = behaviac::BT_FAILURE;
        return false;
    }
    _body = body;
    body->addKivBehaviacTreeDelegate(this);
    body->setLoop(this);
    _startingPass = true;
    body->runBehaviacTree();
    _startingPass = false;
    return !_body;
}

void LoopWaiter::onTreeRunningEnd(kiv::KivBehaviacTree*, behaviac::EBTStatus, const std::string&) {
    _body.reset();
    if (!_startingPass)
        createTreeAndRun();
}

void LoopWaiter::onLoopEnd() {
    if (_body)
        _body->removeKivBehaviacTreeDelegate(this);
    onSuccessEnd();
}

} // namespace nimbrel
