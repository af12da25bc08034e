/*
 * Runs the load cycles of one ad format: pools start first, then bidders are asked for prices, and
 * the results go to the auction. `create` builds and registers the configured type, and `init`
 * must supply auction, pools and bidders before a cycle runs. Pool and bid answers return through
 * separate callbacks, each waiting for the last of its kind before it tells the auction. The Admob
 * pool may be held back as a fallback for a failed Admob bid.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/FormatRegister.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPoolPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderAdmob.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderTemp.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloaderTwoRound.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

using namespace engine;

namespace ad {
namespace {

/// Serves the first cycle and the retry, so that only one of them is ever pending.
constexpr const char* kDeferredCycle = "ad_net_err_repreload";
// Both delays are in seconds, so an offline retry comes after three minutes.
constexpr float kFirstCycleDelay = 5;
constexpr float kRetryDelay = 180;

// The format's number fills the pattern, giving each format its own stored counter: format 2 uses
// "2_GorvanAdPreloadIdx".
const gorvan::Family<gorvan::Setting<int>, int> kPreloadIdx{"%d_GorvanAdPreloadIdx"};

AdPreloader* createConfiguredType() {
    const AdUtils* ads = AdUtils::shared();
    switch (ads->getAdPreloaderType()) {
    case AdPreloaderType::Serial: return autoreleased<AdPreloaderTemp>();
    case AdPreloaderType::ParallelAndAuctionByAdmob: return autoreleased<AdPreloaderAdmob>();
    case AdPreloaderType::TwoRound: {
        auto* preloader = autoreleased<AdPreloaderTwoRound>();
        preloader->setSecondRoundPlatforms(ads->getSecondRoundPlatforms());
        return preloader;
    }
    // Other types get the base class, whose cycle runs pools and bidders together.
    default: return autoreleased<AdPreloader>();
    }
}

template <class Predicate>
bool anyBidder(const AdBidderMap& bidders, Predicate holds) {
    return std::ranges::any_of(bidders, [&](const auto& entry) {
        // `std::invoke` accepts a member function such as `isCanRequestPrice` as well as a lambda.
        // No bidders means false.
        return std::ranges::any_of(entry.second, [&](const AdBidder* bidder) { return std::invoke(holds, bidder); });
    });
}

} // namespace

AdPreloader* AdPreloader::create(AdShowType format) {
    AdPreloader* preloader = createConfiguredType();
    // Set before registration, so that whoever finds the preloader sees its format.
    preloader->_format = format;
    return FormatRegister<AdPreloader>::enter(format, preloader);
}

AdPreloader* AdPreloader::shared(AdShowType format) {
    return FormatRegister<AdPreloader>::find(format);
}

AdPreloader* AdPreloader::init(AdAuction* auction, const AdPoolMap& pools, const AdBidderMap& bidders) {
    _auction = auction;
    _pools = pools;
    _bidders = bidders;
    // Reads the stored index without advancing it; each cycle does that itself.
    _preloadIdx = kPreloadIdx(static_cast<int>(_format)).get();
    return this;
}

void AdPreloader::firstPreloadAllPool() {
    Scheduler::getInstance()->schedule(
        this, kDeferredCycle, [this](float) { preloadAllAd(); }, Timing::once(kFirstCycleDelay));
}

void AdPreloader::preloadAllAd() {
    // Counted before the checks, so calls stopped by a rule or made offline count too.
    GorvanUserData::getInstance()->incrementLaunchAdRequestCount(_format);
    if (AdRule::getInstance()->stopPreload(_format))
        return;
    auto* scheduler = Scheduler::getInstance();
    if (GorvanPlatform::isNetworkAvailable())
        _preloadAll();
    else if (!scheduler->isScheduled(this, kDeferredCycle))
        scheduler->schedule(
            this, kDeferredCycle, [this](float) { _preloadAll(); }, Timing::once(kRetryDelay));
}

AdOffer AdPreloader::getNowMaxPriceAd() const {
    return _auction->getCurrentMaxLoadedAdPrice();
}

void AdPreloader::_preloadAll() {
    _updatePreloadIdx();
    _sendRequestStart();
    _preloadPools(_isAdmobPoolFallback());
    // Without bidders no auction is started here; the pools report to it when they finish.
    if (!_bidders.empty())
        _requestPriceAll();
}

void AdPreloader::_cbPoolPreloadFinished(const AdPool&) {
    // A pool stops counting as running before its callback is called, so the last one to finish
    // passes this test.
    if (!_isAllPoolPreloadFinish())
        return;
    _sendPoolEvents();
    _auction->onAdPoolPreloadFinish();
}

void AdPreloader::_cbBidderRequestFinished(const AdBidder& bidder) {
    if (bidder.getPlatform() == kAdmob && _pools.contains(kAdmob)) {
        // A failed Admob bid releases the pool that was held back, and that pool's finish then
        // reports to the auction. Any other outcome makes the pool's units unavailable.
        if (bidder.getState() == AdBidderState::REQUEST_PRICE_ERROR)
            return _preloadPool(*_pools.at(kAdmob));
        _pools.at(kAdmob)->resestAdapterState();
    }
    _prepareAuction();
}

void AdPreloader::_prepareAuction() const {
    // Each answer gets here, but only the one that leaves no request open starts the auction.
    if (_isAnyRequesting(_bidders))
        return;
    _sendRequestTime(RequestKind::Bid);
    _auction->doAuction();
}

void AdPreloader::_updatePreloadIdx() {
    ++_launchPreloadCount;
    // This counter is stored and continues across launches, unlike `_launchPreloadCount`.
    _preloadIdx = kPreloadIdx(static_cast<int>(_format)).add(1);
}

bool AdPreloader::_preloadPools(bool holdBackAdmob) {
    for (const auto& [name, pool] : _pools) {
        if (holdBackAdmob && name == kAdmob)
            continue;
        _poolStartTime = static_cast<int>(GorvanTool::getCurTimeSec());
        _preloadPool(*pool);
    }
    // Asks the pools rather than counting starts, so a pool still busy from an earlier cycle also
    // gives true.
    return !_isAllPoolPreloadFinish();
}

void AdPreloader::_preloadPool(const AdPool& pool) {
    AdPoolPreloader* preloader = pool.getPreloader();
    // Pools without a known strategy, and those with manual timing, are left out of the cycle.
    if (!preloader || !preloader->startsWithCycle())
        return;
    // Refreshed first, because the best loaded price is read next as the floor for this pass.
    _auction->updateAllBiddables();
    // `whileAlive` covers this preloader only; the pool is captured by reference and must outlive
    // its pass.
    preloader->start(getNowMaxPriceAd().price,
                     whileAlive(this, [this, &pool](const auto& /*loaded*/) { _cbPoolPreloadFinished(pool); }));
}

void AdPreloader::_requestPriceAll() {
    // When no bidder can be asked, no answer would ever trigger the auction, so it runs at once.
    if (!anyBidder(_bidders, &AdBidder::isCanRequestPrice))
        return _auction->doAuction();
    _priceStartTime = static_cast<int>(GorvanTool::getCurTimeSec());
    for (const auto& [platform, list] : _bidders) {
        for (AdBidder* bidder : list) {
            const AdAdapter* unit = bidder->getAdapter();
            // The rule can stop a single bidder's unit while the others are still asked.
            if (!AdRule::getInstance()->stopPreload(unit->getAdShowType(), unit->getAdType(), unit->getAdKey()))
                _requestPrice(bidder, 0);
        }
    }
}

void AdPreloader::_requestPrice(AdBidder* bidder, float floor) {
    bidder->requestPrice(whileAlive(this, [this, bidder] { _cbBidderRequestFinished(*bidder); }), floor);
}

bool AdPreloader::_isAdmobPoolFallback() const {
    // The first test guards `at`, which throws for a missing platform. Server bidders alone do not
    // hold the pool back.
    return _isHasAdmobBid() &&
           std::ranges::any_of(_bidders.at(kAdmob), [](const AdBidder* bidder) { return !bidder->isServerBidder(); });
}

bool AdPreloader::isPoolPreloadFinished(const std::string& poolName) const {
    const auto found = _pools.find(poolName);
    // An unknown pool counts as finished, so nobody waits for it.
    return found == _pools.end() || !found->second->isPreloading();
}

bool AdPreloader::_isAllPoolPreloadFinish() const {
    // Also true when there are no pools.
    return std::ranges::none_of(_pools, [](const auto& entry) { return entry.second->isPreloading(); });
}

bool AdPreloader::_isAnyRequesting(const AdBidderMap& bidders) {
    // Bidders that were not asked are in another state and do not delay the auction.
    return anyBidder(bidders,
                     [](const AdBidder* bidder) { return bidder->getState() == AdBidderState::REQUETING_PRICE; });
}

} // namespace ad
