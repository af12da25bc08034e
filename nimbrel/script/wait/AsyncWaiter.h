#pragma once

#include "nimbrel/script/wait/Waiter.h"

namespace nimbrel {

class AsyncWaiterContainer;

/// A waiter that the host holds while the tree goes on. When its work is done it starts a callback tree.
class AsyncWaiter : public Waiter {
public:
    void setCallbackTree(std::string file) { _callbackTree = std::move(file); }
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
