#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace engine {

/// The root dictionary or array of an XML property list. Throws std::logic_error when the text is not one.
Value parsePlist(std::string_view text);
/// The same for a file on the search paths; empty when it is missing, or damaged, which the log tells.
Value readPlist(const std::string& name);

} // namespace engine
