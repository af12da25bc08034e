#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderTemp.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPool.h"

namespace ad {

void AdPreloaderTemp::_preloadAll() {
    _updatePreloadIdx();
    if (!_preloadPools(_isAdmobPoolFallback()))
        _requestPriceAll();
}

void AdPreloaderTemp::_cbPoolPreloadFinished(const AdPool& pool) {
    if (!_isAllPoolPreloadFinish())
        return;
    _sendPoolEvents();
    if (pool.getName() == kAdmob && _isAdmobPoolFallback())
        _prepareAuction();
    else
        _requestPriceAll();
}

void AdPreloaderTemp::_prepareAuction() const {
    if (isPoolPreloadFinished(kAdmob))
        AdPreloader::_prepareAuction();
}

} // namespace ad
