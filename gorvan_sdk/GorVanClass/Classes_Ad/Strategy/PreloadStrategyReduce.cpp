/*
 * Walks the pool by a fixed step and remembers the last filled and the last failed layer of the
 * pass, which the caller can read as bounds for a finer search.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyReduce.h"

#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

namespace ad {

PreloadStrategyReduce::PreloadStrategyReduce(AdShowType format, const std::string& poolName, const AdKeys& adKeys,
                                             int step, int startLayer)
    : PreloadStrategyStage(format, poolName, adKeys), _step(std::max(step, 1)),
      _startLayer(nearestLayer(startLayer > 0 ? startLayer : layerCount())) {}

void PreloadStrategyReduce::start(float) {
    _accesses.clear();
    _lastSuccessLayer = _lastFailedLayer = kNone;
    _currentIdx = _startLayer;
    _hasNext = layerCount() > 0;
}

std::string PreloadStrategyReduce::getCurrentAdKey() {
    QZASSERT(isLayer(_currentIdx), "PreloadStrategyReduce::getCurrentAdKey _currentIdx out of range");
    return keyOf(_currentIdx);
}

void PreloadStrategyReduce::onAdPreloadSuccess(const std::string&) {
    _recordAccess(true);
    _lastSuccessLayer = _currentIdx;
    // A fill after a failure ends the descent, so climbing needs a pass without failures.
    _hasNext = _poolName == "admob" && _format == AdShowType::Banner && _lastFailedLayer == kNone;
    if (_hasNext)
        gorvan::increase(_currentIdx, _step);
}

void PreloadStrategyReduce::onAdPreloadFailed(const std::string&) {
    _recordAccess(false);
    _lastFailedLayer = _currentIdx;
    const bool wasClimbing = _lastSuccessLayer != kNone;
    // From layer 12 with step 5 the requests go to 12, 7, 2 and 0; a failure at 0 ends the pass.
    _hasNext = !wasClimbing && _currentIdx > 0;
    _currentIdx = std::max(0, _currentIdx - _step);
}

} // namespace ad
