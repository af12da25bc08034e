/*
 * Cuts a source into trimmed lines that know their place, and checks its encoding line by line so
 * that a fault can name the line.
 */
#include "tools/source/SourceFile.h"

#include "tools/source/Words.h"

#include <algorithm>

namespace tools {

namespace {

// The lines are views into `file.text`, so the file must outlive them unchanged.
std::vector<SourceFile::Line> allLines(const SourceFile& file) {
    const Location start = Location::startOf(file.name);
    const std::string_view text = file.text;
    std::vector<SourceFile::Line> lines;
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find('\n', at), text.size());
        lines.push_back({trim(text.substr(at, end - at)), start.atLine(static_cast<int>(lines.size()) + 1)});
        at = end + 1;
    }
    return lines;
}

} // namespace

std::vector<SourceFile::Line> SourceFile::lines() const {
    requireUtf8();
    std::vector<Line> lines = allLines(*this);
    // Removed only after numbering, so the remaining lines keep their true numbers.
    std::erase_if(lines, [](const Line& line) { return line.text.empty() || line.text.starts_with('#'); });
    return lines;
}

Location SourceFile::locate(size_t offset) const {
    // A line break itself still belongs to the line it ends.
    const auto breaks = std::ranges::count(std::string_view(text).substr(0, offset), '\n');
    return Location::startOf(name).atLine(static_cast<int>(breaks) + 1);
}

void SourceFile::requireUtf8() const {
    for (const Line& line : allLines(*this))
        located(line.where, [&] { decodeUtf8(line.text); });
}

} // namespace tools
