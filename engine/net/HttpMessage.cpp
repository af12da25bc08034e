/*
 * Looks up a header line by name and trims the blanks around its value.
 */
#include "engine/net/HttpMessage.h"

#include <strings.h>

namespace engine {

std::string headerValue(const HttpHeaders& headers, std::string_view name) {
    for (const auto& line : headers) {
        // The colon must follow the name directly, so "Content" does not match "Content-Type: a".
        if (line.find(':') != name.size() || strncasecmp(line.c_str(), name.data(), name.size()) != 0)
            continue;
        const auto first = line.find_first_not_of(" \t", name.size() + 1);
        return first == line.npos ? "" : line.substr(first, line.find_last_not_of(" \t") + 1 - first);
    }
    return {};
}

} // namespace engine
