/*
 * Halves the range between two bounds that `start` sets; the outcome of each request moves one of
 * them to the layer just requested.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyBinary.h"

namespace ad {

PreloadStrategyBinary::PreloadStrategyBinary(AdShowType format, const std::string& poolName, const AdKeys& adKeys,
                                             int startLayer, int endLayer)
    : PreloadStrategyStage(format, poolName, adKeys), _startLayer(nearestLayer(startLayer)),
      _endLayer(nearestLayer(endLayer == kLastLayer ? layerCount() : endLayer)) {}

void PreloadStrategyBinary::start(float) {
    _accesses.clear();
    _low = _startLayer;
    _high = _endLayer;
    _currentIdx = (_low + _high) / 2;
    // Bounds that are neighbours still get one request, of the lower.
    _hasNext = _low < _high;
}

void PreloadStrategyBinary::narrow(bool filled) {
    _recordAccess(filled);
    (filled ? _low : _high) = _currentIdx;
    _currentIdx = (_low + _high) / 2;
    // Bounds 0 and 10 request 5; a fill makes them 5 and 10, a failure at 7 then 5 and 7, and
    // after 6 they are neighbours.
    _hasNext = _high - _low > 1;
}

} // namespace ad
