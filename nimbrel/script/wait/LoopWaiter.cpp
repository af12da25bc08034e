#include "nimbrel/script/wait/LoopWaiter.h"

#include "engine/base/Strings.h"
#include "engine/scene/Node.h"
#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/TrovikKivManager.h"

using namespace engine;

namespace nimbrel {

// Passes that end at once follow each other here, and not from their end notices, where they would pile up on the
// stack.
void LoopWaiter::createTreeAndRun() {
    for (int pass = 0; pass < kPassesPerFrame; ++pass) {
        if (!passEndsAtOnce())
            return;
    }
    if (Node* root = _manager ? _manager->getRootNode() : nullptr)
        root->scheduleOnce(whileAlive(this, [this](float) { createTreeAndRun(); }), 0,
                           format("loop %p", static_cast<void*>(this)));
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
