#pragma once

#include "engine/base/Json.h"

#include <optional>

namespace engine {

/// A JSON file on the search paths; nothing when it is missing, or damaged, which the log tells.
std::optional<Json> readJson(const std::string& name);

} // namespace engine
