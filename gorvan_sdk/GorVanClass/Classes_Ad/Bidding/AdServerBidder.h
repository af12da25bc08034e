#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"

namespace ad {

/// The cause of a bid pass, numbered as the bid server knows it.
enum class RequestTiming { AfterShow = 3, AfterShowFailed = 4, Start = 9, Cycle = 10 };

// What a notice's URL leaves to be filled in.
inline constexpr const char* NOTIFY_AUCTION_MIN_TO_WIN_STR = "${AUCTION_MIN_TO_WIN}";
inline constexpr const char* NOTIFY_AUCTION_LOSS_STR = "${AUCTION_LOSS}";
inline constexpr const char* NOTIFY_AUCTION_PRICE_STR = "${AUCTION_PRICE}";
inline constexpr const char* NOTIFY_PHASE_STR = "${PHASE}";

/// A bidder whose price comes from the bid server. In each pass of `AdServerBidPreloader` it gets a token from the Java
/// side and describes its unit in a bid point; a win brings the price, the ad's markup and the notices' URLs.
class AdServerBidder : public AdBidder {
public:
    /// The point is empty when there was no token to be had.
    using TokenCallback = std::function<void(const std::string& platform, const engine::Json::Object& point)>;

    using AdBidder::AdBidder;

    bool isServerBidder() const override { return true; }
    bool isCanRequestPrice() const override { return false; }
    void auctionWin(float price) override;
    void preloadAd(AdPreloadListener* listener) override;

    /// Sits the pass out, and drops the callback, while it has an offer or has been asked already.
    void generateBidToken(RequestTiming timing, TokenCallback callback);
    void gotServerBidToken(const std::string& token);
    void getServerBidTokenFailed();
    bool isWaitingToken() const { return _isWaitingToken; }
    /// Lets it take part in the next pass.
    void forgetToken() { _isTokenDelivered = false; }

    /// True for a win that it takes, after which it has a price for the auction.
    bool onGotResponseResult(const engine::Json& result);

protected:
    using Macros = std::initializer_list<std::pair<const char*, std::string>>;

    static constexpr const char* kOutbid = "102";

    virtual void requestToken();
    virtual engine::Json::Object _packagingPoint(const std::string& token) = 0;
    /// Takes the price. The demand sources add what else they read.
    virtual void _handleServerAuctionWin(float price, const engine::Json& result);
    void readMarkupAndNotices(const engine::Json& result);
    bool isRepeatedRequest() const;

    /// Fills the first place of each macro.
    static std::string filledIn(std::string url, Macros macros);
    // Each moves to its state and calls the URL; a loss counts only while there is an offer.
    void sendWinNotice(const std::string& url);
    void sendLossNotice(const std::string& url);

    RequestTiming _requestTiming = RequestTiming::Start;
    std::string _bidNurl;
    std::string _bidLurl;

private:
    /// It has an offer, or an ad to show for one.
    bool isBusy() const;
    bool _isCanGetToken() const;
    void giveUpToken();
    void deliver(const engine::Json::Object& point);
    void _handleServerAuctionLoss(float price);
    void _handleServerNoFill() const;
    static void _notifySendHttp(const std::string& url);
    void _sendTestFirebaseEventAuctionWin() const;

    std::string _bidAdm;
    bool _isWaitingToken = false;
    bool _isTokenDelivered = false;
    /// The Java side has not yet answered a request that was given up.
    bool _isTokenOverdue = false;
    /// It came after its pass, and serves the next.
    std::optional<std::string> _lateToken;
    TokenCallback _tokenCallback;
};

} // namespace ad
