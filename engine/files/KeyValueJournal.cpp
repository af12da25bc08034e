/*
 * Keeps changes in a file beside the store's, where each append adds one record that wraps all
 * changes still waiting. The calls build on each other: `open` finds the files, `replayOnto`
 * applies their changes and sets the position for appending, and `clear` empties the journal once
 * the store's file holds everything. `_length` marks the end of the good records, and moves on
 * only after a complete write.
 */
#include "engine/files/KeyValueJournal.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Record.h"

#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <utility>

namespace engine {
namespace {

// These numbers are stored in the journal and compared on replay, so existing ones must keep their
// values.
enum RecordType : std::uint8_t { kRemoved, kText, kTogether };

// An error other than ENOENT counts as present, so that `open` does not begin a new store over one
// that it cannot reach.
bool isMissing(const std::string& path) {
    return access(path.c_str(), F_OK) != 0 && errno == ENOENT;
}

/// Else nothing could be stored under that name until somebody repairs it.
void putFolderAside(const std::string& path) {
    const auto* files = FileUtils::getInstance();
    if (!files->folderExists(path))
        return;
    std::string aside = path + ".folder";
    for (int count = 2; !isMissing(aside); ++count)
        aside = path + ".folder" + std::to_string(count);
    if (files->rename(path, aside))
        log::error("%s was a folder, which is now %s", path.c_str(), aside.c_str());
}

void apply(const Record& change, keyValueFile::Entries& entries) {
    const std::string key(change.key);
    if (change.type == kRemoved)
        entries.erase(key);
    else
        entries[key] = std::make_shared<const std::string>(change.value);
}

/// Of the form that journals had before they got checksums.
std::optional<Record> takeEarlierRecord(std::string_view& bytes) {
    constexpr std::uint32_t kMark = 0x4a564b31;
    constexpr std::uint32_t kNoText = UINT32_MAX;
    std::array<std::uint32_t, 3> header;
    if (bytes.size() < sizeof header)
        return std::nullopt;
    std::memcpy(&header, bytes.data(), sizeof header);
    const auto [mark, keySize, textSize] = header;
    // A size of 0 is an empty text, whereas `kNoText` is a removal without any bytes. The 64-bit
    // sum below cannot wrap round: key "ab" with text "xyz" needs 2 + 3 = 5 bytes after the
    // header.
    const std::uint64_t valueSize = textSize == kNoText ? 0 : textSize;
    bytes.remove_prefix(sizeof header);
    if (mark != kMark || keySize + valueSize > bytes.size())
        return std::nullopt;
    const Record record{textSize == kNoText ? kRemoved : kText, bytes.substr(0, keySize),
                        bytes.substr(keySize, valueSize)};
    bytes.remove_prefix(keySize + valueSize);
    return record;
}

} // namespace

KeyValueJournal::~KeyValueJournal() {
    if (_file >= 0)
        close(_file);
}

void KeyValueJournal::open(const std::string& storePath) {
    if (_file >= 0)
        close(_file);
    _path = storePath + ".changes";
    _earlierPath = storePath + ".journal";
    for (const std::string& path : {storePath, _path, _earlierPath})
        putFolderAside(path);
    // So a journal never stands alone: where one does, the store's file was lost.
    if (isMissing(storePath) && isMissing(_path) && isMissing(_earlierPath))
        keyValueFile::write(storePath, {});
    _file = ::open(_path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    // The file may still hold changes of the last run, as it is opened without truncation. Until
    // `replayOnto` has moved this past them, an append would overwrite them.
    _length = 0;
    _waiting.clear();
    _hasEarlier = !isMissing(_earlierPath);
}

bool KeyValueJournal::append(const std::string& key, const std::string* text) {
    return append(std::array{Change{key, text}});
}

bool KeyValueJournal::append(std::span<const Change> changes) {
    // One entry for each key, so after a failed write a later change to the same key replaces the
    // waiting one. A null pointer stands for a removal.
    for (const auto& [key, text] : changes)
        _waiting[std::string(key)] = text ? std::make_shared<const std::string>(*text) : nullptr;
    return appendWaiting();
}

bool KeyValueJournal::appendWaiting() {
    if (_waiting.empty())
        return true;
    std::string together;
    for (const auto& [key, text] : _waiting) {
        const Record change{text ? kText : kRemoved, key, text ? std::string_view(*text) : ""};
        const std::size_t start = together.size();
        together.resize(start + change.size());
        change.writeUnchecked(together.data() + start);
    }
    const Record whole{kTogether, "", together};
    std::string bytes(whole.size(), '\0');
    whole.write(bytes.data());
    if (_file >= 0 && pwrite(_file, bytes.data(), bytes.size(), static_cast<off_t>(_length)) == std::ssize(bytes)) {
        _length += bytes.size();
        _waiting.clear();
        return true;
    }
    // Drops what a short write may have left, so that the next attempt starts at the same place.
    // The changes stay in `_waiting`.
    cutTo(_length);
    return false;
}

void KeyValueJournal::replayOnto(keyValueFile::Contents& contents) {
    const auto earlier = keyValueFile::readIfPresent(_earlierPath);
    const auto stored = keyValueFile::readIfPresent(_path);
    if (!earlier || !stored) {
        contents.mayBeReplaced = false;
        return;
    }
    // The earlier journal goes first, since its changes are older and must give way to those in
    // `_path`.
    std::string_view rest = *earlier;
    while (const auto change = takeEarlierRecord(rest))
        apply(*change, contents.entries);

    RecordReader reader(*stored);
    while (const auto record = reader.next()) {
        rest = record->value;
        while (const auto change = Record::in(rest)) {
            apply(*change, contents.entries);
            rest.remove_prefix(change->size());
        }
    }
    // Sets `_length`, so that the next append continues where the reader stopped.
    cutTo(reader.position());
    if (reader.hasFoundDamage()) {
        log::error("%s is damaged; the changes that it holds whole are kept", _path.c_str());
        contents.lostValues = true;
    }
}

void KeyValueJournal::clear() {
    // The earlier journal must go before the newer one is cut. A kill between the two steps then
    // leaves the newer changes to replay; the other way round, old values would be replayed over
    // the store's newer ones.
    if (std::exchange(_hasEarlier, false))
        unlink(_earlierPath.c_str());
    _waiting.clear();
    cutTo(0);
}

void KeyValueJournal::cutTo(size_t length) {
    // The length follows only a successful cut. If it fails in `clear`, new changes go behind the
    // old ones and still win on replay.
    if (_file >= 0 && ftruncate(_file, static_cast<off_t>(length)) == 0)
        _length = length;
}

} // namespace engine
