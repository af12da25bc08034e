/*
 * Puts HTTP exchanges through replies that are endless, slow, cut, damaged or misleading, and
 * requires exactly one clear outcome for each. A small raw socket server plays the other side,
 * because a proper HTTP server would not send such bytes. The later tests cover the order of head
 * and body, cancelling, and a replaced transport that answers on game time without a network.
 */
#include "engine/net/Exchange.h"

#include "engine/base/Clock.h"
#include "engine/base/Worker.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Downloader.h"
#include "tests/support/engine/LocalServer.h"
#include "tests/support/engine/Stage.h"

#include <gmock/gmock.h>
#include <poll.h>

using namespace engine;
using namespace testing;
using namespace std::string_literals;

namespace {

/// A socket that says one thing to its first caller, and then another over and over until the caller hangs up.
class RawPeer {
public:
    // Without a refrain the connection closes right after the opening, which is how the cut
    // replies are made.
    struct Speech {
        std::string opening;
        std::string refrain;
        int pauseMilliseconds = 0;
    };

    explicit RawPeer(Speech speech) {
        // The port is left at zero, so the system picks a free one, and getsockname finds out
        // which.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(_listener, reinterpret_cast<sockaddr*>(&address), size), 0);
        // Listening starts before the thread does, so a caller can already connect while the
        // thread is still on its way to accept.
        listen(_listener, 1);
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        place = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        _thread = std::thread(&RawPeer::serve, this, std::move(speech));
    }

    // The shutdown wakes a thread that still waits in accept, or the join would hang when nobody
    // has called. The socket is closed only after the join, since the thread uses it until then.
    ~RawPeer() {
        shutdown(_listener, SHUT_RDWR);
        _thread.join();
        close(_listener);
    }

    std::string place;

private:
    // Serves a single caller. It speaks only after some of the request has arrived, and repeats
    // the refrain until sending fails, so with a refrain it relies on the caller to hang up.
    void serve(const Speech& speech) const {
        const int caller = accept(_listener, nullptr, nullptr);
        const auto say = [&](const std::string& text) {
            // MSG_NOSIGNAL turns a caller's hanging up into an error that ends the loop. Otherwise
            // SIGPIPE would end the whole test program.
            return send(caller, text.data(), text.size(), MSG_NOSIGNAL) >= 0;
        };
        char request[4096];
        if (recv(caller, request, sizeof request, 0) > 0 && say(speech.opening))
            while (!speech.refrain.empty() && say(speech.refrain))
                poll(nullptr, 0, speech.pauseMilliseconds);
        close(caller);
    }

    const int _listener = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};

std::string gzipped(const std::string& text) {
    std::string packed;
    // The true marks the last piece, so that the packer also writes the end of the gzip stream.
    httplib::detail::gzip_compressor().compress(text.data(), text.size(), true, [&](const char* bytes, size_t size) {
        packed.append(bytes, size);
        return true;
    });
    return packed;
}

const std::string kOk = "HTTP/1.1 200 OK\r\n";
const std::string kOkPacked = kOk + "Content-Encoding: gzip\r\n\r\n";

} // namespace

TEST(Exchange, EveryHostileReplyEndsInOneFailure) {
    const std::string packed = gzipped(std::string(5000, 'x'));
    // The second stop of one redirect below. It says something every 20 milliseconds, so a limit
    // on silence alone would not end the exchange.
    const RawPeer dripping({kOk, "X", 20});
    const auto redirect = [](const std::string& to) { return "HTTP/1.1 307 Go\r\nLocation: " + to + "\r\n"; };
    // The reason is a part of the expected error text. An empty one accepts whatever the error
    // says.
    const struct {
        const char* name;
        RawPeer::Speech speech;
        const char* reason;
        std::string scheme = "http://";
    } cases[] = {
        {"long status line", {"HTTP/1.1 200 " + std::string(40'000, 'K') + "\r\n\r\n"}, "too long"},
        {"endless headers", {kOk, "Name: " + std::string(500, 'v') + "\r\n"}, "too long"},
        {"endless header", {kOk, std::string(5000, 'v')}, ""},
        {"dripping headers", {kOk, "A: b\r\n", 20}, "timed out"},
        {"cut in the headers", {kOk + "A: b\r\n"}, "cut short"},
        {"redirect to a dripping port", {redirect("http://" + dripping.place) + "\r\n"}, "timed out"},
        {"redirect with an endless body", {redirect("/") + "Content-Length: 9999999999\r\n\r\n", "x", 1}, "timed out"},
        {"redirect to a file", {redirect("file:///etc/hosts") + "\r\n"}, "protocol"},
        {"dripping handshake", {"\x16\x03\x03\x3f\x00"s, "\x02", 20}, "Timeout", "https://"},
        {"cut body", {kOk + "Content-Length: 9\r\n\r\nhalf"}, "partial"},
        {"cut gzip", {kOkPacked + packed.substr(0, packed.size() - 4)}, "cut short"},
        {"damaged gzip", {kOkPacked + "not packed"}, "damaged"},
        {"gzip bomb", {kOkPacked + gzipped(std::string(2 << 20, 'x'))}, "too large"},
        {"endless body", {kOk + "\r\n", std::string(5000, 'x')}, "too large"},
        {"huge length", {kOk + "Content-Length: 1000000000\r\n\r\n", "x", 20}, "too large"},
        {"no HTTP", {"hello\r\n\r\n"}, ""},
    };
    // A list, because a peer's thread holds a pointer to it and it must not move when more are
    // added.
    std::list<RawPeer> peers;
    // A multimap keeps a second answer to the same request, which the count below would then
    // reveal.
    std::multimap<std::string, HttpResponse> responses;
    // The size limit is 1 MiB and applies to the unpacked body: the gzip bomb is small on the wire
    // but unpacks to 2 MiB.
    for (const auto& test : cases)
        Exchange{.connectTimeout = 1.5, .silenceTimeout = 1.5, .sizeLimit = 1 << 20}.start(
            {.url = test.scheme + peers.emplace_back(test.speech).place,
             .callback = [&](const HttpResponse& response) { responses.emplace(test.name, response); }});
    ASSERT_TRUE(support::receiveUntil([&] { return responses.size() >= std::size(cases); }));
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        ASSERT_EQ(responses.count(test.name), 1u);
        const auto& response = responses.find(test.name)->second;
        EXPECT_FALSE(response.succeeded);
        // Holds also for peers that sent a complete "200 OK" line first: a failed exchange reports
        // no status.
        EXPECT_EQ(response.status, HttpResponse::kNoStatus);
        EXPECT_THAT(response.error, HasSubstr(test.reason));
    }
}

TEST(Exchange, TheHeadComesBeforeTheUnpackedPiecesOfTheLastReply) {
    const std::string text(100'000, 'x');
    // The header name is in lower case and its neighbour's value is padded with blanks, which must
    // be trimmed. The body is two gzip streams in a row, and the '!' from the second must not be
    // lost.
    const RawPeer target({"HTTP/1.1 206 Part\r\ncontent-encoding: gzip\r\nContent-Range:  bytes 5-9/10 \r\n\r\n" +
                          gzipped(text) + gzipped("!")});
    // Neither the "no" nor the body of this redirect may show up in what is seen.
    const RawPeer first({"HTTP/1.1 302 Go\r\nContent-Range: no\r\nLocation: http://" + target.place + "\r\n\r\nbody"});
    std::string seen;
    const Exchange exchange{
        .begin =
            [&](const HttpResponse& head) {
                seen += std::to_string(head.status) + headerValue(head.headers, "content-range");
                return true;
            },
        .receive = [&](std::string_view piece, auto) { return !seen.append(piece).empty(); },
    };
    EXPECT_EQ(exchange.run({.url = "http://" + first.place}).error, "");
    // Compared inside EXPECT_TRUE, so that a failure does not print 100,000 characters.
    EXPECT_TRUE(seen == "206bytes 5-9/10" + text + '!');
}

TEST(Exchange, ItCanBeCancelledAndSendsNoForgedHeader) {
    const RawPeer peer({kOk + "\r\n", "x", 20});
    bool begun = false;
    // The assignment in begin also yields the true that lets the exchange go on. From then on
    // isCancelled holds, so the cancelling strikes in the middle of the body.
    const Exchange exchange{.begin = [&](const auto&) { return begun = true; }, .isCancelled = [&] { return begun; }};
    // The line break would smuggle in a second header, so the request is refused. The peer serves
    // one caller only, and must still be free for the next line.
    EXPECT_THAT(exchange.run({.url = "http://" + peer.place, .headers = {"A: b\r\nC: d"}}).error, HasSubstr("break"));
    EXPECT_EQ(exchange.run({.url = "http://" + peer.place}).error, "cancelled");
}

TEST(Exchange, ATransportAnswersEveryKindOfCallerOnGameTime) {
    support::freshStage();
    Exchange::setTransport([](const HttpRequest& request) {
        return Exchange::Answer({true, 200, gzipped("reply"), "", {"Content-Encoding: gzip"}},
                                std::stod(request.url.substr(request.url.rfind('/') + 1)));
    });
    const double start = Clock::monotonicSeconds();
    std::vector<std::string> heard;
    const auto hear = [&](const std::string& text) {
        heard.push_back(std::to_string(std::lround(Clock::monotonicSeconds() - start)) + ' ' + text);
    };
    const auto hearResponse = [&](const HttpResponse& response) { hear(response.body + response.error); };

    // The answer due after 99 seconds meets the total timeout of 4 and becomes the last entry. The
    // start order differs from the order expected.
    for (const char* url : {"http://host/99", "http://host/1", "http://host/0"})
        Exchange{.totalTimeout = 4}.start({.url = url, .callback = hearResponse});
    Downloader downloader;
    downloader.onSuccess = [&](const auto& task) {
        hear("file " + FileUtils::getInstance()->readText(task.storagePath));
    };
    downloader.start({"http://host/2", FileUtils::getInstance()->makeTemporaryFolder() + "/file"});
    Worker worker;
    // The plain run waits for its answer on the worker's thread, so the result is posted to the
    // main thread, where the list of what was heard is used.
    worker.post([&] { postToMainThread(std::bind_front(hearResponse, Exchange().run({.url = "http://host/3"}))); });

    // Even the answer without a delay does not arrive inside start.
    EXPECT_THAT(heard, IsEmpty());
    // The condition is never true, so the full 5 seconds are played. It is there to let the
    // workers finish before time moves on.
    support::runUntil([] { return Worker::waitUntilAllIdle(), false; }, 5);
    EXPECT_THAT(heard, ElementsAre("0 reply", "1 reply", "2 file reply", "3 reply", "4 timed out"));
}
