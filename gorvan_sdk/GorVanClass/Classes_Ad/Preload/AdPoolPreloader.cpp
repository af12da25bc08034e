/*
 * Runs a loading pass over one pool: the strategy names a key, its unit is asked to load, and the
 * result goes back to the strategy before the next key is taken. `start` resets the pass and lets
 * the strategy compute, then `_preloadCurrentAd` walks until it must await a unit, and `onAnswer`
 * resumes the walk. Once the strategy has no more keys, `_finish` reports the loaded units.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPoolPreloader.h"

#include "engine/base/Scheduler.h"
#include "engine/base/TaskPool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"

#include <utility>

using namespace engine;

namespace ad {
namespace {

constexpr float kFinishDelay = 0.1f;

} // namespace

AdPoolPreloader* AdPoolPreloader::create(AdShowType format, const std::string& poolName, PreloadStrategy* strategy,
                                         const std::string& timing) {
    return autoreleased<AdPoolPreloader>(format, poolName, strategy, timing);
}

AdPoolPreloader::AdPoolPreloader(AdShowType format, std::string poolName, PreloadStrategy* strategy,
                                 const std::string& timing)
    : _format(format), _poolName(std::move(poolName)), _strategy(strategy),
      _timing(timing == "Manual"               ? PreloadTiming::Manual
              : timing == "ADMOB_SPECIAL_BIND" ? PreloadTiming::AdmobSpecialBind
                                               : PreloadTiming::Auto) {}

bool AdPoolPreloader::startsWithCycle() const {
    return _timing == PreloadTiming::Auto || (_timing == PreloadTiming::AdmobSpecialBind && AdConfig::_useSpecialBind);
}

void AdPoolPreloader::start(float floor, FinishCallback onFinish, std::function<void()> onEachLoad) {
    if (std::exchange(_isRunning, true))
        return;
    if (onFinish)
        _onFinish = std::move(onFinish);
    if (onEachLoad)
        _onEachLoad = std::move(onEachLoad);
    _results.clear();
    _loadedUnits.clear();
    _calculatePreloadArray(floor);
}

void AdPoolPreloader::_calculatePreloadArray(float floor) {
    _strategy->saveDataBeforeStart();
    if (_strategy->isNeedSubThread())
        return TaskPool::getInstance()->enqueue(
            TaskPool::Kind::Other, [strategy = _strategy, floor] { strategy->start(floor); },
            whileAlive(this, [this] { _preloadCurrentAd(); }));
    _strategy->start(floor);
    _preloadCurrentAd();
}

// Many results are there at once. They return to this loop, so that a long pool does not grow the stack.
void AdPoolPreloader::_preloadCurrentAd() {
    // A unit may answer inside `preload`, which leads back here through `onAnswer`. The inner call
    // returns, and the outer loop sees no awaited unit and takes the next key.
    if (std::exchange(_isWalking, true))
        return;
    while (!_awaitedUnit && _strategy->hasNext())
        request(_strategy->getCurrentAdKey());
    _isWalking = false;
    // Until the delay ends the pass still counts as running, so `start` is ignored.
    if (!_awaitedUnit)
        Scheduler::getInstance()->schedule(this, &AdPoolPreloader::_finish, Timing::once(kFinishDelay));
}

void AdPoolPreloader::request(const std::string& adKey) {
    // What a strategy names beyond the pool's last unit.
    if (adKey.empty())
        return takeResult(adKey, false);

    AdAdapter* unit = AdAdapterFactory::getInstance()->getOrCreateAdapter(_format, adKey, _poolName);
    const bool canLoad = unit->isCanLoad();
    // A unit that was ready before counts as a success for the strategy, but stays out of
    // `_loadedUnits`, which lists what this pass loaded.
    if (canLoad && unit->isReady())
        return takeResult(adKey, true);
    // Set before the request, since `onAnswer` drops answers from any unit that is not awaited,
    // even an immediate one.
    _awaitedUnit = unit;
    if (canLoad)
        unit->preload(this);
    else
        onLoadFail(unit);
}

void AdPoolPreloader::onAnswer(AdAdapter* unit, bool loaded) {
    // Drops late answers, such as a success after the timeout has already been counted as a
    // failure.
    if (unit != _awaitedUnit)
        return;
    _awaitedUnit = nullptr;
    AdFlowLogHandle::share(_format)->addPoolRequestTime(unit->getPlatform(), unit->getAdKey(), unit->getRequestTime(),
                                                        loaded);
    if (loaded)
        _loadedUnits.push_back(unit);
    takeResult(unit->getAdKey(), loaded);
    _preloadCurrentAd();
}

void AdPoolPreloader::takeResult(const std::string& adKey, bool loaded) {
    // One digit per key in request order: two failures and then a load give "001".
    _results += loaded ? '1' : '0';
    if (!loaded)
        return _strategy->onAdPreloadFailed(adKey);
    if (_onEachLoad)
        _onEachLoad();
    _strategy->onAdPreloadSuccess(adKey);
}

void AdPoolPreloader::_finish(float) {
    // Cleared before the callback, which could not start another pass otherwise.
    _isRunning = false;
    RequestInfo info{.results = _results};
    _strategy->makeRequestEndInfo(info);
    AdFlowLogHandle::share(_format)->addAdPoolRequestStrategy(_poolName, std::move(info));
    // Copies: the callback may start the next pass.
    if (const FinishCallback onFinish = _onFinish)
        onFinish(std::vector(_loadedUnits));
}

} // namespace ad
