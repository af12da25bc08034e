#pragma once

#include "engine/base/Json.h"

#include <concepts>
#include <string>

namespace gorvan {

/// The part of a URL behind its "?". Values go as they are, for some are stored encoded; only what would end one early
/// or add a parameter is encoded.
class Query {
public:
    Query& add(const std::string& name, const std::string& value);
    Query& add(const std::string& name, std::integral auto number) { return add(name, std::to_string(number)); }

    const std::string& text() const { return _text; }

private:
    std::string _text;
};

/// "&data=[record]&test=1". Only what has a meaning of its own in a URL is encoded here; the client does the rest.
std::string bracketedData(const engine::Json& record);

/// Whether a gateway's reply is JSON whose "status" is the number 1.
bool isAcknowledged(const std::string& reply);

} // namespace gorvan
