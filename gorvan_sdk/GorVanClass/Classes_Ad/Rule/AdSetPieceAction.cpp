/*
 * Reads the fixed order of ad ids that a "SetPiece" rule gives for all formats.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdSetPieceAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

namespace ad {

AdSetPieceStandardMethod::AdSetPieceStandardMethod(const engine::Json& config) {
    const ConfigCheck check("AdSetPieceStandardMethod");
    check.require(config.isObject(), "not object");
    const engine::Json::Array& values = check.list(config, "value");
    _adIds = readAdIds(values);
    // Differing sizes show that some value did not become an id.
    check.require(_adIds.size() == values.size(), "invalid value type");
}

} // namespace ad
