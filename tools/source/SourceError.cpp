/*
 * Builds the places in sources and the messages that name them, following `usedAt` from the
 * innermost use of a template outwards.
 */
#include "tools/source/SourceError.h"

namespace tools {

namespace {

std::string describe(const Location& where, const std::string& message) {
    std::string text = where.text() + ": " + message;
    for (const Location* use = where.usedAt.get(); use; use = use->usedAt.get())
        text += "\n    used at " + use->text();
    return text;
}

} // namespace

Location Location::startOf(std::string file) {
    return {std::make_shared<const std::string>(std::move(file))};
}

Location Location::atLine(int number) const {
    // The file name and the chain of uses are shared with the old place, so this is cheap for each
    // line.
    return {file, number, usedAt};
}

std::string Location::text() const {
    return (file ? *file : "") + ":" + std::to_string(line);
}

SourceError::SourceError(const Location& where, const std::string& message)
    : std::runtime_error(describe(where, message)) {}

} // namespace tools
