#pragma once

#include "tools/source/SourceError.h"

#include <vector>

namespace tools {

/// The text of a source, and the name under which errors speak of it.
struct SourceFile {
    std::string name;
    std::string text;

    struct Line {
        std::string_view text;
        Location where;
    };

    /// The trimmed lines that are neither blank nor a "#" comment.
    std::vector<Line> lines() const;

    /// The place of the byte at an offset.
    Location locate(size_t offset) const;

    /// Throws at the first line that is not UTF-8.
    void requireUtf8() const;
};

} // namespace tools
