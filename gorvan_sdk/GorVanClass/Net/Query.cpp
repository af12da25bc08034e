#include "gorvan_sdk/GorVanClass/Net/Query.h"

#include "engine/base/Strings.h"

#include <cctype>

namespace gorvan {
namespace {

/// Encodes these characters and the control ones.
std::string encode(const std::string& text, std::string_view characters) {
    std::string encoded;
    for (const char c : text)
        if (characters.find(c) != characters.npos || std::iscntrl(static_cast<unsigned char>(c)))
            encoded += engine::format("%%%02X", c);
        else
            encoded += c;
    return encoded;
}

} // namespace

Query& Query::add(const std::string& name, const std::string& value) {
    _text += (_text.empty() ? "" : "&") + name + '=' + encode(value, "&#+ ");
    return *this;
}

std::string bracketedData(const engine::Json& record) {
    return "&data=[" + encode(record.dump(), "%&#+") + "]&test=1";
}

bool isAcknowledged(const std::string& reply) {
    return engine::Json::parse(reply)["status"] == 1;
}

} // namespace gorvan
