#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdCombinationStrategyAction.h"

#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

namespace ad {

int LayerAdjustment::applyTo(int layer) const {
    double adjusted = layer;
    if (operation == "multiply")
        adjusted = std::ceil(value * layer);
    else if (operation == "fixed")
        adjusted = value;
    else if (operation == "add")
        adjusted = value + layer;
    return std::max(0, gorvan::truncated(adjusted));
}

SubStrategyConfig::SubStrategyConfig(const engine::Json& config) {
    const ConfigCheck check("SubStrategyConfig");
    check.require(config.isObject(), "not object");
    subStrategy = check.text(config, "subStrategy");
    if (subStrategy == "reduce") {
        startLayer = config["start_layer"].asString();
        stepReduce = config["step_reduce"].asInt();
        const engine::Json& adjustment = config["layer_adjustment"];
        if (adjustment["operation"].isString())
            layerAdjustment.operation = adjustment["operation"].asString();
        layerAdjustment.value = adjustment["value"].asDouble();
    } else if (subStrategy == "binary") {
        bottom = config["bottom"].asString();
        top = config["top"].asString();
    }
}

AdCombinationStrategyAction::AdCombinationStrategyAction(const engine::Json& stages) {
    for (const engine::Json& stage : stages.asArray())
        _config.subStrategies.emplace_back(stage);
}

} // namespace ad
