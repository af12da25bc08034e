/*
 * Stores results as files named by a hash of version and recipe, so a new version leads to new
 * keys.
 */
#include "tools/builder/Cache.h"

namespace tools {

Cache::Cache(const Path& folder, std::string version) : _folder(folder / "entries"), _version(std::move(version)) {
    create_directories(_folder);
}

std::string Cache::keyOf(std::string_view recipe) {
    std::string key = std::to_string(std::hash<std::string>()(_version + std::string(recipe)));
    const std::lock_guard lock(_mutex);
    _used.insert(key);
    return key;
}

std::string Cache::get(const std::string& key, const std::function<std::string()>& make) const {
    if (auto kept = readFile(_folder / key))
        return std::move(*kept);
    // Two threads may get here with the same key. Both make the result, and the later file
    // replaces the earlier.
    std::string made = make();
    writeFile(_folder / key, made);
    return made;
}

void Cache::dropUnused() const {
    // Reads the used keys without the lock, so no other thread may still call keyOf.
    for (const Path& entry : std::filesystem::directory_iterator(_folder)) {
        if (!_used.contains(entry.filename()))
            remove(entry);
    }
}

} // namespace tools
