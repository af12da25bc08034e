#pragma once

#include "kparticle/files/TransferKind.h"

#include <span>

namespace KKP {

/// Reads what StreamedBinaryWrite wrote. Past the end of its bytes, which the caller keeps, everything is 0.
class StreamedBinaryRead : public TransferKind<StreamedBinaryRead> {
public:
    static constexpr bool kReads = true;

    explicit StreamedBinaryRead(std::span<const uint8_t> bytes) : _rest(bytes) {}

private:
    friend TransferKind;

    template <class T>
    T take() {
        std::array<uint8_t, sizeof(T)> bytes{};
        const size_t available = std::min(bytes.size(), _rest.size());
        std::copy_n(_rest.begin(), available, bytes.begin());
        _rest = _rest.subspan(available);
        return std::bit_cast<T>(bytes);
    }

    void TransferBasicData(bool& value) { value = take<uint8_t>() != 0; }
    template <class T>
    void TransferBasicData(T& value) {
        value = take<T>();
    }

    /// No more elements than the rest can hold.
    size_t beginArray(size_t, size_t elementSize) {
        const auto count = take<uint64_t>();
        return std::min<uint64_t>(count, _rest.size() / elementSize);
    }

    std::span<const uint8_t> _rest;
};

} // namespace KKP
