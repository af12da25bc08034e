#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidder.h"

#include "engine/base/Scheduler.h"
#include "engine/net/HttpClient.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/PriceTable.h"

#include <cstring>
#include <utility>

using namespace engine;

namespace ad {
namespace {

using enum AdBidderState;

constexpr float kLoadTimeout = 30;
/// The whole pass waits for each token.
constexpr float kTokenTimeout = 10;
constexpr const char* kTokenTimer = "token";

} // namespace

bool AdServerBidder::isBusy() const {
    return _state == PRICE_READY || _state == AUCTION_WIN || _state == PRELOADING_AD || _state == AD_READY ||
           _state == HANG_UP;
}

bool AdServerBidder::_isCanGetToken() const {
    return !isBusy() && !_unit->isResting() && !_isWaitingToken && !_isTokenDelivered;
}

void AdServerBidder::generateBidToken(RequestTiming timing, TokenCallback callback) {
    if (!_isCanGetToken())
        return;
    _isWaitingToken = true;
    _tokenCallback = std::move(callback);
    _requestTiming = timing;
    if (const auto token = std::exchange(_lateToken, std::nullopt))
        return gotServerBidToken(*token);
    Scheduler::getInstance()->schedule(
        this, kTokenTimer, [this](float) { giveUpToken(); }, Timing::once(kTokenTimeout));
    requestToken();
}

void AdServerBidder::requestToken() {
    AdPlatformUtils::notifyAddRequestTiming(_unit->getAdId(), getAdShowType());
}

void AdServerBidder::giveUpToken() {
    _isTokenOverdue = true;
    getServerBidTokenFailed();
}

void AdServerBidder::gotServerBidToken(const std::string& token) {
    if (!_isWaitingToken && std::exchange(_isTokenOverdue, false)) {
        _lateToken = token;
        return;
    }
    _isWaitingToken = false;
    _isTokenDelivered = true;
    deliver(_packagingPoint(token));
}

void AdServerBidder::getServerBidTokenFailed() {
    _isWaitingToken = _isTokenDelivered = false;
    deliver({});
}

void AdServerBidder::deliver(const Json::Object& point) {
    Scheduler::getInstance()->unschedule(this, kTokenTimer);
    if (const TokenCallback callback = std::exchange(_tokenCallback, nullptr))
        callback(getPlatform(), point);
}

bool AdServerBidder::isRepeatedRequest() const {
    return !AdServerBidPreloader::getInstance()->isFirstSendAfterShowAd(getAdShowType());
}

bool AdServerBidder::onGotResponseResult(const Json& result) {
    const std::string status = result.contains("status") ? result["status"].asString() : "win";
    // What has been bought keeps its price. Until the auction buys, a second win takes the place of the first.
    if (isBusy() && !(_state == PRICE_READY && status == "win"))
        return false;
    const float price = result["bid_price"].asFloat();
    if (price < 0 || !isPrice(price))
        return false;
    if (status == "lose")
        _handleServerAuctionLoss(price);
    else if (status == "no_fill")
        _handleServerNoFill();
    else if (status == "win")
        _handleServerAuctionWin(price, result);
    return status == "win";
}

void AdServerBidder::_handleServerAuctionWin(float price, const Json&) {
    _price = _lastPrice = price;
    setStatisticPrice(price);
    _state = PRICE_READY;
    updateAdFlowState(AdFlowLogState::PriceReady);
}

void AdServerBidder::readMarkupAndNotices(const Json& result) {
    _bidAdm = result["bid_adm"].asString();
    _bidNurl = result["bid_nurl"].asString();
    _bidLurl = result["bid_lurl"].asString();
}

void AdServerBidder::_handleServerAuctionLoss(float price) {
    setStatisticPrice(price);
    updateAdFlowState(AdFlowLogState::PriceRequested);
    updateAdFlowState(AdFlowLogState::PriceReady);
    AdFlowLogHandle::share(getAdShowType())->addServerBidLossAuctionResult(_unit, price);
}

void AdServerBidder::_handleServerNoFill() const {
    updateAdFlowState(AdFlowLogState::PriceRequested);
}

void AdServerBidder::auctionWin(float price) {
    AdBidder::auctionWin(price);
    _sendTestFirebaseEventAuctionWin();
}

void AdServerBidder::_sendTestFirebaseEventAuctionWin() const {
    const Json::Object properties{
        {"ad_id", _unit->getAdId()}, {"ad_type", static_cast<int>(_unit->getAdType())}, {"price", getStatisticPrice()}};
    kivAnalytics::KivGoogleAnalytics::getInstance()->_onKivANACustomEvent("ABBiddingSuccess", properties);
}

void AdServerBidder::preloadAd(AdPreloadListener* listener) {
    awaitLoad(listener, kLoadTimeout);
    _unit->preload(this, _bidAdm);
}

std::string AdServerBidder::filledIn(std::string url, Macros macros) {
    for (const auto& [macro, value] : macros)
        if (const auto place = url.find(macro); place != url.npos)
            url.replace(place, std::strlen(macro), value);
    return url;
}

void AdServerBidder::sendWinNotice(const std::string& url) {
    _state = AUCTION_WIN;
    _notifySendHttp(url);
}

void AdServerBidder::sendLossNotice(const std::string& url) {
    if (_state != PRICE_READY)
        return;
    _state = AUCTION_LOSS;
    _notifySendHttp(url);
}

void AdServerBidder::_notifySendHttp(const std::string& url) {
    if (!url.empty())
        HttpClient::getInstance()->send({.url = url});
}

} // namespace ad
