/*
 * Serves a tree file from memory: each read goes on where the last one stopped, and at the end
 * copies nothing yet still answers true.
 */
#include "nimbrel/script/host/KivBehaviacFile.h"

#include <algorithm>
#include <cstring>

namespace behaviac {

bool KivBehaviacFile::Read(void* buffer, uint32_t length) {
    if (!buffer || _bytes.empty())
        return false;
    const uint32_t count = std::min(length, GetSize() - _position);
    std::memcpy(buffer, _bytes.data() + _position, count);
    _position += count;
    return true;
}

} // namespace behaviac
