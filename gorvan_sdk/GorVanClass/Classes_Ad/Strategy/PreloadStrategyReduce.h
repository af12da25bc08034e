#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyStage.h"

namespace ad {

/// Descends in steps until a request fills; the lowest layer is always tried last. Only AdMob's banners go on after a
/// first request that fills: upwards, until one does not.
class PreloadStrategyReduce : public PreloadStrategyStage {
public:
    static constexpr int kNone = -1;

    /// A start layer of 0 or less stands for the last one, a step below 1 for 1.
    static PreloadStrategyReduce* create(AdShowType format, const std::string& poolName, const AdKeys& adKeys, int step,
                                         int startLayer) {
        return engine::autoreleased<PreloadStrategyReduce>(format, poolName, adKeys, step, startLayer);
    }
    PreloadStrategyReduce(AdShowType format, const std::string& poolName, const AdKeys& adKeys, int step,
                          int startLayer);

    void start(float startPrice) override;
    std::string getCurrentAdKey() override;
    void onAdPreloadSuccess(const std::string& adKey) override;
    void onAdPreloadFailed(const std::string& adKey) override;

    // Of this pass; `kNone` without one.
    int getLastSuccessLayer() const { return _lastSuccessLayer; }
    int getLastFailedLayer() const { return _lastFailedLayer; }

private:
    const int _step;
    const int _startLayer;
    int _lastSuccessLayer = kNone;
    int _lastFailedLayer = kNone;
};

} // namespace ad
