#pragma once

#include <nlohmann/json_fwd.hpp>

#include <string>

namespace tools {

using Json = nlohmann::json;

/// The XML property list of the same content.
std::string toPlist(const Json& value);

} // namespace tools
