#include "engine/base/MainThread.h"
#include "engine/base/Scheduler.h"
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdClock.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "gorvan_sdk/GorVanClass/Tool/ThreadPool.h"

using namespace engine;
using kivAnalytics::KivGoogleAnalytics;

namespace ad {
namespace {

constexpr int kApiVersion = 301;
constexpr int kHttpOk = 200;
constexpr float kFirstRetryDelay = 2;
constexpr float kLastRetryDelay = 32;

const gorvan::PlatformValue<int> kRequestIndex{"KivGoogleBidRequestIdx"};

/// Posts on a worker. The completion comes on the main thread, whatever happens.
void asyncPost(const std::string& host, const std::string& path, std::string body,
               std::function<void(const HttpResponse&)> completion) {
    constexpr int kWorkers = 2;
    constexpr int kPriority = 1;
    static auto* pool = new GorvanSDK::ThreadPool(kWorkers);
    const HttpRequest request{.method = HttpRequest::Method::Post,
                              .url = host + path,
                              .headers = {"Accept-Encoding: deflate, gzip", "Content-Type: application/json"},
                              .body = std::move(body)};
    pool->push(kPriority, [request, completion = std::move(completion)] {
        // The cycle stands still meanwhile, so a reply that trickles must end too.
        const Exchange terms{.connectTimeout = 30, .silenceTimeout = 10, .totalTimeout = 60, .sizeLimit = 4 << 20};
        postToMainThread(std::bind_front(completion, terms.run(request)));
    });
}

/// The template has a place for the user id and then one for the time, written as for printf. It is filled by hand,
/// because it comes from a file.
std::string checkValue(const std::string& userId, std::int64_t second) {
    std::string text = gorvan::Deployment::getInstance()->bidCheckTemplate;
    std::size_t place = 0;
    for (const std::string& value : {userId, std::to_string(second)}) {
        if ((place = text.find('%', place)) == text.npos)
            break;
        const std::size_t letter = std::min(text.find_first_not_of('l', place + 1), text.size());
        text.replace(place, letter + 1 - place, value);
        place += value.size();
    }
    return GorvanTool::getMD5(text);
}

/// The best that the game holds of each format, which a bid has to beat.
void addLoadedOffers(Json::Object& body) {
    const std::pair<AdShowType, std::string> kPrefixes[] = {
        {AdShowType::Interstitial, "inter"}, {AdShowType::Video, "rv"}, {AdShowType::Banner, "banner"}};
    for (const auto& [format, prefix] : kPrefixes) {
        const AdPreloader* preloader = AdPreloader::shared(format);
        const auto [price, platform] = preloader ? preloader->getNowMaxPriceAd() : AdOffer();
        body[prefix + "_price"] = price;
        body[prefix + "_platform"] = platform;
    }
}

void _sendBidResponseEvent(int code, int elapsed, std::size_t results) {
    Json::Object properties{{"code", code}, {"elapsed", elapsed}, {"results_count", results}};
    KivGoogleAnalytics::getInstance()->onGoogbigResponse(properties);
}

void _startAuction(const std::set<AdShowType>& formats) {
    for (const AdShowType format : formats)
        if (AdAuction* auction = AdAuction::shared(format))
            auction->doAuction();
}

} // namespace

void AdServerBidPreloader::_init() {
    _requestIndex = kRequestIndex.get();
}

void AdServerBidPreloader::_request() {
    const bool isOnline = GorvanPlatform::isNetworkAvailable();
    if (isOnline && _isRequesting)
        return;
    if (!isOnline || (_googleBidPoints.empty() && _metaPlacements.empty() && _amazonBidPoints.empty())) {
        _isServerBidSkipped = true;
        return;
    }
    const auto* config = GorvanAppConfig::getInstance();
    const BidRequest request{config->getAdmobBidPath() + '/' + config->getFirebaseProjectId(),
                             _packagingKivServerRequestParams().dump(), _requestIndex};
    _sendBidRequestEvent();
    _addRequestIdx();
    _retryDelay = kFirstRetryDelay;
    _postRequest(request);
}

Json AdServerBidPreloader::_packagingKivServerRequestParams() const {
    auto* file = GorvanFile::getInstance();
    const std::string userId = file->getRandomUUID();
    const std::int64_t now = GorvanTool::getCurTimeSec();
    Json::Object body{
        {"api_version", kApiVersion},
        {"project_id", GorvanAppConfig::getInstance()->getFirebaseProjectId()},
        {"user_id", userId},
        {"bundle", GorvanPlatform::getPackageName()},
        {"bundle_version", std::to_string(GorvanPlatform::getAppVersion())},
        {"user_reg_timestamp", file->getFirstLaunchSec()},
        {"timestamp", now},
        {"validation", checkValue(userId, now)},
        {"request_index", _requestIndex},
        {"timing_type", requestsSinceShow(AdShowType::Interstitial)},
        {"ua", GorvanPlatform::getHttpUserAgent()},
    };
    addLoadedOffers(body);
    if (!_googleBidPoints.empty())
        body["google_bid_points"] = _googleBidPoints;
    if (!_amazonBidPoints.empty())
        body["amazon_bid_points"] = _amazonBidPoints;
    if (!_metaPlacements.empty())
        body["meta_placements"] = _packageFacebookPoints();
    return body;
}

Json AdServerBidPreloader::_packageFacebookPoints() const {
    return Json::Object{
        {"app_id", AdConfig::_facebookAppId},
        {"ifa", IDFATool::getInstance()->getIDFAForUnity()},
        {"coppa", 0},
        {"dnt", 0},
        {"buyer_uid", _metaBuyerUid},
        {"placement_info", _metaPlacements},
    };
}

void AdServerBidPreloader::_sendBidRequestEvent() const {
    // The reports are read under these spellings.
    Json::Object properties{{"requet_index", _requestIndex}, {"requet_session_idx", _processRequestIndex}};
    KivGoogleAnalytics::getInstance()->onGoogbigRequest(properties);
}

void AdServerBidPreloader::_addRequestIdx() {
    for (int& count : _requestsSinceShow)
        ++count;
    ++_processRequestIndex;
    kRequestIndex.set(gorvan::increase(_requestIndex));
}

void AdServerBidPreloader::_postRequest(const BidRequest& request) {
    _isRequesting = true;
    _stopRequestScheduler();
    asyncPost(GorvanAppConfig::getInstance()->getAdmobBidHost(), request.path, request.body,
              std::bind_front(&AdServerBidPreloader::_onRequestCompleted, this, request, secondNow()));
}

void AdServerBidPreloader::_onRequestCompleted(const BidRequest& request, int startSecond,
                                               const HttpResponse& response) {
    if (request.index != _requestIndex - 1)
        return;
    if (response.succeeded && response.status == kHttpOk)
        _biddingResponseSuccess(secondNow() - startSecond, response.status, response.body);
    else
        _biddingResponseError(request);
}

void AdServerBidPreloader::_biddingResponseError(const BidRequest& request) {
    if (_retryDelay > kLastRetryDelay)
        return endRequest();
    _retrySendRequest(request);
    _retryDelay *= 2;
}

void AdServerBidPreloader::_retrySendRequest(const BidRequest& request) {
    const auto retry = [this, request](float) { _postRequest(request); };
    Scheduler::getInstance()->schedule(this, "Kiv_ServerBidRetryRequestScheduler", retry, Timing::once(_retryDelay));
}

void AdServerBidPreloader::endRequest() {
    _isRequesting = false;
    _resetRequestScheduler();
}

void AdServerBidPreloader::_biddingResponseSuccess(int elapsed, int code, const std::string& body) {
    endRequest();
    const Json results = Json::parse(body)["results"];
    _sendBidResponseEvent(code, elapsed, results.asArray().size());
    _startAuction(_parseKivServerResponse(results.asArray()));
}

std::set<AdShowType> AdServerBidPreloader::_parseKivServerResponse(const Json::Array& results) const {
    std::set<AdShowType> won;
    std::set<AdShowType> onScreen;
    for (const Json& result : results) {
        AdServerBidder* bidder = bidderOf(result["placement_id"].asString());
        if (!bidder || !bidder->onGotResponseResult(result))
            continue;
        const AdShowType format = bidder->getAdShowType();
        won.insert(format);
        // An auction would have the unit load its next ad while this one is being watched.
        if (format != AdShowType::Banner && bidder->getAdapter()->getState() == AdAdapter::State::Showing)
            onScreen.insert(format);
    }
    std::erase_if(won, [&](AdShowType format) { return onScreen.contains(format); });
    return won;
}

} // namespace ad
