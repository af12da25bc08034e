#pragma once

#include <memory>
#include <stdexcept>
#include <string>

namespace tools {

/// A line of a source file and, inside a template, the line that used the template.
struct Location {
    std::shared_ptr<const std::string> file;
    int line = 1;
    std::shared_ptr<const Location> usedAt;

    static Location startOf(std::string file);
    Location atLine(int line) const;
    std::string text() const;
};

/// A fault in a source, worded as compilers do: "file:line: message".
class SourceError : public std::runtime_error {
public:
    SourceError(const Location& where, const std::string& message);
};

/// Thrown by what reads a piece of text without knowing where it stands; `located` adds the place.
class BadValue : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

template <typename Read>
auto located(const Location& where, Read read) {
    try {
        return read();
    } catch (const BadValue& fault) {
        throw SourceError(where, fault.what());
    }
}

} // namespace tools
