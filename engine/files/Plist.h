#pragma once

#include "engine/base/Value.h"

#include <string>
#include <string_view>

namespace engine {

/// The root dictionary or array of an XML property list. Empty, with a log line, when the text is not one.
Value parsePlist(std::string_view text, const std::string& nameForLog = "property list");
/// The same for a file on the search paths; empty when it is missing.
Value readPlist(const std::string& name);

} // namespace engine
