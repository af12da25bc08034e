#include "engine/files/KeyValueJournal.h"

#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>

namespace engine {
namespace {

/// Stands before the bytes of key and text.
struct Header {
    static constexpr uint32_t kMark = 0x4a564b31;
    static constexpr uint32_t kRemoved = UINT32_MAX;

    uint32_t mark = kMark;
    uint32_t keyLength = 0;
    uint32_t textLength = kRemoved;

    size_t recordLength() const { return sizeof *this + keyLength + (textLength == kRemoved ? 0 : textLength); }
};

} // namespace

KeyValueJournal::~KeyValueJournal() {
    if (_file >= 0)
        close(_file);
}

void KeyValueJournal::open(const std::string& storePath) {
    if (_file >= 0)
        close(_file);
    _path = storePath + ".journal";
    // So a journal never stands alone: where one does, the store's file was lost.
    const auto isMissing = [](const std::string& path) { return access(path.c_str(), F_OK) != 0 && errno == ENOENT; };
    if (isMissing(storePath) && isMissing(_path))
        keyValueFile::write(storePath, {});
    _file = ::open(_path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    _length = 0;
}

bool KeyValueJournal::append(const std::string& key, const std::string* text) {
    return append(std::array{Change{key, text}});
}

bool KeyValueJournal::append(std::span<const Change> changes) {
    if (_file < 0)
        return false;
    std::string records;
    for (const auto& [key, text] : changes) {
        const Header header{.keyLength = static_cast<uint32_t>(key.size()),
                            .textLength = text ? static_cast<uint32_t>(text->size()) : Header::kRemoved};
        records.append(reinterpret_cast<const char*>(&header), sizeof header).append(key);
        if (text)
            records += *text;
    }
    if (pwrite(_file, records.data(), records.size(), static_cast<off_t>(_length)) != std::ssize(records)) {
        cutTo(_length);
        return false;
    }
    _length += records.size();
    return true;
}

void KeyValueJournal::replayOnto(keyValueFile::Contents& contents) {
    const auto stored = keyValueFile::readIfPresent(_path);
    if (!stored) {
        contents.mayBeReplaced = false;
        return;
    }
    const std::string& records = *stored;
    keyValueFile::Entries& entries = contents.entries;
    size_t at = 0;
    for (Header header; records.size() - at >= sizeof header; at += header.recordLength()) {
        std::memcpy(&header, records.data() + at, sizeof header);
        if (header.mark != Header::kMark || header.recordLength() > records.size() - at)
            break;
        const std::string key = records.substr(at + sizeof header, header.keyLength);
        if (header.textLength == Header::kRemoved)
            entries.erase(key);
        else
            entries[key] =
                std::make_shared<const std::string>(records, at + sizeof header + key.size(), header.textLength);
    }
    cutTo(at);
}

void KeyValueJournal::clear() {
    cutTo(0);
}

void KeyValueJournal::cutTo(size_t length) {
    if (_file >= 0 && ftruncate(_file, static_cast<off_t>(length)) == 0)
        _length = length;
}

} // namespace engine
