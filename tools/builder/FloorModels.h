#pragma once

#include "tools/builder/Build.h"

namespace tools {

/// Trains a model of the ads' price floors from each table of fill rates.
void buildFloorModels(Build& build);

} // namespace tools
