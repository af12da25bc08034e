#pragma once

#include "engine/net/HttpClient.h"

#include <optional>

namespace engine {

/// One request on the network, on the calling thread, which it blocks.
struct Exchange {
    // Seconds.
    double connectTimeout = 0;
    double silenceTimeout = 0;
    std::optional<double> totalTimeout;
    /// Takes the body piece by piece instead of the response; `expected` is 0 when unknown. False gives up.
    std::function<bool(std::string_view piece, std::int64_t expected)> receive;

    /// The response's `request` stays empty.
    HttpResponse run(const HttpRequest& request) const;
};

} // namespace engine
