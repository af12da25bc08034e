#pragma once

#include <optional>
#include <string>

namespace engine {

/// An http or https address, taken apart for a request.
struct Url {
    bool secure = false;
    std::string host;
    int port = 0;
    /// Path and query as given, but for the characters that a request line cannot carry, which are percent-encoded.
    std::string target;

    static std::optional<Url> parse(std::string_view text);
    std::string text() const;
};

} // namespace engine
