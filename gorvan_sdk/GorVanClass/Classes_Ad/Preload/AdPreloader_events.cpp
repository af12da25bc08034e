#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"

using namespace engine;
using kivAnalytics::KivGoogleAnalytics;

namespace ad {
namespace {

/// Comma-terminated entries, in texts that fit an event's property.
std::vector<std::string> packed(const std::vector<std::string>& entries) {
    constexpr std::size_t kLength = 100;
    std::vector<std::string> chunks;
    for (const std::string& entry : entries) {
        if (chunks.empty() || chunks.back().size() + entry.size() > kLength)
            chunks.emplace_back();
        chunks.back() += entry + ',';
    }
    return chunks;
}

} // namespace

std::string AdPreloader::getOtherIdx() const {
    return format("%d_%d_%d", _preloadIdx, _launchPreloadCount, StrategyConfigUtils::_sessionNum);
}

void AdPreloader::_sendRequestStart() const {
    Json::Object properties{{"other_idx", getOtherIdx()}, {"ad_format", getAdshowTypeString(_format)}};
    char mark = '0';
    for (const std::string& chunk : packed(_auction->getCurrentLoadedAdInfo()))
        properties[std::string("loaded_ad_") + mark++] = chunk;
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent("Ad_Request_Start", properties);
}

void AdPreloader::_sendPoolEvents() const {
    _sendRequestEnd();
    _sendRequestTime(RequestKind::Pool);
    _sendCurrentPoolInfo();
}

void AdPreloader::_sendRequestEnd() const {
    auto properties = AdFlowLogHandle::share(_format)->getAdRequestInfos();
    properties["pos"] = getAdshowTypeString(_format);
    properties["req_idx"] = std::to_string(_preloadIdx);
    properties["model_ver"] = std::to_string(StrategyConfigUtils::getModelCurVersion());
    properties["admob_type"] = AdConfig::_mediation;
    KivGoogleAnalytics::getInstance()->onAdRequestEnd(properties);
}

void AdPreloader::_sendRequestTime(RequestKind kind) const {
    const bool ofPools = kind == RequestKind::Pool;
    if (ofPools ? _pools.empty() : _bidders.empty())
        return;
    AdFlowLogHandle* log = AdFlowLogHandle::share(_format);
    auto properties = ofPools ? log->getPoolRequestTimeInfo() : log->getRequestPriceRequestTimeInfo();
    properties["time_req_start"] = std::to_string(ofPools ? _poolStartTime : _priceStartTime);
    properties["adShowType"] = getAdshowTypeString(_format);
    properties["other_idx"] = getOtherIdx();
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent("RequestTime", properties);
}

void AdPreloader::_sendCurrentPoolInfo() const {
    constexpr int kListed = 10;
    std::vector<AdBiddable> ready = AdAuction::poolsToBiddables(_pools, true);
    AdAuction::sortPrice(ready);
    KivGoogleAnalytics::TextProperties properties{{"pos", getAdshowTypeString(_format)}};
    for (int i = 0; i < std::ssize(ready) && i < kListed; ++i) {
        const AdAdapter* unit = ready[i].getAdapter();
        properties[format("ad_info_%d", i)] =
            format("%d;%s;%0.2f", unit->getAdType(), unit->getAdKey().c_str(), ready[i].getStatisticPrice());
    }
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent("CurrentAdPoolInfo", properties);
}

void AdPreloader::sendFlowEvent(const std::string& name) const {
    constexpr int kMaxChunks = 15;
    Json::Object properties{{"other_idx", getOtherIdx()}, {"ad_format", getAdshowTypeString(_format)}};
    AdFlowLogHandle::share(_format)->getAdFlowInfo(properties, kMaxChunks, false);
    KivGoogleAnalytics::getInstance()->_onKivANACustomEvent(name, properties);
}

} // namespace ad
