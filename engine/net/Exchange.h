#pragma once

#include "engine/net/HttpMessage.h"

#include <optional>

namespace engine {

/// The one road to the network: the terms of an http or https request, and the two ways to carry one out.
///
///     const auto response = Exchange{.connectTimeout = 15, .silenceTimeout = 15}.run({.url = url});
///
/// Whatever the peer does, an exchange ends, with the whole reply or as a failure. Certificates are checked. Redirects
/// are followed, but never from https to http. A body with the "Content-Encoding" gzip or deflate arrives unpacked; ask
/// for one with "Accept-Encoding", and for a part with "Range", like any other header.
struct Exchange {
    // Seconds.
    double connectTimeout = 30;
    double silenceTimeout = 60; ///< Without a byte of either body.
    std::optional<double> totalTimeout;
    /// Bytes of the body, unpacked.
    std::int64_t sizeLimit = 64 << 20;

    // Optional, and called on the thread that does the work. Giving up makes the exchange a failure.
    /// Sees status and headers once, before any piece of the body. False gives up.
    std::function<bool(const HttpResponse& head)> begin;
    /// Takes the body piece by piece instead of the response; `expected` is 0 when unknown. False gives up.
    std::function<bool(std::string_view piece, std::int64_t expected)> receive;
    /// Asked ten times a second. True gives up.
    std::function<bool()> isCancelled;

    /// Blocks the calling `Worker`, and gives up when that is ending. The request's callback is not called, and the
    /// response's `request` stays empty.
    HttpResponse run(const HttpRequest& request) const;
    /// Works in the background, on a copy of these terms. The request's callback comes exactly once, on the main
    /// thread, in a later frame. Any thread.
    void start(HttpRequest request) const;

    /// What a transport says in place of a peer, and after how many seconds of game time.
    struct Answer {
        Answer(HttpResponse response, double delay = 0) : response(std::move(response)), delay(delay) {}

        HttpResponse response;
        double delay;
    };
    using Transport = std::function<Answer(const HttpRequest&)>;

    /// Answers in place of the network, for tests and repeatable runs; an empty function restores the network. It is
    /// called inside `run` and `start`, and no thread is started. The terms hold as ever: a delay beyond the time-outs
    /// is a failure at the time-out. `run` waits with `Worker::sleep`.
    static void setTransport(Transport transport);
};

} // namespace engine
