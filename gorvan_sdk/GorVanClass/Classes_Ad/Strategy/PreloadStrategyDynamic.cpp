/*
 * Asks a pricing algorithm for a list of floors and walks it by the positions that the algorithm
 * returns after each outcome. `saveDataBeforeStart` comes first and counts the pass, `start` gets
 * the floors, then keys and outcomes alternate until `continueAt` ends the pass. `_features` is
 * the shared state: outcomes update it, the floors of the next pass are computed from it, and its
 * counters are stored so that they outlast the process.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyDynamic.h"

#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoDataCollection.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoReleaseCandidate.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/RequestInfo.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

namespace ad {
namespace {

constexpr int kMostRequests = 3;

// Drives both the loading in the constructor and the saving in `store`. The names are part of the
// stored keys, so a changed name starts its counter afresh.
const gorvan::NameTable<int PassFeatures::*> kStoredCounters{
    {"ps_last_max_filled_price_key", &PassFeatures::lastMaxFilled},
    {"ps_preload_count", &PassFeatures::totalPasses},
    {"ps_preload_success_count", &PassFeatures::fills},
    {"ps_preload_fail_count", &PassFeatures::failures},
    {"ps_max_preload_success_idx", &PassFeatures::maxFilled},
};

gorvan::Setting<int> storedCounter(int PassFeatures::*counter, const std::string& poolName, AdShowType format) {
    // The default comes from a fresh `PassFeatures`, so a counter that was never stored reads as
    // the struct initialises it.
    const gorvan::Family<gorvan::Setting<int>, std::string, std::string, int> family{"%s_%s_%d",
                                                                                     PassFeatures().*counter};
    return family(std::string(kStoredCounters.nameOf(counter)), poolName, static_cast<int>(format));
}

engine::RefPtr<AlgoBase> algorithmFor(AdShowType format, const std::string& poolName) {
    // The pool is checked first, so "gorvan" gets its algorithm whatever is configured; in other
    // pools video takes the last branch.
    if (poolName == "gorvan")
        return engine::makeRef<StrategyAlgorithmGorvan>();
    if (format != AdShowType::Video && AdConfig::_dyPricingAlgorithm == kAdStrategyRC)
        return engine::makeRef<AlgoReleaseCandidate>(format, poolName, AdConfig::_dyPricingAlgoRunType);
    return engine::makeRef<AlgoDataCollection>(format, poolName);
}

} // namespace

PreloadStrategyDynamic::PreloadStrategyDynamic(AdShowType format, const std::string& poolName, const AdKeys& adKeys)
    : PreloadStrategy(format, poolName, adKeys), _algorithm(algorithmFor(format, poolName)) {
    _algorithm->setFloorNum(layerCount());
    for (const auto& [name, counter] : kStoredCounters)
        _features.*counter = storedCounter(counter, poolName, format).get();
}

// Taking a double lets callers add 1 to the largest int without overflow before
// `gorvan::truncated` converts the sum.
void PreloadStrategyDynamic::store(Counter counter, double value) {
    _features.*counter = gorvan::truncated(value);
    storedCounter(counter, _poolName, _format).set(_features.*counter);
}

void PreloadStrategyDynamic::saveDataBeforeStart() {
    ++_features.sessionPasses;
    store(&PassFeatures::totalPasses, _features.totalPasses + 1.0);
    // Taken here, since `start` may run on the worker.
    _features.days = event::AdWorthEventDataUtils::getInstance()->hoursSinceFirstLaunch / 24;
    _features.session = StrategyConfigUtils::_sessionNum;
}

void PreloadStrategyDynamic::start(float startPrice) {
    _results = 0;
    _requested.clear();
    _features.startPrice = startPrice;
    _floors = _algorithm->getPreloadFloors(_features);
    _hasNext = !_floors.empty();
    if (!_hasNext)
        return;
    // Captures copies instead of the strategy, since the call may run after this pass or the
    // object is gone.
    engine::runOnMainThread([format = _format, floor = _floors.back()] {
        StrategyConfigUtils::getInstance()->updateMaxFloor(format, floor);
    });
    _position = _algorithm->getStartIndex(floorCount());
    // Reset only after `getPreloadFloors` has been given the value of the pass before. Only the
    // copy in memory changes here; the stored one changes at the next fill.
    _features.lastMaxFilled = -1;
}

int PreloadStrategyDynamic::currentLayer() const {
    return _position >= 0 && _position < floorCount() ? nearestLayer(_floors[static_cast<std::size_t>(_position)]) : 0;
}

std::string PreloadStrategyDynamic::getCurrentAdKey() {
    // Each call adds to the history, so call it once per request.
    _requested.push_back(currentLayer());
    return keyOf(currentLayer());
}

void PreloadStrategyDynamic::onAdPreloadSuccess(const std::string&) {
    // Must come before `continueAt`, which changes what `currentLayer` returns.
    for (const Counter highest : {&PassFeatures::lastMaxFilled, &PassFeatures::maxFilled})
        if (_features.*highest < currentLayer())
            store(highest, currentLayer());
    store(&PassFeatures::fills, _features.fills + 1.0);
    continueAt(_algorithm->getNextIndexWithSuccess(_position, floorCount()));
}

void PreloadStrategyDynamic::onAdPreloadFailed(const std::string&) {
    store(&PassFeatures::failures, _features.failures + 1.0);
    continueAt(_algorithm->getNextIndexWithFailure(_position, floorCount()));
}

void PreloadStrategyDynamic::continueAt(int position) {
    _position = position;
    // With two floors the pass ends after two results, with five after three; a negative position
    // ends it sooner.
    _hasNext = ++_results < std::min(kMostRequests, floorCount()) && position >= 0;
}

void PreloadStrategyDynamic::makeRequestEndInfo(RequestInfo& info) const {
    info.startPrice = _features.startPrice;
    info.lastMaxFilled = _features.lastMaxFilled;
    info.floors = _floors;
    info.history = _requested;
    info.features = _algorithm->getFeaturesVector();
    info.runType = _algorithm->getRunType();
}

} // namespace ad
