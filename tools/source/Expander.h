#pragma once

#include "tools/source/Scope.h"

namespace tools {

/// Carries out the variables, loops, conditions and templates of a source and gives the plain tree that is left.
Element expand(const Element& root, const Scope& scope = {});

/// Adds the variables and templates of a `<library>`, which must outlive the scope, and gives its other children.
std::vector<Element> loadLibrary(const Element& library, Scope& scope);

} // namespace tools
