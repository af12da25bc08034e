/*
 * Creates the other tree in the creator's host and listens for its end, which ends this wait.
 */
#include "nimbrel/script/wait/SubTreeWaiter.h"

#include "nimbrel/script/agent/KivBehaviacTree.h"
#include "nimbrel/script/host/TrovikKivManager.h"

namespace nimbrel {

SubTreeWaiter::SubTreeWaiter(std::string file, TreeParameters parameters, TrovikKivManager* creator)
    : _file(std::move(file)), _parameters(std::move(parameters)), _creator(creator) {}

void SubTreeWaiter::createTreeAndRun() {
    const auto subTree = _creator ? _creator->createBehaviacTree(_file, _parameters) : nullptr;
    if (!subTree) {
        _state.status = behaviac::BT_FAILURE;
        return;
    }
    // The listener is added before the start, because a tree that ends within runBehaviacTree
    // would otherwise give its end notice to nobody.
    subTree->addKivBehaviacTreeDelegate(this);
    subTree->runBehaviacTree();
}

} // namespace nimbrel
