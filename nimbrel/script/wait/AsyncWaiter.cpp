#include "nimbrel/script/wait/AsyncWaiter.h"

#include "nimbrel/script/host/TrovikKivManager.h"

using namespace engine;

namespace nimbrel {
namespace {

constexpr std::size_t kMostWaiters = 1000;

} // namespace

void AsyncWaiter::runFor(const CallbackTree& tree, TrovikErrorInfo& error) {
    setTrovikKivManager(&tree.host);
    _callbackTree = tree.file;
    addToContainer(&tree.host);
    run(error);
}

// What waits for an effect that another one has ended hears no more of it, so the oldest may go.
void AsyncWaiter::addToContainer(AsyncWaiterContainer* container) {
    if (container->_waiters.size() >= kMostWaiters) {
        container->_waiters.front()->abandon();
        container->_waiters.erase(container->_waiters.begin());
    }
    container->_waiters.emplace_back(this);
    _container = container;
}

void AsyncWaiter::onEnd() {
    const RefPtr<AsyncWaiter> self = this;
    if (AsyncWaiterContainer* container = std::exchange(_container, nullptr))
        std::erase(container->_waiters, this);
}

void AsyncWaiter::onSuccessEnd() {
    const RefPtr<AsyncWaiter> self = this;
    onEnd();
    if (const RefPtr<TrovikKivManager> manager = _manager)
        manager->runBehaviacTree(_callbackTree);
}

} // namespace nimbrel
