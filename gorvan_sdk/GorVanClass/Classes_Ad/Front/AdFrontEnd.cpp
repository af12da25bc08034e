/*
 * Turns one format's section of the configuration into pools, bidders and pages, and passes the
 * common requests on to them. readSection has to run first: it fills the maps and creates the
 * preloader, and until then lookups find nothing and the preloading calls return at once. Later
 * calls go to the pages for prices and conditions, to the preloader for loading, and to AdRule for
 * the stop rules.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFrontEnd.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdPage.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsReader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPoolPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

namespace ad {

void AdFrontEnd::readSection(const engine::Json& section) {
    const AdUtilsReader reader(_format, section);
    // The order matters: pages are built from the pools and bidders, so both must be filled before
    // readPageInfo takes them.
    _pools = reader.readPoolInfo(_poolItems);
    _bidders = reader.readBiddersInfo();
    _pages = reader.readPageInfo(_pools, _bidders);
    _minPageLevel = reader.readLowestLevel();

    AdAuction* auction = AdAuction::create(_format)->init(_pools, _bidders);
    _preloader = AdPreloader::create(_format)->init(auction, _pools, _bidders);
    _preloader->firstPreloadAllPool();
}

AdPage* AdFrontEnd::findPage(const std::string& name) const {
    const auto found = _pages.find(name);
    return found == _pages.end() ? nullptr : found->second.get();
}

float AdFrontEnd::getMaxReadyPrice(const std::string& page) const {
    const AdPage* found = findPage(page);
    return found ? found->getMaxPriceBiddable().getRealPrice() : 0;
}

void AdFrontEnd::preloadAllAdWithPageCheckFalse() {
    // With a lowest page level of 8, a highest level of 7 still preloads here and 8 no longer
    // does.
    if (!_preloader || GorvanFile::getInstance()->getMaxLevel() >= _minPageLevel)
        return;
    _preloader->preloadAllAd();
    _preloader->sendBeforeLevelEndAdRequest();
}

void AdFrontEnd::reloadModel() {
    for (const auto& [name, pool] : _pools)
        if (const AdPoolPreloader* preloader = pool->getPreloader())
            preloader->getStrategy()->reloadModel();
}

void AdFrontEnd::onPause() {
    if (_preloader)
        _preloader->sendOnPauseEvent();
}

bool AdFrontEnd::isStoppedByPauseRule() const {
    return AdRule::getInstance()->adShowTypeStopShow(_format);
}

bool AdFrontEnd::isStoppedByPreloadRule() const {
    return AdRule::getInstance()->stopPreload(_format);
}

void AdFrontEnd::reportShowFailed(const std::string& reason) const {
    kivAnalytics::KivGoogleAnalytics::getInstance()->onAdShowFailed(_format, reason);
}

bool AdFrontEnd::passesConditions(const AdPage* page) const {
    // A null page counts as a failed condition, so an unknown name is reported in the same way.
    const bool passes = page && page->isCheckChainOK();
    if (!passes)
        reportShowFailed(kConditionsFail);
    return passes;
}

} // namespace ad
