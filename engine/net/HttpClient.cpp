#include "engine/net/HttpClient.h"

#include "engine/base/MainThread.h"
#include "engine/net/Exchange.h"

#include <memory>
#include <thread>

namespace engine {
namespace {

/// The request moves along as a pointer, so that what its callback holds is released on the main thread only.
void deliver(std::shared_ptr<HttpRequest> request, HttpResponse response) {
    postToMainThread([request = std::move(request), response = std::move(response)]() mutable {
        response.request = std::move(*request);
        if (response.request.callback)
            response.request.callback(response);
    });
}

} // namespace

HttpClient* HttpClient::getInstance() {
    static auto* instance = new HttpClient;
    return instance;
}

void HttpClient::send(HttpRequest request) {
    std::unique_lock lock(_mutex);
    const auto transport = _transport;
    const Exchange exchange{_connectTimeout, _totalTimeout, _totalTimeout};
    lock.unlock();

    auto held = std::make_shared<HttpRequest>(std::move(request));
    if (transport)
        return deliver(held, transport(*held));
    std::thread([exchange, held = std::move(held)]() mutable {
        auto response = exchange.run(*held);
        deliver(std::move(held), std::move(response));
    }).detach();
}

void HttpClient::setTransport(Transport transport) {
    const std::lock_guard lock(_mutex);
    _transport = std::move(transport);
}

void HttpClient::setTimeouts(double connect, double total) {
    const std::lock_guard lock(_mutex);
    _connectTimeout = connect;
    _totalTimeout = total;
}

} // namespace engine
