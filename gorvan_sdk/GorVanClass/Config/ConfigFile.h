#pragma once

#include "engine/base/Json.h"

#include <optional>
#include <string>

namespace gorvan {

/// A packaged JSON file; nothing when it is missing or broken. A broken one is logged with its name and the reason.
std::optional<engine::Json> readConfigFile(const std::string& name);

} // namespace gorvan
