/*
 * Maps the strategy word of a pool to a new strategy object, and reads layer numbers from text for
 * the strategies that derive from it. Words must match exactly, including case, and an unknown one
 * gives null, which the caller has to handle.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyBinary.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyCombination.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyDynamic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyGroupping.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyStatic.h"

#include <charconv>

namespace ad {

PreloadStrategy* PreloadStrategy::createNamed(std::string_view name, AdShowType format, const std::string& poolName,
                                              const AdKeys& adKeys) {
    if (name == kStaticPreloadStrategyName)
        return PreloadStrategyStatic::create(format, poolName, adKeys);
    if (name == kDynamicPreloadStrategyName)
        return PreloadStrategyDynamic::create(format, poolName, adKeys);
    // The binary strategy also takes a range of layers, here from 0 to the marker kLastLayer.
    if (name == kBinaryPreloadStrategyName)
        return PreloadStrategyBinary::create(format, poolName, adKeys, 0, kLastLayer);
    if (name == kGroupingPreloadStrategyName)
        return PreloadStrategyGroupping::create(format, poolName, adKeys);
    if (name == kCombinationPreloadStrategyName)
        return PreloadStrategyCombination::create(format, poolName, adKeys);
    return nullptr;
}

std::optional<int> PreloadStrategy::parseLayer(const std::string& digits) {
    int layer = 0;
    const char* end = digits.data() + digits.size();
    const auto [stop, error] = std::from_chars(digits.data(), end, layer);
    // from_chars stops at the first character that does not fit, so "12a" is caught by the end
    // check, while an empty or too large number sets the error. The sign is tested on the text
    // because "-0" would parse as 0.
    if (error != std::errc() || stop != end || digits.starts_with('-'))
        return std::nullopt;
    return layer;
}

} // namespace ad
