#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoBase.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"

namespace ad {

/// Makes up to three requests among the floors that a pricing algorithm computes from how the pool has filled so far.
class PreloadStrategyDynamic : public PreloadStrategy {
public:
    static PreloadStrategyDynamic* create(AdShowType format, const std::string& poolName, const AdKeys& adKeys) {
        return engine::autoreleased<PreloadStrategyDynamic>(format, poolName, adKeys);
    }
    PreloadStrategyDynamic(AdShowType format, const std::string& poolName, const AdKeys& adKeys);

    void saveDataBeforeStart() override;
    bool isNeedSubThread() const override { return _algorithm->isNeedSubThread(); }
    void start(float startPrice) override;
    std::string getCurrentAdKey() override;
    void onAdPreloadSuccess(const std::string& adKey) override;
    void onAdPreloadFailed(const std::string& adKey) override;
    void makeRequestEndInfo(RequestInfo& info) const override;
    void reloadModel() override { _algorithm->reloadModel(); }

private:
    using Counter = int PassFeatures::*;

    void store(Counter counter, double value);
    int floorCount() const { return static_cast<int>(_floors.size()); }
    /// A floor may lie beyond the pool: fallback floors and price lists are not made for one pool alone.
    int currentLayer() const;
    void continueAt(int position);

    const engine::RefPtr<AlgoBase> _algorithm;
    PassFeatures _features;

    // Of the pass.
    std::vector<int> _floors;
    std::vector<int> _requested;
    int _position = 0;
    int _results = 0;
};

} // namespace ad
