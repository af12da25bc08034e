#pragma once

#include "tools/source/Term.h"

namespace tools {

/// Calls one of the functions that expressions know.
Term callFunction(const std::string& name, const std::vector<Term>& arguments);

} // namespace tools
