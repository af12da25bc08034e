#pragma once

#include "tools/builder/picture/Bitmap.h"

#include <optional>

namespace tools {

/// Places the boxes side by side in a small rectangle, which it gives; none when they do not fit `longestSide`.
std::optional<Box> pack(std::vector<Box>& boxes, int longestSide);

} // namespace tools
