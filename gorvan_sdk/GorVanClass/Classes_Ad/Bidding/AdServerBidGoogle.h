#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidder.h"

namespace ad {

/// The server bidder of the platform "admob". Its win notice names the price that it had to beat.
class AdServerBidGoogle : public AdServerBidder {
public:
    using AdServerBidder::AdServerBidder;

    void notifyWin() override { sendWinNotice(_makeAdmobNotifyWinUrl(_noticePrice)); }
    void notifyLoss() override { sendLossNotice(_makeAdmobNotifyLostUrl(_noticePrice)); }

private:
    engine::Json::Object _packagingPoint(const std::string& token) override;
    void _handleServerAuctionWin(float price, const engine::Json& result) override;
    std::string _makeAdmobNotifyWinUrl(float price) const;
    std::string _makeAdmobNotifyLostUrl(float price) const;
};

} // namespace ad
