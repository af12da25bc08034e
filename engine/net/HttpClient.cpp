/*
 * Turns a request into an `Exchange` with the client's time-outs and a fixed size limit, and
 * starts it in the background.
 */
#include "engine/net/HttpClient.h"

#include "engine/net/Exchange.h"

namespace engine {

HttpClient* HttpClient::getInstance() {
    static auto* instance = new HttpClient;
    return instance;
}

void HttpClient::send(HttpRequest request) {
    // Read once, so both terms agree even if `setTimeouts` runs meanwhile.
    const double total = _totalTimeout;
    const Exchange terms{
        .connectTimeout = _connectTimeout, .silenceTimeout = total, .totalTimeout = total, .sizeLimit = kLargestReply};
    terms.start(std::move(request));
}

void HttpClient::setTimeouts(double connect, double total) {
    _connectTimeout = connect;
    _totalTimeout = total;
}

} // namespace engine
