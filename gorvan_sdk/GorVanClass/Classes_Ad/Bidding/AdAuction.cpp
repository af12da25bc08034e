/*
 * Holds the auction of one ad format over pool units and bidders, which are kept together in
 * `_biddables` by ad id. `doAuction` adds new pool units, ranks what is ready by auction price and
 * lets `decide` judge the first. If a bidder wins, `_winner` is set, its ad starts to load, and
 * the auction stays open until `onAdBidderPreloadFinish` is called back; otherwise `doAuction`
 * calls that method itself. There the outcome is stored in the user data and `_isRunning` is
 * cleared for the next round.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"

#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/FormatRegister.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ad {
namespace {

using enum AdBidderState;

constexpr std::array priceFloorVector{0.03f,  0.05f,  0.09f,  0.11f,  0.14f,  0.19f,  0.24f,  0.32f,
                                      0.41f,  0.54f,  0.7f,   0.91f,  1.18f,  1.54f,  2.f,    2.6f,
                                      3.37f,  4.39f,  5.7f,   7.41f,  9.64f,  12.53f, 16.28f, 21.17f,
                                      27.52f, 35.78f, 42.93f, 51.52f, 61.82f, 74.19f, 89.02f};

// The loss has to be told first: `AdBidder::notifyLoss` does nothing unless the state is still
// PRICE_READY. INIT then lets the bidder be asked for a new price.
void lose(AdBidder& bidder, float price) {
    bidder.auctionLoss(price);
    bidder.setState(INIT);
}

// Wider than `isCanAuction`: a bidder counts from the priced bid through the loading to the loaded
// ad.
bool holdsOffer(const AdBiddable& biddable) {
    const AdBidder* bidder = biddable.getBidder();
    if (!bidder)
        return biddable.isCanShow();
    return bidder->getState() == PRICE_READY || bidder->getState() == PRELOADING_AD || bidder->getState() == AD_READY;
}

} // namespace

AdAuction* AdAuction::create(AdShowType format) {
    return FormatRegister<AdAuction>::enter(format, engine::autoreleased<AdAuction>(format));
}

AdAuction* AdAuction::shared(AdShowType format) {
    return FormatRegister<AdAuction>::find(format);
}

float AdAuction::getStatisticPrice(float price) {
    // A price of 1.3 gives 1.18, which is 0.12 away, and not 1.54, which is 0.24 away. Whatever
    // lies outside the table gets its first or last point, so 100 gives 89.02.
    return std::ranges::min(priceFloorVector, {}, [price](float point) { return std::abs(point - price); });
}

std::vector<AdBiddable> AdAuction::poolsToBiddables(const AdPoolMap& pools, bool onlyReady) {
    std::vector<AdBiddable> biddables;
    for (const auto& [name, pool] : pools)
        for (AdAdapter* unit : pool->getUnits())
            if (!onlyReady || AdBiddable(unit).isCanShow())
                biddables.emplace_back(unit);
    return biddables;
}

void AdAuction::sortPrice(std::vector<AdBiddable>& biddables) {
    // A unit's price takes several look-ups, so each is asked once.
    std::multimap<float, AdBiddable, std::greater<>> ranking;
    // A multimap keeps entries with equal keys in the order of their insertion, which is what
    // leaves equal prices in their old order.
    for (const AdBiddable& biddable : biddables)
        ranking.emplace(biddable.getAuctionPrice(), biddable);
    std::ranges::transform(ranking, biddables.begin(), [](const auto& entry) { return entry.second; });
}

AdAuction* AdAuction::init(const AdPoolMap& pools, const AdBidderMap& bidders) {
    _pools = pools;
    for (const auto& [platform, list] : bidders)
        for (AdBidder* bidder : list)
            _biddables[bidder->getAdapter()->getAdId()] = AdBiddable(bidder);
    return this;
}

void AdAuction::updateAllBiddables() {
    for (const AdBiddable& unit : poolsToBiddables(_pools, false))
        _biddables.try_emplace(unit.getAdapter()->getAdId(), unit);
}

std::vector<AdBiddable> AdAuction::getBeReadyBiddableVector() const {
    std::vector<AdBiddable> ready;
    for (const auto& [adId, biddable] : _biddables)
        if (biddable.isCanAuction())
            ready.push_back(biddable);
    return ready;
}

void AdAuction::doAuction() {
    // The flag is taken and tested in one step, and stays set beyond this call while a winner
    // loads.
    if (std::exchange(_isRunning, true))
        return;
    updateAllBiddables();
    std::vector<AdBiddable> ranking = getBeReadyBiddableVector();
    sortPrice(ranking);
    _doAuction(ranking);
    AdFlowLogHandle::share(_format)->addAuctionResult(ranking);
    if (!_winner)
        onAdBidderPreloadFinish();
}

void AdAuction::_doAuction(std::span<const AdBiddable> ranking) {
    _isSuccess = false;
    // A unit may have expired since it was listed.
    for (; !ranking.empty(); ranking = ranking.subspan(1)) {
        // Recorded before the check, so a candidate that is then skipped has been reported too.
        event::AdWorthEventDataUtils::getInstance()->setMaxAdRequestEcpm(_format, ranking.front().getLastPrice());
        if (ranking.front().isCanAuction())
            break;
    }
    if (ranking.empty())
        return;
    // `decide` changes the top bidder's state, so the others are handled afterwards, and those no
    // longer at PRICE_READY are passed over.
    const float lossPrice = decide(ranking);
    for (const AdBiddable& other : ranking.subspan(1))
        if (other.getBidder() && other.isCanAuction())
            lose(*other.getBidder(), lossPrice);
}

float AdAuction::decide(std::span<const AdBiddable> ranking) {
    const AdBiddable& top = ranking.front();
    // With bids of 5 and 3 and a floor of 1, the first wins and is told 3, and the other loses to
    // 5. With a floor of 6 the first loses to 6, and so does the other. A lone winner is told 0.
    const float price = top.getRealPrice();
    const float floor = top.getBoundPrice();
    _isSuccess = floor <= price;
    AdBidder* bidder = top.getBidder();
    // A pool unit is already loaded, so there is nothing to wait for and `_winner` stays null.
    if (!bidder)
        return 0;
    if (!_isSuccess) {
        lose(*bidder, floor);
        return floor;
    }
    // Set before the loading starts, because the call that ends the loading reads it.
    _winner = bidder;
    bidder->auctionWin(ranking.size() > 1 ? ranking[1].getRealPrice() : 0);
    bidder->preloadAd(this);
    return price;
}

void AdAuction::onAdBidderPreloadFinish() {
    _isRunning = false;
    if (const AdBidder* winner = std::exchange(_winner, nullptr))
        _isSuccess = winner->getState() != PRELOAD_ERROR;

    auto* user = GorvanUserData::getInstance();
    user->setLastAdRequestStatus(_format, _isSuccess);
    // A price of 0 is not stored, so the last successful eCPM outlives a failed round.
    if (const float price = _isSuccess ? getCurrentMaxLoadedAdPrice().price : 0; price > 0)
        user->setLastAdPreloadSuccessEcpm(_format, price);
    onAdPoolPreloadFinish();
}

void AdAuction::onAdPoolPreloadFinish() const {
    if (_format == AdShowType::Banner)
        AdUtils::shared()->getBannerAdUtils()->onBannerAdReadyToShow();
}

AdOffer AdAuction::getCurrentMaxLoadedAdPrice() const {
    AdOffer best;
    // The comparison is strict, so of equal prices the first in the order of ad ids stays.
    for (const AdBiddable& biddable : getBeReadyBiddableVector())
        if (const float price = biddable.getLastPrice(); price > best.price)
            best = {price, biddable.getAdapter()->getPlatform()};
    return best;
}

float AdAuction::getCurrentMaxReadyPriceWithPlatform(const std::string& platform) const {
    float best = 0;
    for (const auto& [adId, biddable] : _biddables)
        if (biddable.getAdapter()->getPlatform() == platform && holdsOffer(biddable))
            best = std::max(best, biddable.getLastPrice());
    return best;
}

std::vector<std::string> AdAuction::getCurrentLoadedAdInfo() const {
    std::vector<std::string> entries;
    for (const auto& [adId, biddable] : _biddables)
        if (biddable.isCanShow())
            entries.push_back(engine::format("%d_%d", biddable.getAdapter()->getAdType(),
                                             AdWorthStatistic::getInstance()->getPriority(adId)));
    return entries;
}

} // namespace ad
