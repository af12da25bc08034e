#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/Condition.h"

namespace ad {

/// The tree of a group's "condition"; never null. What has no members always holds, an unknown type never.
GorvanSDK::ConditionPtr parseConfig(const engine::Json& config);

} // namespace ad
