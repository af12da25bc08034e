#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

namespace engine {

struct HttpResponse;

struct HttpRequest {
    enum class Method { Get, Post };

    Method method = Method::Get;
    std::string url;
    std::vector<std::string> headers; ///< Lines of the form "Name: value".
    std::string body;
    std::string tag;
    std::intptr_t userData = 0;
    std::function<void(const HttpResponse&)> callback;
};

struct HttpResponse {
    static constexpr int kNoStatus = -1;

    bool succeeded = false; ///< The transport worked; the status may still be an error.
    int status = kNoStatus;
    std::string body;
    std::string error; ///< Why the transport failed.
    HttpRequest request;
};

/// Sends http and https requests in the background. Each gets exactly one callback, on the main thread; no retries.
class HttpClient {
public:
    using Transport = std::function<HttpResponse(const HttpRequest&)>;

    static HttpClient* getInstance();

    /// Callable from any thread and from inside a callback.
    void send(HttpRequest request);

    /// Answers in place of the network, inside `send`; the callback still comes in the next frame. For tests and
    /// repeatable runs. An empty function restores the network.
    void setTransport(Transport transport);
    /// Seconds for connecting (30) and for the whole exchange (60).
    void setTimeouts(double connect, double total);

private:
    std::mutex _mutex;
    Transport _transport;
    double _connectTimeout = 30;
    double _totalTimeout = 60;
};

} // namespace engine
