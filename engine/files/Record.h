#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

/// An entry of an append-only file. The form is fixed: files of earlier versions and of other phones are read.
struct Record {
    std::uint8_t type = 0;
    std::string_view key;
    std::string_view value;

    /// The bytes that it takes in the file.
    std::size_t size() const;
    /// Needs room for them.
    void write(char* place) const;
    /// The same with no checksum, for a record inside the value of another.
    void writeUnchecked(char* place) const;

    /// What the bytes begin with, whether or not the checksum fits; nothing when it is cut short.
    static std::optional<Record> in(std::string_view bytes);
};

/// Reads a file's records in their order. Damage costs no more than the records that it touches.
class RecordReader {
public:
    explicit RecordReader(std::string_view bytes);

    /// Nothing when no whole record follows.
    std::optional<Record> next();
    /// Where the last record ends.
    std::size_t position() const { return _position; }
    bool hasFoundDamage() const { return _hasFoundDamage; }

private:
    std::uint32_t sumUpTo(std::size_t end);
    bool isWhole(std::size_t at, const Record& record);

    std::string_view _bytes;
    /// Behind it lies nothing but room for further records.
    std::size_t _contentEnd;
    std::size_t _position = 0;
    /// Each of all that stands before its place; the places are equally far apart.
    std::vector<std::uint32_t> _sums{0};
    bool _hasFoundDamage = false;
};

} // namespace engine
