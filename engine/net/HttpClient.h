#pragma once

#include "engine/net/HttpMessage.h"

#include <atomic>

namespace engine {

/// Sends http and https requests in the background. Each gets exactly one callback, on the main thread; no retries.
class HttpClient {
public:
    /// In bytes. A longer reply is a failure: what is kept of replies lies in the settings and the cloud save.
    static constexpr int kLargestReply = 512 << 10;

    static HttpClient* getInstance();

    /// Callable from any thread and from inside a callback.
    void send(HttpRequest request);

    /// Seconds for connecting (30) and for the whole exchange (60).
    void setTimeouts(double connect, double total);

private:
    std::atomic<double> _connectTimeout = 30;
    std::atomic<double> _totalTimeout = 60;
};

} // namespace engine
