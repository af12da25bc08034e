#include "java/standin/Store.h"

#include "engine/base/Log.h"

#include <charconv>

namespace java::standin {

Store::Store(std::string path) : _path(std::move(path)), _entries(engine::keyValueFile::read(_path)) {}

std::string Store::text(const std::string& key) const {
    const std::lock_guard lock(_mutex);
    const auto found = _entries.find(key);
    return found == _entries.end() ? "" : *found->second;
}

std::int64_t Store::number(const std::string& key, std::int64_t fallback) const {
    const auto stored = text(key);
    if (stored == "true" || stored == "false")
        return stored == "true";
    std::from_chars(stored.data(), stored.data() + stored.size(), fallback);
    return fallback;
}

void Store::set(const std::string& key, const JavaValue& value) {
    const auto text = value.is<std::string>() ? value.as<std::string>() : value.describe();
    const std::lock_guard lock(_mutex);
    auto& entry = _entries[key];
    if (entry && *entry == text)
        return;
    entry = std::make_shared<const std::string>(text);
    if (!engine::keyValueFile::write(_path, _entries))
        engine::log::warn("Cannot write %s; is the disk full?", _path.c_str());
}

} // namespace java::standin
