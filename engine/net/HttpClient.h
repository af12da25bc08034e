#pragma once

#include "engine/net/HttpMessage.h"

#include <atomic>

namespace engine {

/// Sends http and https requests in the background. Each gets exactly one callback, on the main thread; no retries.
class HttpClient {
public:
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
