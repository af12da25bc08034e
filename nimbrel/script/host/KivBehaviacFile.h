#pragma once

#include "engine/base/Bytes.h"
#include "runtimes/tree/CFileManager.h"

namespace behaviac {

/// A tree file, read whole.
class KivBehaviacFile : public IFile {
public:
    explicit KivBehaviacFile(engine::Bytes bytes) : _bytes(std::move(bytes)) {}

    /// Copies what is left, up to the length. False only without a buffer or without any bytes.
    bool Read(void* buffer, uint32_t length) override;
    uint32_t GetSize() const override { return static_cast<uint32_t>(_bytes.size()); }

    // For callers outside this repository. A tree file is only read, from front to back.
    bool Write(const void* /*buffer*/, uint32_t /*length*/) { return false; }
    int64_t Seek(int64_t /*offset*/, int /*mode*/) { return 0; }
    int64_t GetCurrentPosition() { return 0; }
    void Flush() {}

private:
    engine::Bytes _bytes;
    uint32_t _position = 0;
};

} // namespace behaviac
