#include "desktop/Heap.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>

namespace desktop {

void growHeapInLargePages() {
    // Only addresses: a page takes memory once it is used.
    constexpr int kReserve = 256 << 20;
    // A sanitizer's allocator refuses these.
    if (!mallopt(M_ARENA_MAX, 1) || !mallopt(M_MMAP_MAX, 0) || !mallopt(M_TRIM_THRESHOLD, 2 * kReserve))
        return;
    // Small blocks are merged as they are freed. Put off, that work falls on one frame after a big burst.
    mallopt(M_MXFAST, 0);
    if (void* reserve = std::aligned_alloc(getpagesize(), kReserve)) {
        madvise(reserve, kReserve, MADV_HUGEPAGE);
        std::free(reserve);
    }
}

} // namespace desktop
