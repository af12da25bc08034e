#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A line of a font file: a tag, then `key=value` fields whose values may be quoted.
struct FieldLine {
    std::string tag;
    std::map<std::string, std::string> fields;

    /// All lines of a text but the empty ones, those that begin with "#", and, with a warning, those that make no
    /// sense. Throws when the text is cut short.
    static std::vector<FieldLine> parse(std::string_view text);

    std::string text(const std::string& key) const;
    /// The fallback also stands in for what is no number, or too large to be meant.
    float number(const std::string& key, float fallback = 0) const;
};

} // namespace engine
