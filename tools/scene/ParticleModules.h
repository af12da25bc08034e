#pragma once

#include "tools/source/Element.h"

namespace tools {

/// A `<KParticleSystem>` whose short attributes and module elements (see assets/README.md) have become the flat
/// properties that a scene file holds. Its other attributes and children stay.
Element withModulesUnfolded(Element system);

} // namespace tools
