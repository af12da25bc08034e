#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace desktop {

/// A play script, cut into words: one command a line, "#" begins a comment, double quotes hold blanks together.
struct Script {
    struct Line {
        int number = 0;
        std::string text;
        std::vector<std::string> words; ///< Never empty.
    };

    std::string name;
    std::vector<Line> lines;

    /// Both throw std::runtime_error.
    static Script parse(std::string name, const std::string& text);
    static Script load(const std::string& path);

    bool uses(std::string_view command) const;
    /// An error that names file and line.
    std::runtime_error errorAt(const Line& line, const std::string& reason) const;
};

} // namespace desktop
