/*
 * Takes a reply through `begin`, any number of `take` calls and `finish`, which yields the whole
 * response or a bare error. Packed pieces pass through `unpack`, plain ones go straight to
 * `handOn`, which feeds the receiver or gathers the body.
 */
#include "engine/net/Reception.h"

#include <strings.h>
#define ZLIB_CONST
#include <zlib.h>

namespace engine {
namespace {

constexpr char kTooLarge[] = "the reply is too large";
constexpr char kGivenUp[] = "given up";

// A 204 has no body; treated as packed, it would wait for a stream that never comes and count as
// cut short.
bool hasPackedBody(const HttpResponse& head) {
    constexpr int kNoContent = 204;
    const auto encoding = headerValue(head.headers, "Content-Encoding");
    return head.status != kNoContent &&
           (strcasecmp(encoding.c_str(), "gzip") == 0 || strcasecmp(encoding.c_str(), "deflate") == 0);
}

} // namespace

Reception::Reception(const Exchange& terms) : _terms(terms) {}

Reception::~Reception() {
    if (_packed)
        inflateEnd(_packed.get());
}

bool Reception::begin(int status, HttpHeaders headers, std::int64_t announcedSize) {
    // Adding 32 to the window bits makes zlib tell gzip from zlib by the stream's own header.
    constexpr int kGzipOrZlib = MAX_WBITS + 32;
    _response.status = status;
    _response.headers = std::move(headers);
    if (announcedSize > _terms.sizeLimit)
        return fail(kTooLarge);
    if (hasPackedBody(_response)) {
        _packed = std::make_unique<z_stream>();
        _isWhole = false;
        inflateInit2(_packed.get(), kGzipOrZlib);
    } else {
        // Left at 0 for a packed body, whose announced size says nothing about the unpacked one.
        _expected = announcedSize;
    }
    return !_terms.begin || _terms.begin(_response) || fail(kGivenUp);
}

bool Reception::take(std::string_view piece) {
    // Counted before unpacking too: a packed stream can go on for ever and yield nothing.
    if ((_taken += std::ssize(piece)) > _terms.sizeLimit)
        return fail(kTooLarge);
    return _packed ? unpack(piece) : handOn(piece);
}

bool Reception::unpack(std::string_view piece) {
    _packed->next_in = reinterpret_cast<const Bytef*>(piece.data());
    _packed->avail_in = static_cast<uInt>(piece.size());
    // A full buffer may mean more output is pending, so the loop goes on without input. If exactly
    // 16384 bytes came out and none are left, the extra pass gives a harmless Z_BUF_ERROR.
    while (_packed->avail_in > 0 || (!_isWhole && _packed->avail_out == 0)) {
        if (_isWhole)
            inflateReset(_packed.get()); // Several streams may follow each other.
        char plain[16 << 10];
        _packed->next_out = reinterpret_cast<Bytef*>(plain);
        _packed->avail_out = sizeof plain;
        const int result = inflate(_packed.get(), Z_NO_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR)
            return fail("the packed reply is damaged");
        _isWhole = result == Z_STREAM_END;
        if (!handOn({plain, sizeof plain - _packed->avail_out}))
            return false;
    }
    return true;
}

bool Reception::handOn(std::string_view piece) {
    // Counted again after unpacking, since a small packed body can grow far beyond the limit.
    if ((_handedOn += std::ssize(piece)) > _terms.sizeLimit)
        return fail(kTooLarge);
    if (_terms.receive)
        return piece.empty() || _terms.receive(piece, _expected) || fail(kGivenUp);
    _response.body += piece;
    return true;
}

bool Reception::fail(std::string reason) {
    if (_response.error.empty())
        _response.error = std::move(reason);
    return false;
}

HttpResponse Reception::finish() {
    if (!_isWhole)
        fail("the packed reply is cut short");
    if (!_response.error.empty())
        return {.error = _response.error};
    _response.succeeded = true;
    return std::move(_response);
}

} // namespace engine
