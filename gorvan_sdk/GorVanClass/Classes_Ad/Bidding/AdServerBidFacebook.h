#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidder.h"

namespace ad {

/// The server bidder of the platform "facebook". All its units share the first token that any of them got, and the
/// server says by how much of its price an auction is to rank it.
class AdServerBidFacebook : public AdServerBidder {
public:
    using AdServerBidder::AdServerBidder;

    float getConvertedPrice() const override { return _price * _priceRatio; }
    void notifyWin() override { sendWinNotice(_makeFacebookNotifyWinUrl()); }
    void notifyLoss() override { sendLossNotice(_makeFacebookNotifyLostUrl(_noticePrice)); }

private:
    void requestToken() override;
    engine::Json::Object _packagingPoint(const std::string& token) override;
    void _handleServerAuctionWin(float price, const engine::Json& result) override;
    std::string _makeFacebookNotifyWinUrl() const;
    std::string _makeFacebookNotifyLostUrl(float price) const;

    float _priceRatio = 1;
};

} // namespace ad
