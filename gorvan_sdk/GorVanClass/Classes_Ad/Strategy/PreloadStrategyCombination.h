#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdCombinationStrategyAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PassReport.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyStage.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/PriceTable.h"

namespace ad {

/// Runs the stages that the rules give for the format, one after the other: typically a descent in wide steps, then a
/// binary search between its last two requests.
class PreloadStrategyCombination : public PreloadStrategy {
public:
    static PreloadStrategyCombination* create(AdShowType format, const std::string& poolName, const AdKeys& adKeys) {
        return engine::autoreleased<PreloadStrategyCombination>(format, poolName, adKeys);
    }
    PreloadStrategyCombination(AdShowType format, const std::string& poolName, const AdKeys& adKeys);

    void start(float startPrice) override;
    std::string getCurrentAdKey() override;
    void onAdPreloadSuccess(const std::string& adKey) override { takeOutcome(adKey, true); }
    void onAdPreloadFailed(const std::string& adKey) override { takeOutcome(adKey, false); }

private:
    void startStage(bool lastFilled);
    /// Null when the bounds make no range.
    engine::RefPtr<PreloadStrategyStage> makeBinaryStage(const SubStrategyConfig& config) const;
    void takeOutcome(const std::string& adKey, bool filled);
    void completeStage(bool filled);
    void finish(bool filled);

    /// The first layer that is worth as much, or else the last.
    int _findLayerByEcpm(float ecpm) const;
    int startLayerOf(const std::string& word) const;
    int boundOf(const std::string& word) const;

    /// Of each layer, as it was when the strategy was made.
    std::vector<ListedPrice> _ecpms;

    // Of the pass.
    std::vector<SubStrategyConfig> _stages;
    std::size_t _stageIndex = 0;
    engine::RefPtr<PreloadStrategyStage> _currentStrategy;
    int _reduceSuccessLayer = -1;
    int _reduceFailedLayer = -1;
    std::vector<std::string> _involvedLayers;
    std::vector<std::string> _involvedStatuses;
    PassReport _report;
};

} // namespace ad
