/*
 * Plays the configured stages of one pass as a single strategy. `start` copies the stage list and
 * `startStage` makes the next stage that has something to search; keys are then asked of that
 * stage and outcomes handed to it until it has no next request. `completeStage` collects its
 * records and, from a descent, the last filled and failed layers, which `boundOf` can turn into
 * bounds of a later binary stage. A pass that runs out of stages ends in `finish`, which reports
 * with the timing begun in `start`.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyCombination.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/CountryPriceUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyBinary.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyReduce.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

namespace ad {
namespace {

constexpr int kNone = PreloadStrategyReduce::kNone;
constexpr int kFirstShows = 3;
// Of a word that names no layer.
constexpr int kDefaultStartLayer = 10;
constexpr int kDefaultBound = 50;

const gorvan::NameTable<AdShowType> kNamespaces{
    {"combination_strategy_banner", AdShowType::Banner},
    {"combination_strategy_interstitial", AdShowType::Interstitial},
    {"combination_strategy_video", AdShowType::Video},
};

} // namespace

PreloadStrategyCombination::PreloadStrategyCombination(AdShowType format, const std::string& poolName,
                                                       const AdKeys& adKeys)
    : PreloadStrategy(format, poolName, adKeys) {
    // Kept in key order, so that an index into `_ecpms` is a layer.
    for (const std::string& adKey : adKeys)
        _ecpms.push_back(AdWorthUtils::getInstance()->findEcpm(adKey));
}

void PreloadStrategyCombination::start(float) {
    _report.startTiming();
    _involvedLayers.clear();
    _involvedStatuses.clear();
    _reduceSuccessLayer = _reduceFailedLayer = kNone;
    _stageIndex = 0;
    _currentStrategy = nullptr;
    // A pass without configured stages ends at once on this value, and sends no report.
    _hasNext = false;

    AdRule* rules = AdRule::getInstance();
    rules->updateGroup();
    const auto* config = rules->getCombinationStrategyConfig(_format, std::string(kNamespaces.nameOf(_format)));
    if (!config || config->subStrategies.empty())
        return;
    // A copy, so the pass keeps its stages even if the rules are updated before it ends.
    _stages = config->subStrategies;
    startStage(false);
}

void PreloadStrategyCombination::startStage(bool lastFilled) {
    for (; _stageIndex < _stages.size(); ++_stageIndex) {
        const SubStrategyConfig& config = _stages[_stageIndex];
        if (config.subStrategy == "reduce") {
            const int layer = config.layerAdjustment.applyTo(startLayerOf(config.startLayer));
            _currentStrategy = PreloadStrategyReduce::create(_format, _poolName, _adKeys, config.stepReduce, layer);
        } else if (config.subStrategy == "binary") {
            _currentStrategy = makeBinaryStage(config);
        } else {
            // The pass stops here without a report, as `_hasNext` is already false on both ways
            // into this method.
            QZASSERT(false, "未知的策略类型: " + config.subStrategy);
            return;
        }
        if (_currentStrategy) {
            _currentStrategy->start(0);
            _hasNext = _currentStrategy->hasNext();
            return;
        }
        // Nothing is left to search, which counts as a fill.
        lastFilled = true;
    }
    finish(lastFilled);
}

engine::RefPtr<PreloadStrategyStage>
PreloadStrategyCombination::makeBinaryStage(const SubStrategyConfig& config) const {
    const int bottom = boundOf(config.bottom);
    const int top = boundOf(config.top);
    if (bottom >= top)
        return nullptr;
    // A search leaves its bounds out, but before the first stage nothing is known of them.
    const int widen = _stageIndex == 0 ? 1 : 0;
    // In a pool with layers beyond them, bounds 5 and 20 go in as 4 and 21 for a first stage, so 5
    // and 20 can be requested themselves. A later stage gets 5 and 20 and asks only for layers
    // from 6 to 19.
    return PreloadStrategyBinary::create(_format, _poolName, _adKeys, bottom - widen, nearestLayer(top) + widen);
}

std::string PreloadStrategyCombination::getCurrentAdKey() {
    QZASSERT(_currentStrategy != nullptr, "PreloadStrategyCombination::getCurrentAdKey _currentStrategy is null");
    return _currentStrategy ? _currentStrategy->getCurrentAdKey() : "";
}

void PreloadStrategyCombination::takeOutcome(const std::string& adKey, bool filled) {
    if (!_currentStrategy)
        return;
    if (filled)
        _currentStrategy->onAdPreloadSuccess(adKey);
    else
        _currentStrategy->onAdPreloadFailed(adKey);
    _hasNext = _currentStrategy->hasNext();
    if (!_hasNext)
        completeStage(filled);
}

void PreloadStrategyCombination::completeStage(bool filled) {
    // Moved out, so that `_currentStrategy` is empty if no stage follows and `takeOutcome` then
    // ignores a late outcome; the local reference keeps the stage alive while its records are
    // read.
    const engine::RefPtr<PreloadStrategyStage> stage = std::move(_currentStrategy);
    for (const auto& access : stage->getAccessRecords()) {
        // Reported layers count from 1: layer 0 goes out as "1".
        _involvedLayers.push_back(std::to_string(access.layer + 1));
        _involvedStatuses.push_back(access.filled ? "1" : "0");
    }
    if (const auto* reduce = dynamic_cast<PreloadStrategyReduce*>(stage.get())) {
        _reduceSuccessLayer = reduce->getLastSuccessLayer();
        _reduceFailedLayer = reduce->getLastFailedLayer();
        // A descent without a fill has failed down to layer 0, so there is nothing for a later
        // stage to narrow.
        if (_reduceSuccessLayer == kNone) {
            finish(false);
            return;
        }
    }
    // Moved on first, since `makeBinaryStage` widens only at index 0.
    ++_stageIndex;
    startStage(filled);
}

void PreloadStrategyCombination::finish(bool filled) {
    const auto* shows = GorvanAdStatistics::getInstance();
    const PassReport::Properties properties{
        {"involved_layers", PassReport::joined(_involvedLayers)},
        {"involved_layer_status", PassReport::joined(_involvedStatuses)},
        {"today_top_three_max_ecpm", std::to_string(shows->getMaxPriceOfTodayBeginAdShow(_format, kFirstShows))},
        {"history_top_max_ecpm", std::to_string(shows->getMaxPriceOfBeginAdShow(_format, kFirstShows))},
        {"final_request_result", PassReport::result(filled)},
        {"strategy_type", "combination"},
    };
    _report.send("Ad_Request_Analytics_Combination", _format, _poolName, properties);
}

// With prices 1, 3 and 5, an ecpm of 2 gives layer 1. For 9 the search ends at index 3, which
// `nearestLayer` brings back to 2.
int PreloadStrategyCombination::_findLayerByEcpm(float ecpm) const {
    const auto found = std::ranges::find_if(_ecpms, [&](const ListedPrice& each) { return each >= ecpm; });
    return nearestLayer(static_cast<int>(found - _ecpms.begin()));
}

int PreloadStrategyCombination::startLayerOf(const std::string& word) const {
    const auto* shows = GorvanAdStatistics::getInstance();
    if (word == "history_first_three_max_ecpm")
        return _findLayerByEcpm(shows->getMaxPriceOfBeginAdShow(_format, kFirstShows));
    if (word == "today_first_three_max_ecpm")
        return _findLayerByEcpm(shows->getMaxPriceOfTodayBeginAdShow(_format, kFirstShows));
    if (word == "country_start_price") {
        const std::string country = AdWorthUtils::getInstance()->getUserCountry();
        return _findLayerByEcpm(CountryPriceUtils::getInstance()->getCountryRealP75Ecpm(country, _format));
    }
    return kDefaultStartLayer;
}

// After a descent that failed at 12 and filled at 7, "reduce_success_layer" gives 7 and
// "last_fail_reduce_layer" 12, and a later binary stage between them begins at 9.
int PreloadStrategyCombination::boundOf(const std::string& word) const {
    if (word == "last_success_max_layer") {
        const float shown = GorvanAdStatistics::getInstance()->getMaxPriceOfAdShow(_format, 1);
        const float loaded = GorvanUserData::getInstance()->getLastAdPreloadSuccessEcpm(_format);
        // `kNone` is below any layer, so without a descent the prices alone decide.
        return std::max(_findLayerByEcpm(std::max(shown, loaded)), _reduceSuccessLayer);
    }
    // Without a failed layer, as when the first request filled, the last layer of the pool is the
    // bound.
    if (word == "last_fail_reduce_layer")
        return _reduceFailedLayer == kNone ? layerCount() - 1 : _reduceFailedLayer;
    if (word == "reduce_success_layer")
        return std::max(_reduceSuccessLayer, 1);
    return parseLayer(word).value_or(kDefaultBound);
}

} // namespace ad
