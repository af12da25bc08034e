#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

/// Zip archives, for every service. They come from outside, so nothing is written before all names and sizes have been
/// accepted. Any thread.
namespace gorvan::archive {

struct Rules {
    std::string password;
    /// Of all entries together, unpacked.
    std::uint64_t mostBytes = 256 << 20;
    std::uint64_t mostEntries = 10'000;
    /// A further test that every entry's name must pass.
    std::function<bool(const std::string& name)> allows;
};

/// What went wrong; nothing on success.
using Failure = std::optional<std::string>;

/// Whether a name from outside, joined to a folder, names something inside that folder.
bool staysInside(std::string_view name);

/// Creates the folder and those within it. Each file stands whole or not at all, but those before a damaged entry stay:
/// unpack into a fresh folder and rename that, where all or none must arrive.
Failure unpackFile(const std::string& zipPath, const std::string& folder, const Rules& rules = {});
Failure unpackBytes(std::string_view zipBytes, const std::string& folder, const Rules& rules = {});

/// Names and contents; a name that ends in "/" is a folder.
using Entries = std::map<std::string, std::string>;

/// Nothing when that fails.
std::optional<std::string> pack(const Entries& entries);
/// A folder's content: all folders, and the files with one of these names, or all without any. What could not be
/// unpacked again for its name stays out, with a line in the log. Nothing when a file cannot be read.
std::optional<Entries> readFolder(const std::string& folder, const std::set<std::string>& fileNames = {});
std::optional<std::string> packFolder(const std::string& folder, const std::set<std::string>& fileNames = {});

} // namespace gorvan::archive
