/*
 * Keeps key-value pairs as text in memory, backed by a file and a journal beside it. Opening reads
 * the file, replays the journal on top, writes the result back and empties the journal. After that
 * a set changes memory and appends to the journal, while the getters read memory alone.
 */
#include "java/standin/Store.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <charconv>

namespace java::standin {

Store::Store(const std::string& path) {
    // Earlier versions left a new store's file to its second run.
    const auto* files = engine::FileUtils::getInstance();
    if (!files->fileExists(path) && files->fileExists(path + ".journal"))
        engine::keyValueFile::write(path, {});
    _journal.open(path);
    _contents = engine::keyValueFile::read(path);
    // The journal's sets are newer than the file, so they go over what was read.
    _journal.replayOnto(_contents);
    if (_journal.isEmpty() || !_contents.mayBeReplaced)
        return;
    // The journal is cleared after a successful write and not before, as it holds the sets that
    // the file lacks. After a failure it stays, and the next opening tries again.
    if (engine::keyValueFile::write(path, _contents))
        _journal.clear();
    else
        engine::log::warn("Cannot save %s; is the disk full?", path.c_str());
}

std::string Store::text(const std::string& key) const {
    const std::lock_guard lock(_mutex);
    const auto found = _contents.entries.find(key);
    return found == _contents.entries.end() ? "" : *found->second;
}

// Reads a flag as 1 or 0. from_chars leaves fallback as it is when the text does not start with a
// number or the number does not fit: "42" gives 42, "12abc" gives 12, and a missing key gives the
// fallback.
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
    auto& entry = _contents.entries[key];
    // An unchanged value adds nothing to the journal. A new key has a null entry, so even an empty
    // text is stored for it.
    if (entry && *entry == text)
        return;
    entry = std::make_shared<const std::string>(text);
    if (_contents.mayBeReplaced && !_journal.append(key, &text))
        engine::log::warn("Cannot store \"%s\"; is the disk full?", key.c_str());
}

} // namespace java::standin
