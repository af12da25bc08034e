#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

namespace ad {

struct LayerAdjustment {
    /// "add", "multiply" or "fixed"; any other changes nothing.
    std::string operation = "add";
    double value = 0;

    /// Never below 0.
    int applyTo(int layer) const;
};

/// One stage of the combination strategy, which gives the layer words their meaning.
struct SubStrategyConfig {
    explicit SubStrategyConfig(const engine::Json& config);

    std::string subStrategy;
    // Of "reduce".
    std::string startLayer;
    int stepReduce = 0;
    LayerAdjustment layerAdjustment;
    // Of "binary".
    std::string bottom;
    std::string top;
};

struct CombinationStrategyConfig {
    std::vector<SubStrategyConfig> subStrategies;
};

/// A rule set's "CombinationStrategy": the stages of a pass, for all three formats.
class AdCombinationStrategyAction {
public:
    explicit AdCombinationStrategyAction(const engine::Json& stages);

    static bool isSupported(AdShowType format) { return format != AdShowType::Unknown; }
    const CombinationStrategyConfig* getCombinationStrategyConfig(AdShowType format) const {
        return isSupported(format) ? &_config : nullptr;
    }

private:
    CombinationStrategyConfig _config;
};

} // namespace ad
