/*
 * Takes an http or https address apart and puts one together again. parse settles the scheme
 * first, because the default port depends on it, then cuts off fragment, target and port until the
 * bare host is left to be checked. An address that fails a step gives no Url at all.
 */
#include "engine/net/Url.h"

#include "engine/base/Strings.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdint>

namespace engine {
namespace {

constexpr int kHttpPort = 80;
constexpr int kHttpsPort = 443;

std::string encodeTarget(std::string_view target) {
    constexpr std::string_view kUnsafe = "\"'{}[]|";
    std::string encoded = target.starts_with('/') ? "" : "/";
    for (const char c : target) {
        // A percent sign passes unchanged, so what is already escaped is not escaped twice. Bytes
        // above ASCII are caught whether char is signed or not.
        if (c <= ' ' || c > '~' || kUnsafe.find(c) != kUnsafe.npos)
            encoded += format("%%%02X", static_cast<unsigned char>(c));
        else
            encoded += c;
    }
    return encoded;
}

bool isHostCharacter(unsigned char c) {
    return std::isalnum(c) || c == '-' || c == '.' || c == '_' || c == ':';
}

} // namespace

std::optional<Url> Url::parse(std::string_view text) {
    Url url;
    url.secure = text.starts_with("https://");
    if (!url.secure && !text.starts_with("http://"))
        return std::nullopt;
    text = text.substr(0, text.find('#')).substr(text.find("//") + 2);
    auto host = text.substr(0, text.find_first_of("/?"));
    url.target = encodeTarget(text.substr(host.size()));

    std::uint16_t port = url.secure ? kHttpsPort : kHttpPort;
    // In "[::1]" the last of the two is the bracket, so there is no port; in "[::1]:8080" it is
    // the colon before 8080. An empty port or one above 65535 is refused.
    if (const auto colon = host.find_last_of(":]"); colon != host.npos && host[colon] == ':') {
        const auto [end, error] = std::from_chars(host.data() + colon + 1, host.data() + host.size(), port);
        if (error != std::errc() || end != host.data() + host.size())
            return std::nullopt;
        host = host.substr(0, colon);
    }
    if (host.starts_with('[') && host.ends_with(']'))
        host = host.substr(1, host.size() - 2);
    if (host.empty() || !std::ranges::all_of(host, isHostCharacter))
        return std::nullopt;
    url.host = host;
    url.port = port;
    return url;
}

std::string Url::text() const {
    // Puts back the brackets that parse took off, or the port could not be told from the address.
    const bool isIpv6 = host.find(':') != host.npos;
    return (secure ? "https://" : "http://") + (isIpv6 ? '[' + host + ']' : host) + ':' + std::to_string(port) + target;
}

} // namespace engine
