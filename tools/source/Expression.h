#pragma once

#include "tools/source/Scope.h"
#include "tools/source/Term.h"

namespace tools {

Term evaluate(std::string_view expression, const Scope& scope);

/// The text with every "{expression}" replaced by its value, and "{{" by a brace.
std::string interpolate(std::string_view text, const Scope& scope);

} // namespace tools
