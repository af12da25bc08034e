#pragma once

#include "nimbrel/script/wait/Waiter.h"

namespace nimbrel {

class AsyncWaiterContainer;

/// A tree to be started later, and the host that it is to run in.
struct CallbackTree {
    TrovikKivManager& host;
    const std::string& file;
};

/// A waiter that the host holds while the tree goes on. When its work is done it starts a callback tree.
class AsyncWaiter : public Waiter {
public:
    /// Joins that host's waiters, and runs.
    void runFor(const CallbackTree& tree, TrovikErrorInfo& error);
    void addToContainer(AsyncWaiterContainer* container);

protected:
    void onSuccessEnd();
    void onFailureEnd() { onEnd(); }

private:
    /// Leaves the container, which may be the end of this waiter.
    void onEnd();

    std::string _callbackTree;
    engine::WeakPtr<AsyncWaiterContainer> _container;
};

} // namespace nimbrel
