/*
 * Orders a pool's ad keys by eCPM and resolves them to units on demand. Only keys are stored, so
 * each use asks the factory anew.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPool.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPoolPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

#include <algorithm>

namespace ad {

void AdPool::init() {
    // Stable, so keys of equal eCPM keep their configured order. Later eCPM changes do not reorder
    // the pool until `init` runs again.
    std::ranges::stable_sort(_adKeys, {},
                             [](const std::string& key) { return AdWorthUtils::getInstance()->findEcpm(key); });
}

std::vector<AdAdapter*> AdPool::getUnits() const {
    std::vector<AdAdapter*> units;
    // Keys without a unit are skipped, so positions here may not match `getAdKeys`.
    for (const std::string& key : _adKeys)
        if (AdAdapter* unit = AdAdapterFactory::getInstance()->getAdapter(key))
            units.push_back(unit);
    return units;
}

bool AdPool::isPreloading() const {
    return _preloader && _preloader->isRunning();
}

void AdPool::resestAdapterState() const {
    for (AdAdapter* unit : getUnits()) {
        unit->setState(AdAdapter::State::Unavailable);
        AdFlowLogHandle::share(_format)->addAdStateInfo(unit->getAdKey(), unit->getAdType(),
                                                        AdFlowLogState::Unavailable);
    }
}

} // namespace ad
