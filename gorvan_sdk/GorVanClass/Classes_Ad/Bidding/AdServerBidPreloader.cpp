/*
 * Collects bid points from the registered server bidders and decides when a pass starts and ends.
 * A start, an interstitial's show or failed show, or the 20-second timer leads to
 * `_generateBidToken`, which asks each bidder that AdRule does not stop. Tokens from the Java side
 * go to their bidder by ad id, and points come back through `addPointToArray`. Once no bidder is
 * waiting, the pass makes its request, empties the three point lists and has the bidders forget
 * their tokens. Counts per format and a skip flag tell others whether a first bid since the last
 * show is still to come.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

#include <algorithm>

using namespace engine;

namespace ad {
namespace {

constexpr float kCycleSeconds = 20;

} // namespace

bool AdServerBidPreloader::hasServer() {
    const auto* config = GorvanAppConfig::getInstance();
    return !config->getAdmobBidHost().empty() && !config->getAdmobBidPath().empty() &&
           !gorvan::Deployment::getInstance()->bidCheckTemplate.empty();
}

void AdServerBidPreloader::addAdServerBidder(AdServerBidder* bidder) {
    _serverBidders[bidder->getAdapter()->getAdId()] = bidder;
}

AdServerBidder* AdServerBidPreloader::bidderOf(const std::string& adId) const {
    const auto found = _serverBidders.find(adId);
    return found == _serverBidders.end() ? nullptr : found->second.get();
}

void AdServerBidPreloader::startRequest() {
    _setRequestScheduler(RequestTiming::Start);
}

void AdServerBidPreloader::notifyAdShow(AdShowType format) {
    afterShow(format, RequestTiming::AfterShow);
}

void AdServerBidPreloader::notifyAdShowFailed(AdShowType format) {
    afterShow(format, RequestTiming::AfterShowFailed);
}

void AdServerBidPreloader::afterShow(AdShowType format, RequestTiming timing) {
    _onAdShowResetRequestIdx(format);
    // Other formats only have their count reset; their next request comes with a later pass.
    if (format == AdShowType::Interstitial)
        _setRequestScheduler(timing);
}

void AdServerBidPreloader::_onAdShowResetRequestIdx(AdShowType format) {
    _isServerBidSkipped = false;
    if (format != AdShowType::Unknown)
        _requestsSinceShow.at(static_cast<std::size_t>(format)) = 0;
}

int AdServerBidPreloader::requestsSinceShow(AdShowType format) const {
    // Unknown has no count of its own and reads the banner's.
    return _requestsSinceShow.at(static_cast<std::size_t>(format == AdShowType::Unknown ? AdShowType::Banner : format));
}

bool AdServerBidPreloader::isFirstSendAfterShowAd(AdShowType format) const {
    return format != AdShowType::Unknown && requestsSinceShow(format) == 0;
}

bool AdServerBidPreloader::isFirstServerBidAfterShowCompleted(AdShowType format) const {
    // A request still under way does not count as completed: with a count of 1 this is false while
    // requesting and true afterwards, and with a count of 2 it is true at once. A skipped bidder
    // or a lost network also gives true, so that nobody waits for a bid that may not come.
    return !hasServer() || _isServerBidSkipped || requestsSinceShow(format) > (_isRequesting ? 1 : 0);
}

void AdServerBidPreloader::_setRequestScheduler(RequestTiming timing) {
    if (!hasServer())
        return;
    // Restarting the timer makes the next cyclic pass count its 20 seconds from here; an
    // interstitial shown 15 seconds into a cycle is not followed by another pass 5 seconds later.
    _resetRequestScheduler();
    _generateBidToken(timing);
}

void AdServerBidPreloader::_resetRequestScheduler() {
    _stopRequestScheduler();
    Scheduler::getInstance()->schedule(this, &AdServerBidPreloader::_schedulerCallback, Timing::every(kCycleSeconds));
}

void AdServerBidPreloader::_stopRequestScheduler() {
    Scheduler::getInstance()->unschedule(this, &AdServerBidPreloader::_schedulerCallback);
}

void AdServerBidPreloader::_schedulerCallback(float) {
    _generateBidToken(RequestTiming::Cycle);
}

void AdServerBidPreloader::_generateBidToken(RequestTiming timing) {
    if (!GorvanPlatform::isNetworkAvailable()) {
        // The flag is shared by all formats and stays set until the next show or failed show of
        // any of them.
        _isServerBidSkipped = true;
        return;
    }
    // One request at a time: this trigger is dropped, not queued, and the running timer brings the
    // next chance.
    if (_isRequesting)
        return;
    // A bidder may answer inside `generateBidToken`, and those not yet asked do not count as
    // waiting. Without this flag, a first bidder that answered at once would end the pass with its
    // point alone.
    _isAskingForTokens = true;
    for (const auto& [adId, bidder] : _serverBidders) {
        if (AdRule::getInstance()->stopPreload(bidder->getAdShowType(), bidder->getAdapter()->getAdType(), adId))
            _isServerBidSkipped = true;
        else
            bidder->generateBidToken(timing, std::bind_front(&AdServerBidPreloader::addPointToArray, this));
    }
    _isAskingForTokens = false;
    // A pass that all sit out must end too: a bidder whose token came twice would otherwise sit out for ever.
    endPassIfAllAnswered();
}

void AdServerBidPreloader::nativeOnGotQueryInfo(const std::string& adId, const std::string& token) {
    if (AdServerBidder* bidder = bidderOf(adId))
        bidder->gotServerBidToken(token);
}

void AdServerBidPreloader::nativeOnGotQueryInfoFailed(const std::string& adId) {
    if (AdServerBidder* bidder = bidderOf(adId))
        bidder->getServerBidTokenFailed();
}

void AdServerBidPreloader::offerMetaBuyerUid(const std::string& token) {
    // An empty string means that there is no token yet, so offering an empty one changes nothing.
    if (_metaBuyerUid.empty())
        _metaBuyerUid = token;
}

void AdServerBidPreloader::addPointToArray(const std::string& platform, const Json::Object& point) {
    Json::Array* points = platform == "admob"      ? &_googleBidPoints
                          : platform == "facebook" ? &_metaPlacements
                          : platform == "amazon"   ? &_amazonBidPoints
                                                   : nullptr;
    if (points && !point.empty())
        points->emplace_back(point);
    // Checked even when no point was added, because a bidder without one may be the last that the
    // pass was waiting for.
    endPassIfAllAnswered();
}

bool AdServerBidPreloader::_isAllGetTokenFinished() const {
    return !_isAskingForTokens &&
           std::ranges::none_of(_serverBidders, [](const auto& entry) { return entry.second->isWaitingToken(); });
}

void AdServerBidPreloader::endPassIfAllAnswered() {
    if (!_isAllGetTokenFinished())
        return;
    // The request comes before the clearing, since the lists hold the points it is to send.
    _request();
    // Also when nothing was posted, or the next request would offer these units twice.
    _googleBidPoints.clear();
    _metaPlacements.clear();
    _amazonBidPoints.clear();
    _changeServerBidsRequestingState();
}

void AdServerBidPreloader::_changeServerBidsRequestingState() {
    for (const auto& [adId, bidder] : _serverBidders)
        bidder->forgetToken();
}

} // namespace ad
