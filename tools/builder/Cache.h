#pragma once

#include "tools/builder/Disk.h"

#include <functional>
#include <mutex>
#include <set>

namespace tools {

/// Keeps costly results on disk under a digest of all they were made from. For any thread.
class Cache {
public:
    Cache(const Path& folder, std::string version);

    /// The key of a recipe, whose entry from now on counts as used.
    std::string keyOf(std::string_view recipe);

    bool holds(const std::string& key) const { return exists(_folder / key); }
    std::string get(const std::string& key, const std::function<std::string()>& make) const;

    void dropUnused() const;

private:
    Path _folder;
    std::string _version;
    std::mutex _mutex;
    std::set<std::string> _used;
};

} // namespace tools
