#pragma once

#include <mutex>
#include <string>
#include <vector>

namespace support {

/// Collects the warnings and errors that are logged while it lives.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();

    std::vector<std::string> lines() const;
    int countOf(std::string_view part) const;

private:
    mutable std::mutex _mutex;
    std::vector<std::string> _lines;
};

} // namespace support
