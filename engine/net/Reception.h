#pragma once

#include "engine/net/Exchange.h"

#include <memory>

struct z_stream_s;

namespace engine {

/// A reply on its way in, from the network or a transport: unpacks it, holds it to the terms of its exchange and hands
/// it on. A step that answers false has failed the exchange.
class Reception {
public:
    explicit Reception(const Exchange& terms);
    ~Reception();

    bool hasBegun() const { return _response.status != HttpResponse::kNoStatus; }
    bool begin(int status, HttpHeaders headers, std::int64_t announcedSize);
    bool take(std::string_view piece);
    /// The first reason is the one that is told.
    bool fail(std::string reason);
    HttpResponse finish();

private:
    bool unpack(std::string_view piece);
    bool handOn(std::string_view piece);

    const Exchange& _terms;
    HttpResponse _response;
    std::int64_t _expected = 0;
    std::int64_t _taken = 0;
    std::int64_t _handedOn = 0;
    std::unique_ptr<z_stream_s> _packed;
    bool _isWhole = true;
};

} // namespace engine
