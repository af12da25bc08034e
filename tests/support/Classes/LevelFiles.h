#pragma once

#include <filesystem>
#include <string>

namespace support {

/// Level files of a test's own, in place of those of the game while it lives.
class LevelFiles {
public:
    LevelFiles();
    ~LevelFiles();

    /// The levels forget what they have read, so that the new content counts.
    void write(const std::string& name, const std::string& content);
    /// A game of that many levels which all have the same text, whichever level set is in use.
    void repeat(const std::string& levelText, int count);

private:
    std::string _folder;
    std::string _package;
    std::filesystem::path _linkedPackage;
};

} // namespace support
