#pragma once

#include "engine/files/Record.h"

#include <optional>
#include <string>
#include <unordered_map>

namespace store {

/// The latest value of each key, in one mapped file of checked records. The file is only appended to, or replaced whole
/// when it is full, so a copy taken at any moment opens. Not thread-safe.
class RecordFile {
public:
    enum class Type : std::uint8_t { Removed, Integer, Real, Text, List };

    struct Value {
        Type type = Type::Removed;
        std::string_view bytes; ///< Valid until the next `put`.
    };

    /// Damaged records are left out. The file stays with its folder, wherever that moves.
    RecordFile(const std::string& folder, std::string name);
    ~RecordFile();
    RecordFile(const RecordFile&) = delete;

    Value find(std::string_view key) const;
    /// False, with a log line and nothing changed, when the disk has no room.
    bool put(std::string_view key, Value value);
    bool sync(bool wait);
    /// The bytes of a file that holds the same.
    std::string_view contents() const { return {_mapping.bytes, _used}; }

private:
    struct Mapping {
        char* bytes = nullptr;
        std::size_t size = 0;

        static Mapping of(int file, std::size_t size);
        void release();
    };

    struct KeyHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    void load(int file);
    engine::Record recordAt(std::size_t offset) const;
    void index(std::string_view key, Type type, std::size_t offset);
    bool compact(std::size_t extraRoom);
    bool replaceFile(std::string_view records, std::size_t capacity);

    const std::string _name;
    int _folder = -1;
    bool _unreadable = false; ///< A file that is there but could not be read must not be replaced.
    Mapping _mapping;
    std::size_t _used = 0;
    std::size_t _capacity = 0; ///< The disk has promised these bytes; touching others would raise a signal.
    std::optional<double> _flushedAt;
    std::unordered_map<std::string, std::size_t, KeyHash, std::equal_to<>> _offsets;
};

} // namespace store
