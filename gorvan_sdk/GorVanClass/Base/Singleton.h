#pragma once

namespace gorvan {

/// Gives a service its one instance: made on first use, from whichever thread, and never destroyed.
template <class Service>
class Singleton {
public:
    static Service* getInstance() {
        static auto* instance = new Service;
        return instance;
    }

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;
};

} // namespace gorvan
