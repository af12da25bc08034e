/*
 * Packs records into bytes and finds them again in a file that may be damaged or end in the middle
 * of one. Record::write lays out header, key and value and puts a CRC-32 in front;
 * RecordReader::next tries one offset after another until Record::in reads a record that isWhole
 * confirms. The records read are views into the caller's bytes, which must outlive them.
 */
#include "engine/files/Record.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstring>

namespace engine {
namespace {

/// Stands before the bytes of key and value.
struct [[gnu::packed]] Header {
    std::uint32_t checksum; ///< Of the rest of the record.
    std::uint32_t keySize;
    std::uint32_t valueSize;
    std::uint8_t type;
};

constexpr std::size_t kBytesBetweenSums = 128;

using Table = std::array<std::uint32_t, 256>;

/// What a byte adds to a CRC-32 when 0 to 7 further bytes follow it.
constexpr std::array<Table, 8> kShares = [] {
    std::array<Table, 8> shares{};
    for (std::uint32_t byte = 0; byte < 256; ++byte) {
        std::uint32_t share = byte;
        for (int bit = 0; bit < 8; ++bit)
            share = share >> 1 ^ (share & 1 ? 0xedb88320 : 0);
        shares[0][byte] = share;
    }
    for (std::size_t further = 1; further < shares.size(); ++further) {
        for (std::size_t byte = 0; byte < 256; ++byte) {
            const std::uint32_t before = shares[further - 1][byte];
            // Carries the share past one more zero byte, as the next step of a byte-wise CRC
            // would.
            shares[further][byte] = before >> 8 ^ shares[0][before & 255];
        }
    }
    return shares;
}();

/// Equals zlib's crc32, which takes several times as long for the few bytes of most records.
std::uint32_t checksumOf(std::string_view record) {
    record.remove_prefix(sizeof Header::checksum);
    std::uint32_t sum = UINT32_MAX;
    for (std::uint64_t eight; record.size() >= sizeof eight; record.remove_prefix(sizeof eight)) {
        std::memcpy(&eight, record.data(), sizeof eight);
        // On a little-endian machine the running sum meets the first four bytes. The first byte
        // has seven behind it, so it takes table 7, and the last takes table 0.
        eight ^= sum;
        sum = 0;
        for (std::size_t i = 0; i < sizeof eight; ++i)
            sum ^= kShares[7 - i][eight >> 8 * i & 255];
    }
    for (const char byte : record)
        sum = sum >> 8 ^ kShares[0][(sum ^ static_cast<std::uint8_t>(byte)) & 255];
    return ~sum;
}

} // namespace

std::size_t Record::size() const {
    return sizeof(Header) + key.size() + value.size();
}

void Record::writeUnchecked(char* place) const {
    const Header header{0, static_cast<std::uint32_t>(key.size()), static_cast<std::uint32_t>(value.size()), type};
    std::memcpy(place, &header, sizeof header);
    std::ranges::copy(value, std::ranges::copy(key, place + sizeof header).out);
}

void Record::write(char* place) const {
    writeUnchecked(place);
    // Computed only now, because it reads the other fields, key and value from their place.
    const std::uint32_t checksum = checksumOf({place, size()});
    std::memcpy(place, &checksum, sizeof checksum);
}

std::optional<Record> Record::in(std::string_view bytes) {
    Header header;
    if (bytes.size() < sizeof header)
        return std::nullopt;
    std::memcpy(&header, bytes.data(), sizeof header);
    bytes.remove_prefix(sizeof header);
    // Added in 64 bits, since sizes such as 0xffffffff and 2 would wrap round to 1 in 32 bits and
    // pass.
    if (std::uint64_t{header.keySize} + header.valueSize > bytes.size())
        return std::nullopt;
    return Record{header.type, bytes.substr(0, header.keySize), bytes.substr(header.keySize, header.valueSize)};
}

// Bytes that are all zero give npos, which the + 1 turns into 0, so next finds nothing. The end
// limits only where a record may begin, so a value may itself end in zeros.
RecordReader::RecordReader(std::string_view bytes) : _bytes(bytes), _contentEnd(bytes.find_last_not_of('\0') + 1) {}

/// The file is summed up once, however often it looks as if a record began.
std::uint32_t RecordReader::sumUpTo(std::size_t end) {
    const auto add = [this](std::uint32_t sum, std::size_t from, std::size_t length) {
        return crc32_z(sum, reinterpret_cast<const Bytef*>(_bytes.data() + from), length);
    };
    // _sums[i] covers the first i * 128 bytes. For an end of 300 the list grows to three sums, and
    // the 44 bytes from 256 on are added to _sums[2].
    while (end / kBytesBetweenSums >= _sums.size())
        _sums.push_back(add(_sums.back(), (_sums.size() - 1) * kBytesBetweenSums, kBytesBetweenSums));
    const std::size_t start = end / kBytesBetweenSums * kBytesBetweenSums;
    return add(_sums[end / kBytesBetweenSums], start, end - start);
}

bool RecordReader::isWhole(std::size_t at, const Record& record) {
    std::uint32_t checksum;
    std::memcpy(&checksum, _bytes.data() + at, sizeof checksum);
    if (at == _position || record.size() <= kBytesBetweenSums)
        return checksum == checksumOf(_bytes.substr(at, record.size()));
    const std::size_t start = at + sizeof checksum;
    const std::size_t end = at + record.size();
    // The sum up to the start, combined with the record's checksum, must give the sum up to its
    // end. A long candidate thus costs a few short stretches once the file is summed up, not its
    // whole length.
    return sumUpTo(end) == crc32_combine(sumUpTo(start), checksum, static_cast<z_off_t>(end - start));
}

std::optional<Record> RecordReader::next() {
    for (std::size_t at = _position; at < _contentEnd; ++at) {
        const std::optional<Record> record = Record::in(_bytes.substr(at));
        if (record && isWhole(at, *record)) {
            // Skipped bytes count as damage; this has to be compared before _position moves on.
            _hasFoundDamage |= at != _position;
            _position = at + record->size();
            return record;
        }
        // One that is cut short is no damage, but what a kill leaves.
        _hasFoundDamage |= record && at == _position;
    }
    return std::nullopt;
}

} // namespace engine
