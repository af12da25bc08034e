/*
 * Answers the auction's questions about readiness and price for both kinds of competitor. If there
 * is a bidder, its state and its own prices count; otherwise the unit's readiness and the eCPM
 * found for its ad id do, and the four prices are then the same number. Nothing is cached, so two
 * calls may differ when the state or the eCPM has changed in between.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBiddable.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

namespace ad {

// The bidder is dereferenced at once, so it must not be null.
AdBiddable::AdBiddable(AdBidder* bidder) : _unit(bidder->getAdapter()), _bidder(bidder) {}

bool AdBiddable::isCanAuction() const {
    return _bidder ? _bidder->getState() == AdBidderState::PRICE_READY : isUnitForSale();
}

bool AdBiddable::isCanShow() const {
    return _bidder ? _bidder->isCanShow() : isUnitForSale();
}

float AdBiddable::getAuctionPrice() const {
    return _bidder ? _bidder->getConvertedPrice() : unitPrice();
}

float AdBiddable::getRealPrice() const {
    return _bidder ? _bidder->getPrice() : unitPrice();
}

float AdBiddable::getStatisticPrice() const {
    return _bidder ? _bidder->getStatisticPrice() : unitPrice();
}

float AdBiddable::getLastPrice() const {
    return _bidder ? _bidder->getLastPrice() : unitPrice();
}

float AdBiddable::getBoundPrice() const {
    return _unit ? AdRule::getInstance()->getBoundPrice(_unit->getAdShowType(), _unit->getAdType(), _unit->getAdKey())
                 : 0;
}

// A unit may have been withdrawn since it loaded.
bool AdBiddable::isUnitForSale() const {
    return _unit && _unit->isReady() && AdWorthUtils::getInstance()->findEcpm(_unit->getAdId());
}

float AdBiddable::unitPrice() const {
    return _unit ? AdWorthUtils::getInstance()->findEcpm(_unit->getAdId()).value_or(0) : 0;
}

} // namespace ad
