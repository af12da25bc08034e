#pragma once

#include "engine/base/MainThread.h"

#include <httplib.h>

namespace support {

/// A real server on a free port of this machine. Add the routes, then start it.
template <class Server = httplib::Server>
struct LocalServer : Server {
    using Server::Server;

    ~LocalServer() override {
        this->stop();
        if (_thread.joinable())
            _thread.join();
    }

    /// "127.0.0.1:<port>"
    std::string start() {
        const int port = this->bind_to_any_port("127.0.0.1");
        _thread = std::thread([this] { this->listen_after_bind(); });
        while (!this->is_running())
            std::this_thread::yield();
        return "127.0.0.1:" + std::to_string(port);
    }

private:
    std::thread _thread;
};

/// Runs what other threads post until the condition holds; false after half a minute.
inline bool receiveUntil(const std::function<bool()>& condition) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition() && std::chrono::steady_clock::now() < deadline) {
        engine::runPostedFunctions();
        std::this_thread::yield();
    }
    return condition();
}

} // namespace support
