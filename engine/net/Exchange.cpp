#include "engine/net/Exchange.h"

#include "engine/net/Url.h"

#include <httplib.h>

#include <csignal>

namespace engine {
namespace {

using Time = std::chrono::steady_clock;

constexpr std::chrono::seconds kPatienceAtExit(1);
constexpr std::size_t kMaxBodyInMemory = 64 << 20;

Time::duration toDuration(double seconds) {
    return std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds));
}

/// Cuts a connection at its deadline, whatever the peer trickles in, and when the process ends: an exchange must not
/// run on while the TLS library is torn down.
class Watchdog {
public:
    Watchdog(httplib::ClientImpl& client, Time::time_point deadline) : _deadline(deadline) {
        const std::lock_guard lock(all().mutex);
        ++all().count;
        _thread = std::thread([this, &client] {
            std::unique_lock lock(all().mutex);
            all().changed.wait_until(lock, _deadline, [this] { return _done || all().exiting; });
            lock.unlock();
            client.stop();
        });
    }

    ~Watchdog() {
        signal([this] { _done = true; });
        _thread.join();
        signal([] { --all().count; });
    }

    bool hasExpired() const { return Time::now() >= _deadline; }

private:
    struct All {
        std::mutex mutex;
        std::condition_variable changed;
        int count = 0;
        bool exiting = false;
    };

    static All& all() {
        static auto* instance = (std::atexit(endAll), new All);
        return *instance;
    }

    static void signal(const std::function<void()>& change) {
        const std::lock_guard lock(all().mutex);
        change();
        all().changed.notify_all();
    }

    static void endAll() {
        signal([] { all().exiting = true; });
        std::unique_lock lock(all().mutex);
        all().changed.wait_for(lock, kPatienceAtExit, [] { return all().count == 0; });
    }

    Time::time_point _deadline;
    bool _done = false;
    std::thread _thread;
};

/// A peer that hangs up while we write must fail the request, not end the process.
void blockBrokenPipeSignal() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

std::unique_ptr<httplib::ClientImpl> makeClient(const Url& url, const Exchange& exchange) {
    auto client = url.secure ? std::make_unique<httplib::SSLClient>(url.host, url.port)
                             : std::make_unique<httplib::ClientImpl>(url.host, url.port);
    client->enable_server_certificate_verification(true);
    client->set_url_encode(false);
    client->set_follow_location(true);
    client->set_connection_timeout(toDuration(exchange.connectTimeout));
    client->set_read_timeout(toDuration(exchange.silenceTimeout));
    client->set_write_timeout(toDuration(exchange.silenceTimeout));
    return client;
}

httplib::Request makeRequest(const HttpRequest& request, const Url& url) {
    httplib::Request made;
    made.method = request.method == HttpRequest::Method::Post ? "POST" : "GET";
    made.path = url.target;
    made.body = request.body;
    for (const auto& line : request.headers) {
        const auto colon = line.find(':');
        if (colon != line.npos)
            made.set_header(line.substr(0, colon),
                            line.substr(std::min(line.find_first_not_of(' ', colon + 1), line.size())));
    }
    return made;
}

} // namespace

HttpResponse Exchange::run(const HttpRequest& request) const try {
    const auto url = Url::parse(request.url);
    if (!url)
        return {.error = "not an http or https address"};
    blockBrokenPipeSignal();
    const auto client = makeClient(*url, *this);
    const Watchdog watchdog(*client, totalTimeout ? Time::now() + toDuration(*totalTimeout) : Time::time_point::max());

    std::string body;
    auto outgoing = makeRequest(request, *url);
    outgoing.content_receiver = [&](const char* data, std::size_t length, std::uint64_t, std::uint64_t expected) {
        if (watchdog.hasExpired())
            return false;
        if (receive)
            return receive({data, length}, static_cast<std::int64_t>(expected));
        return body.append(data, length).size() <= kMaxBodyInMemory;
    };
    const auto result = client->send(outgoing);
    if (watchdog.hasExpired())
        return {.error = "timed out"};
    if (!result)
        return {.error = httplib::to_string(result.error())};
    return {.succeeded = true, .status = result->status, .body = std::move(body)};
} catch (const std::exception& failure) {
    return {.error = failure.what()};
}

} // namespace engine
