#pragma once

namespace desktop {

/// Has the C library serve all threads from one heap of large pages, and keep what is freed. The start decodes some
/// hundred megabytes of pictures and sounds, and being handed those 4 KiB at a time takes a third of it.
void growHeapInLargePages();

} // namespace desktop
