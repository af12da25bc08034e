#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace engine {

struct HttpResponse;

/// Lines of the form "Name: value".
using HttpHeaders = std::vector<std::string>;

/// The value of the first header of that name, in any case; "" without one.
std::string headerValue(const HttpHeaders& headers, std::string_view name);

struct HttpRequest {
    enum class Method { Get, Post };

    Method method = Method::Get;
    std::string url;
    HttpHeaders headers; ///< A POST without a "Content-Type" goes as text/plain.
    std::string body;
    std::string tag;
    std::intptr_t userData = 0;
    std::function<void(const HttpResponse&)> callback;
};

struct HttpResponse {
    static constexpr int kNoStatus = -1;

    bool succeeded = false; ///< The transport worked; the status may still be an error.
    int status = kNoStatus;
    std::string body;
    std::string error; ///< Why the transport failed.
    HttpHeaders headers;
    HttpRequest request;

    bool isOk() const { return succeeded && status == 200; }
};

} // namespace engine
