/*
 * Links each key to the one that follows a fill or a failure, then walks these links from the
 * middle.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyStatic.h"

namespace ad {

PreloadStrategyStatic::PreloadStrategyStatic(AdShowType format, const std::string& poolName, const AdKeys& adKeys)
    : PreloadStrategy(format, poolName, adKeys) {
    // Of five layers the middle is 2: fills lead from 2 to 3 and 4, failures to 1 and 0, and a
    // failure at 3 leads nowhere.
    for (int layer = 0; layer < layerCount(); ++layer) {
        Preload_Strategy_Item item;
        if (layer >= middleLayer() && isLayer(layer + 1))
            item.successAdKey = keyOf(layer + 1);
        if (layer <= middleLayer() && isLayer(layer - 1))
            item.failAdKey = keyOf(layer - 1);
        _items[keyOf(layer)] = item;
    }
}

void PreloadStrategyStatic::start(float) {
    _requestsLeft = layerCount();
    moveTo(keyOf(middleLayer()));
}

void PreloadStrategyStatic::moveTo(const std::optional<std::string>& adKey) {
    _hasNext = adKey && _requestsLeft > 0;
    if (_hasNext) {
        _currentKey = *adKey;
        --_requestsLeft;
    }
}

} // namespace ad
