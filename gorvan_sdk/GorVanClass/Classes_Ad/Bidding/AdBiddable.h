#pragma once

namespace ad {

class AdAdapter;
class AdBidder;

/// What competes for a show: a pool's unit, priced by the eCPM of its ad id, or a bidder, priced by its bid. An empty
/// one has no unit and is worth 0. It holds nothing: units and bidders live as long as the run.
class AdBiddable {
public:
    AdBiddable() = default;
    explicit AdBiddable(AdAdapter* unit) : _unit(unit) {}
    explicit AdBiddable(AdBidder* bidder);

    AdAdapter* getAdapter() const { return _unit; }
    /// Null for a pool's unit.
    AdBidder* getBidder() const { return _bidder; }

    bool isCanAuction() const;
    bool isCanShow() const;

    float getAuctionPrice() const;
    float getRealPrice() const;
    float getStatisticPrice() const;
    float getLastPrice() const;
    /// The least that the rules accept for it.
    float getBoundPrice() const;

private:
    bool isUnitForSale() const;
    float unitPrice() const;

    AdAdapter* _unit = nullptr;
    AdBidder* _bidder = nullptr;
};

} // namespace ad
