#pragma once

#include <concepts>
#include <string>

namespace gorvan {

/// The part of a URL behind its "?". Values are encoded, so that none can end early or add a parameter.
class Query {
public:
    Query& add(const std::string& name, const std::string& value);
    Query& add(const std::string& name, std::integral auto number) { return add(name, std::to_string(number)); }

    const std::string& text() const { return _text; }

private:
    std::string _text;
};

/// Whether a gateway's reply is JSON whose "status" is the number 1.
bool isAcknowledged(const std::string& reply);

} // namespace gorvan
