#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidder.h"

#include <set>

namespace engine {
struct HttpResponse;
}

namespace ad {

/// Runs the bid passes: at the start, every 20 seconds and after each interstitial it gathers the server bidders'
/// points, posts them in one request, hands each its result and starts the auctions. Unless the server's host, its path
/// and the check template are all set, it asks nobody, and nobody waits for it.
class AdServerBidPreloader : public gorvan::Singleton<AdServerBidPreloader> {
public:
    /// Replaces an earlier one of the same ad id.
    void addAdServerBidder(AdServerBidder* bidder);
    void startRequest();
    void notifyAdShow(AdShowType format);
    void notifyAdShowFailed(AdShowType format);

    bool isFirstSendAfterShowAd(AdShowType format) const;
    /// Whether the first request since the format's last show has ended, or none is to be expected.
    bool isFirstServerBidAfterShowCompleted(AdShowType format) const;

    // The answers of the Java side; those for unknown ids are dropped.
    void nativeOnGotQueryInfo(const std::string& adId, const std::string& token);
    void nativeOnGotQueryInfoFailed(const std::string& adId);

    const std::string& getMetaBuyerUid() const { return _metaBuyerUid; }
    /// The first one stays.
    void offerMetaBuyerUid(const std::string& token);

private:
    /// What every attempt of one request sends.
    struct BidRequest {
        std::string path;
        std::string body;
        int index;
    };

    void _init() override;
    static bool hasServer();
    AdServerBidder* bidderOf(const std::string& adId) const;
    int requestsSinceShow(AdShowType format) const;
    void afterShow(AdShowType format, RequestTiming timing);
    void _onAdShowResetRequestIdx(AdShowType format);

    // The pass.
    void _setRequestScheduler(RequestTiming timing);
    void _resetRequestScheduler();
    void _stopRequestScheduler();
    void _schedulerCallback(float);
    void _generateBidToken(RequestTiming timing);
    void addPointToArray(const std::string& platform, const engine::Json::Object& point);
    bool _isAllGetTokenFinished() const;
    void endPassIfAllAnswered();
    void _changeServerBidsRequestingState();

    // The request.
    void _request();
    engine::Json _packagingKivServerRequestParams() const;
    engine::Json _packageFacebookPoints() const;
    void _sendBidRequestEvent() const;
    void _addRequestIdx();
    void _postRequest(const BidRequest& request);
    void _onRequestCompleted(const BidRequest& request, int startSecond, const engine::HttpResponse& response);
    void _biddingResponseError(const BidRequest& request);
    void _retrySendRequest(const BidRequest& request);
    void endRequest();

    // The reply.
    void _biddingResponseSuccess(int elapsed, int code, const std::string& body);
    /// Gives the formats that are to be auctioned.
    std::set<AdShowType> _parseKivServerResponse(const engine::Json::Array& results) const;

    std::map<std::string, engine::RefPtr<AdServerBidder>> _serverBidders;
    engine::Json::Array _googleBidPoints;
    engine::Json::Array _metaPlacements;
    engine::Json::Array _amazonBidPoints;
    std::string _metaBuyerUid;
    /// By the number of the format.
    std::array<int, kAdShowTypes.size()> _requestsSinceShow{};
    int _requestIndex = 0;
    int _processRequestIndex = 0;
    float _retryDelay = 0;
    /// Some may answer before the others have been asked.
    bool _isAskingForTokens = false;
    /// Its retries included.
    bool _isRequesting = false;
    bool _isServerBidSkipped = false;
};

} // namespace ad
