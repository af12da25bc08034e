#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

namespace runtimes {

/// Callbacks that run in order of appending, on the thread that calls the list. Any thread may append or remove, also
/// from inside a callback: a call goes through the list as it was when the call began.
template <class... Args>
class ObserverList {
public:
    using Callback = std::function<void(Args...)>;
    using Handle = std::uint64_t;

    Handle append(Callback callback) {
        auto shared = std::make_shared<Callback>(std::move(callback));
        const std::lock_guard lock(_mutex);
        _callbacks.emplace(++_lastHandle, std::move(shared));
        return _lastHandle;
    }

    bool remove(Handle handle) {
        typename Callbacks::node_type
            removed; // Outlives the lock: what the callback holds may use the list as it dies.
        const std::lock_guard lock(_mutex);
        removed = _callbacks.extract(handle);
        return !removed.empty();
    }

    void operator()(const Args&... args) const {
        for (const auto& [handle, callback] : snapshot())
            (*callback)(args...);
    }

private:
    using Callbacks = std::map<Handle, std::shared_ptr<Callback>>;

    Callbacks snapshot() const {
        const std::lock_guard lock(_mutex);
        return _callbacks;
    }

    mutable std::mutex _mutex;
    Callbacks _callbacks;
    Handle _lastHandle = 0;
};

} // namespace runtimes
