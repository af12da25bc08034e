#pragma once

#include <atomic>
#include <mutex>

namespace gorvan {

/// Gives a service its one instance: made on first use, from whichever thread, and never destroyed. A start that
/// reaches other services, which may ask for this one in turn, belongs in `_init` and not in the constructor.
template <class Service>
class Singleton {
public:
    static Service* getInstance() {
        Service* instance = _started.load(std::memory_order_acquire);
        return instance ? instance : start();
    }

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;

    /// Runs once, after the constructor. Meanwhile `getInstance` answers this thread, and other threads wait.
    virtual void _init() {}

private:
    static Service* start() {
        static auto* mutex = new std::recursive_mutex;
        static Service* made = nullptr;
        const std::lock_guard lock(*mutex);
        if (!made) {
            made = new Service;
            static_cast<Singleton*>(made)->_init();
            _started.store(made, std::memory_order_release);
        }
        return made;
    }

    static inline std::atomic<Service*> _started = nullptr;
};

} // namespace gorvan
