#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"

namespace ad {

/// A walk over layers that keeps a record of its pass, so that it can serve as a stage of the combination strategy.
class PreloadStrategyStage : public PreloadStrategy {
public:
    struct Access {
        int layer;
        bool filled;
    };

    const std::vector<Access>& getAccessRecords() const { return _accesses; }

protected:
    using PreloadStrategy::PreloadStrategy;

    void _recordAccess(bool filled) {
        if (isLayer(_currentIdx))
            _accesses.push_back({_currentIdx, filled});
    }

    int _currentIdx = 0;
    std::vector<Access> _accesses;
};

} // namespace ad
