/*
 * Lets real HTTP clients reach the server over the loopback address. The library calls `serve` for
 * each Get or Post, which converts the request, has `Server::answer` deal with it, waits out the
 * delay and writes the reply. The listener thread runs from the constructor to the destructor.
 */
#include "desktop/server/Socket.h"

#include "desktop/server/Server.h"

#include <httplib.h>

#include <future>

namespace standin {
namespace {

constexpr char kLoopback[] = "127.0.0.1";
/// A type that the library does not pack on its own.
constexpr char kBytesType[] = "application/octet-stream";

Request requestOf(const httplib::Request& incoming) {
    engine::HttpHeaders headers;
    for (const auto& [name, value] : incoming.headers)
        headers.push_back(name + ": " + value);
    return {incoming.method == "POST" ? Method::Post : Method::Get, incoming.target, headers, incoming.body};
}

void write(const Reply& reply, httplib::Response& outgoing) {
    // The provider promises one byte and then fails, so the client sees a broken connection and no
    // complete reply.
    if (reply.status == Reply::kNoConnection)
        return outgoing.set_content_provider(1, kBytesType, [](auto, auto, auto&) { return false; });
    outgoing.status = reply.status;
    outgoing.set_content(reply.body, kBytesType);
    for (const auto& line : reply.headers) {
        const std::string name = line.substr(0, line.find(':'));
        outgoing.set_header(name, engine::headerValue({line}, name));
    }
}

} // namespace

// `closed` is made from `closing`, so `closing` must stay declared before it.
struct Socket::Listener {
    httplib::Server http;
    std::thread thread;
    std::promise<void> closing;
    const std::shared_future<void> closed = closing.get_future();

    void serve(const httplib::Request& incoming, httplib::Response& outgoing) const {
        // The route has seen to the range; the library would cut the body a second time.
        const_cast<httplib::Request&>(incoming).ranges.clear();
        const Reply reply = Server::getInstance()->answer(requestOf(incoming));
        // The wait comes after `answer` has released the server's mutex, so other requests go on
        // meanwhile. Waiting on `closed` instead of sleeping lets the destructor cut a long delay
        // short.
        closed.wait_for(std::chrono::duration<double>(reply.delay));
        write(reply, outgoing);
    }
};

Socket::Socket() : _listener(std::make_unique<Listener>()) {
    auto& http = _listener->http;
    const auto serve = std::bind_front(&Listener::serve, _listener.get());
    http.Get(".*", serve).Post(".*", serve);
    const int port = http.bind_to_any_port(kLoopback);
    // Thrown before the thread starts, so there is nothing to join.
    if (port < 0)
        throw std::runtime_error("the stand-in server finds no free port");
    Server::getInstance()->setAddress(std::string("http://") + kLoopback + ':' + std::to_string(port));
    _listener->thread = std::thread([&http] { http.listen_after_bind(); });
    // Returns once the library is listening, so that a client can connect as soon as the Socket
    // exists.
    while (!http.is_running())
        std::this_thread::yield();
}

Socket::~Socket() {
    // Ends pending delays first; otherwise `join` would have to wait for them.
    _listener->closing.set_value();
    _listener->http.stop();
    _listener->thread.join();
}

} // namespace standin

#ifdef __SANITIZE_THREAD__
/// The library is not instrumented, so the guards of its static tables cannot be seen.
extern "C" [[gnu::visibility("default")]] const char* __tsan_default_suppressions() {
    return "called_from_lib:libcpp-httplib.so";
}
#endif
