/*
 * Takes over the log sink for as long as the object lives and keeps the texts in a list, which a
 * mutex guards against threads that log while the test reads.
 */
#include "tests/support/engine/LogCapture.h"

#include "engine/base/Log.h"

#include <algorithm>

using namespace engine;

namespace support {

LogCapture::LogCapture() {
    log::setSink([this](log::Level level, std::string_view, std::string_view text) {
        const std::lock_guard lock(_mutex);
        if (level >= log::Level::Warn)
            _lines.emplace_back(text);
    });
}

// The sink holds `this`, so it has to go before the members do.
LogCapture::~LogCapture() {
    log::setSink({});
}

std::vector<std::string> LogCapture::lines() const {
    const std::lock_guard lock(_mutex);
    return _lines;
}

// Counts lines, not occurrences, on a copy.
int LogCapture::countOf(std::string_view part) const {
    return static_cast<int>(
        std::ranges::count_if(lines(), [=](const std::string& line) { return line.find(part) != line.npos; }));
}

} // namespace support
