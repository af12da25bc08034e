#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <memory>

namespace ad {

struct AdSetPieceResult {
    /// Layers, counted from 1.
    std::vector<std::string> adIds;
    bool isValid = false;
};

class AdSetPieceMethod {
public:
    virtual ~AdSetPieceMethod() = default;
    virtual AdSetPieceResult getAdSetPieceResult(AdShowType format) const = 0;
};

/// One order for every format. It is valid also when it is empty.
class AdSetPieceStandardMethod : public AdSetPieceMethod {
public:
    explicit AdSetPieceStandardMethod(const engine::Json& config);
    AdSetPieceResult getAdSetPieceResult(AdShowType) const override { return {_adIds, true}; }

private:
    std::vector<std::string> _adIds;
};

/// A rule set's "SetPiece": the order in which the grouping strategy requests a pool's layers.
class AdSetPieceAction {
public:
    explicit AdSetPieceAction(const engine::Json& config)
        : _method(std::make_unique<AdSetPieceStandardMethod>(config)) {}

    AdSetPieceResult getSetPieceResult(AdShowType format) const { return _method->getAdSetPieceResult(format); }
    std::vector<std::string> getAdIdList(AdShowType format) const { return getSetPieceResult(format).adIds; }

private:
    std::unique_ptr<AdSetPieceMethod> _method;
};

} // namespace ad
