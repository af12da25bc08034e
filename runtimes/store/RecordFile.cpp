#include "runtimes/store/RecordFile.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/files/Record.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>

namespace store {

using engine::Record;

namespace {

constexpr std::size_t kLargestRecord = 1 << 30;
constexpr double kSecondsBetweenFlushes = 1;

/// The more room, the rarer the compactions; but the file travels with every cloud save.
std::size_t capacityFor(std::size_t live) {
    constexpr std::size_t kLeastRoom = 16 << 10;
    constexpr std::size_t kAmpleRoom = 1 << 20;
    constexpr std::size_t kRoomPerLiveByte = 15;
    return live + std::clamp(live * kRoomPerLiveByte, kLeastRoom, std::max(live, kAmpleRoom));
}

bool reserve(int file, std::size_t size) {
    errno = posix_fallocate(file, 0, static_cast<off_t>(size));
    return errno == 0;
}

} // namespace

RecordFile::Mapping RecordFile::Mapping::of(int file, std::size_t size) {
    void* bytes = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    return bytes == MAP_FAILED ? Mapping() : Mapping{static_cast<char*>(bytes), size};
}

void RecordFile::Mapping::release() {
    if (bytes)
        munmap(bytes, size);
}

RecordFile::RecordFile(const std::string& folder, std::string name)
    : _name(std::move(name)), _folder(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    const int file = _folder < 0 ? -1 : openat(_folder, _name.c_str(), O_RDWR | O_CLOEXEC);
    if (file >= 0) {
        load(file);
        close(file);
    } else {
        _unreadable = _folder < 0 || errno != ENOENT;
    }
    if (_unreadable)
        engine::log::error("Cannot open the store %s in %s: %s", _name.c_str(), folder.c_str(), std::strerror(errno));
}

RecordFile::~RecordFile() {
    _mapping.release();
    if (_folder >= 0)
        close(_folder);
}

void RecordFile::load(int file) {
    const auto size = static_cast<std::size_t>(lseek(file, 0, SEEK_END));
    _mapping = Mapping::of(file, size);
    _unreadable = size > 0 && !_mapping.bytes;
    if (!_mapping.bytes)
        return;
    engine::RecordReader reader({_mapping.bytes, size});
    while (const auto record = reader.next())
        index(record->key, Type{record->type}, reader.position() - record->size());
    _used = reader.position();
    // What a kill left unfinished must not mix with new records.
    _capacity = ftruncate(file, static_cast<off_t>(_used)) == 0 && reserve(file, size) ? size : _used;
    if (reader.hasFoundDamage()) {
        engine::log::error("The store %s is damaged; the values that it holds whole are kept", _name.c_str());
        compact(0);
    }
}

void RecordFile::index(std::string_view key, Type type, std::size_t offset) {
    const auto known = _offsets.find(key);
    if (known == _offsets.end()) {
        if (type != Type::Removed)
            _offsets.emplace(key, offset);
    } else if (type == Type::Removed) {
        _offsets.erase(known);
    } else {
        known->second = offset;
    }
}

Record RecordFile::recordAt(std::size_t offset) const {
    return *Record::in({_mapping.bytes + offset, _mapping.size - offset});
}

RecordFile::Value RecordFile::find(std::string_view key) const {
    const auto known = _offsets.find(key);
    if (known == _offsets.end())
        return {};
    const Record record = recordAt(known->second);
    return {Type{record.type}, record.value};
}

bool RecordFile::put(std::string_view key, Value value) {
    const Record record{static_cast<std::uint8_t>(value.type), key, value.bytes};
    const std::size_t size = record.size();
    if (_unreadable || size > kLargestRecord) {
        engine::log::error("The store %s is not open, or a value is too large for it", _name.c_str());
        return false;
    }
    if (size > _capacity - _used && !compact(size))
        return false;

    record.write(_mapping.bytes + _used);
    index(key, value.type, _used);
    _used += size;
    return true;
}

bool RecordFile::compact(std::size_t extraRoom) {
    std::string live;
    for (const auto& [key, offset] : _offsets)
        live.append(_mapping.bytes + offset, recordAt(offset).size());
    if (!replaceFile(live, capacityFor(live.size() + extraRoom)))
        return false;
    _used = 0;
    for (auto& [key, offset] : _offsets) {
        offset = _used;
        _used += recordAt(offset).size();
    }
    return true;
}

bool RecordFile::replaceFile(std::string_view records, std::size_t capacity) {
    const std::string temporary = _name + ".tmp";
    const int file = openat(_folder, temporary.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    auto mapping = file >= 0 && reserve(file, capacity) ? Mapping::of(file, capacity) : Mapping();
    bool done = mapping.bytes && write(file, records.data(), records.size()) == std::ssize(records);

    // Against a power cut the new file is on the disk before it takes the name. Only a burst of sets skips that wait.
    const double now = engine::Clock::monotonicSeconds();
    if (done && !records.empty() && (!_flushedAt || now - *_flushedAt >= kSecondsBetweenFlushes)) {
        done = fdatasync(file) == 0;
        _flushedAt = now;
    }
    done = done && renameat(_folder, temporary.c_str(), _folder, _name.c_str()) == 0;
    if (done) {
        std::swap(_mapping, mapping);
        _capacity = capacity;
        // A fault for each page would take longer than all the sets that fill it.
        madvise(_mapping.bytes, _mapping.size, MADV_POPULATE_WRITE);
    } else {
        engine::log::error("Cannot write the store %s: %s", _name.c_str(), std::strerror(errno));
        unlinkat(_folder, temporary.c_str(), 0);
    }
    mapping.release();
    if (file >= 0)
        close(file);
    return done;
}

bool RecordFile::sync(bool wait) {
    if (_used == 0)
        return !_unreadable;
    return wait ? msync(_mapping.bytes, _used, MS_SYNC) == 0 && fsync(_folder) == 0
                : msync(_mapping.bytes, _used, MS_ASYNC) == 0;
}

} // namespace store
