/*
 * Builds the replies that handlers return: the JSON envelope, whole or partial files, and gzip
 * copies of a reply.
 */
#include "desktop/server/Reply.h"

#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"

using namespace engine;

namespace standin {

Reply Reply::ok(const Json& data) {
    Json::Object members{{"status", 1}};
    if (!data.isNull())
        members["data"] = data;
    return json(members);
}

Reply Reply::file(const Request& request, const std::string& contents) {
    constexpr int kPartialContent = 206;
    constexpr int kRangeNotSatisfiable = 416;
    const std::size_t size = contents.size();
    std::size_t first = 0;
    // Only the start is read, so the end in "bytes=4-6" is ignored and the rest of the file goes
    // out: of 10 bytes those from 4 on, marked "bytes 4-9/10".
    if (std::sscanf(request.header("Range").c_str(), "bytes=%zu-", &first) != 1)
        return text(contents);
    // An empty file has no byte to start at, so even "bytes=0-" gets 416.
    if (first >= size)
        return {kRangeNotSatisfiable, {}, {format("Content-Range: bytes */%zu", size)}};
    return {
        kPartialContent, contents.substr(first), {format("Content-Range: bytes %zu-%zu/%zu", first, size - 1, size)}};
}

Reply Reply::gzipped() const {
    return {status, gorvan::scrambler::gzip(body), headers, delay};
}

Reply Reply::gzipEncoded() const {
    Reply packed = gzipped();
    packed.headers.push_back("Content-Encoding: gzip");
    return packed;
}

std::string scrambled(const std::string& text) {
    return gorvan::scrambler::scramble(text, [] { return 'x'; });
}

} // namespace standin
