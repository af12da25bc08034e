#pragma once

#include "engine/base/Json.h"

namespace ad {

struct AdSetPieceResult {
    /// Layers, counted from 1.
    std::vector<std::string> adIds;
    bool isValid = false;
};

/// A rule set's "SetPiece": the order in which the grouping strategy requests a pool's layers, in every format.
class AdSetPieceAction {
public:
    explicit AdSetPieceAction(const engine::Json& config);

    /// Valid also when the order is empty.
    AdSetPieceResult getSetPieceResult() const { return {_adIds, true}; }

private:
    std::vector<std::string> _adIds;
};

} // namespace ad
