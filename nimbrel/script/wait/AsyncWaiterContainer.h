#pragma once

#include "engine/base/Ref.h"

#include <vector>

namespace nimbrel {

class AsyncWaiter;

/// Holds the waiters that no tree waits for, until they end.
class AsyncWaiterContainer {
public:
    virtual ~AsyncWaiterContainer() = default;

    std::size_t getAsyncWaiterCount() const { return _waiters.size(); }

private:
    friend class AsyncWaiter;

    std::vector<engine::RefPtr<AsyncWaiter>> _waiters;
};

} // namespace nimbrel
