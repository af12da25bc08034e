#pragma once

#include "desktop/server/Request.h"

namespace standin {

struct Reply {
    /// In place of a status: the connection breaks.
    static constexpr int kNoConnection = engine::HttpResponse::kNoStatus;

    int status = 200;
    std::string body;
    engine::HttpHeaders headers;
    double delay = 0; ///< Seconds.

    /// {"status":1}, with "data" unless that is null.
    static Reply ok(const engine::Json& data = {});
    static Reply json(const engine::Json& value) { return {.body = value.dump()}; }
    static Reply text(std::string text) { return {.body = std::move(text)}; }
    /// All of it, or what a header "Range: bytes=N-" asks for: 206, or 416 from the end on.
    static Reply file(const Request& request, const std::string& contents);

    /// The body in gzip, which the caller has to unpack, as the statistics gateway sends it.
    Reply gzipped() const;
    /// The same with a "Content-Encoding", so that the client unpacks it on the way.
    Reply gzipEncoded() const;
};

/// The scrambled form, for texts inside a reply. Draws nothing from the game's chance.
std::string scrambled(const std::string& text);

} // namespace standin
