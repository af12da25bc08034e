#pragma once

#include "engine/base/Bytes.h"
#include "kparticle/files/TransferKind.h"

namespace KKP {

/// Writes settings as their bare bytes, lowest first, without names or padding; an array begins with its count.
class StreamedBinaryWrite : public TransferKind<StreamedBinaryWrite> {
public:
    const engine::Bytes& bytes() const { return _bytes; }

private:
    friend TransferKind;
    static_assert(std::endian::native == std::endian::little);

    template <class T>
    void TransferBasicData(T value) {
        for (const uint8_t byte : std::bit_cast<std::array<uint8_t, sizeof(T)>>(value))
            _bytes.push_back(byte);
    }

    size_t beginArray(size_t count, size_t) {
        TransferBasicData<uint64_t>(count);
        return count;
    }

    engine::Bytes _bytes;
};

} // namespace KKP
