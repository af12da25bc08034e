/*
 * Collects short coded texts for each format and hands them over as event properties. There are
 * three stores: entries for states and auctions, the latest request of each pool, and load times
 * by platform. _isLog switches the first and _isRequest the second, while times are collected
 * regardless. Reading the times empties them; the entries are emptied only when the caller asks
 * for it.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"

#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBiddable.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/PerFormat.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapter.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"

#include <utility>

using engine::format;

namespace ad {
namespace {

constexpr std::size_t kMaxEntries = 121;
constexpr std::size_t kMaxChunks = 6;
constexpr std::size_t kChunkLength = 99;
constexpr std::size_t kTimingLength = 1000;

int priorityOf(const std::string& adKey) {
    return AdWorthStatistic::getInstance()->getPriority(adKey);
}

std::string pricedEntry(const char* mark, const AdAdapter& unit, float price) {
    // A price of 1.5 for a unit of kind 7 and priority 3, marked "A", becomes "A_7_3_1.500".
    return format("%s_%d_%d_%0.3f", mark, unit.getAdType(), priorityOf(unit.getAdKey()), price);
}

void addTiming(std::string& text, const std::string& adKey, int seconds, bool success) {
    // The length is checked before appending, so a text may pass the limit by its last entry. A
    // success after 12 seconds at priority 3 adds "3:12_1;".
    if (text.size() <= kTimingLength)
        text += format("%d:%d_%d;", priorityOf(adKey), seconds, success);
}

AdFlowLogHandle::Properties takeTimings(AdFlowLogHandle::Properties& timings, const char* type) {
    timings["type"] = type;
    // Leaves the store empty for the next round. The result carries "type" even if no time was
    // collected.
    return std::exchange(timings, {});
}

} // namespace

AdFlowLogHandle* AdFlowLogHandle::share(AdShowType format) {
    // Never freed, so the pointers handed out stay valid to the end of the run.
    static auto* logs = new PerFormat<AdFlowLogHandle>;
    AdFlowLogHandle* log = logs->find(format);
    return log ? log : &logs->video;
}

bool AdFlowLogHandle::hasRoom() const {
    // A full log turns new entries away and keeps the old ones until it is cleared.
    return _isLog && _entries.size() < kMaxEntries;
}

void AdFlowLogHandle::addAdStateInfo(const std::string& adKey, AdType kind, AdFlowLogState state) {
    // State, kind and priority: Loaded for kind 7 at priority 3 gives "5_7_3".
    if (hasRoom())
        _entries.push_back(format("%d_%d_%d", static_cast<int>(state), kind, priorityOf(adKey)));
}

void AdFlowLogHandle::addAuctionResult(const std::vector<AdBiddable>& participants) {
    // A bidder without a unit is skipped and takes no room. Room is checked for each one, so a
    // long auction may be recorded in part.
    for (const AdBiddable& participant : participants)
        if (participant.getAdapter() && hasRoom())
            _entries.push_back(pricedEntry("A", *participant.getAdapter(), participant.getStatisticPrice()));
}

void AdFlowLogHandle::addServerBidLossAuctionResult(const AdAdapter* unit, float price) {
    if (unit && hasRoom())
        _entries.push_back(pricedEntry("SA", *unit, price));
}

std::vector<std::string> AdFlowLogHandle::getAdFlowInfo(bool clear) {
    std::vector<std::string> chunks(1);
    for (const std::string& entry : _entries) {
        // The separator is not counted here: a text of 90 takes an entry of 8 and becomes 99 long
        // with the '*', while an entry of 9 starts a new text. So joining never goes beyond
        // kChunkLength.
        if (chunks.back().size() + entry.size() >= kChunkLength)
            chunks.push_back(entry);
        else
            chunks.back() += chunks.back().empty() ? entry : '*' + entry;
    }
    // Drops the empty starting text when there were no entries, and otherwise whatever lies beyond
    // the sixth.
    chunks.resize(_entries.empty() ? 0 : std::min(chunks.size(), kMaxChunks));
    if (clear)
        clearInfo();
    return chunks;
}

void AdFlowLogHandle::getAdFlowInfo(engine::Json::Object& properties, int maxChunks, bool clear) {
    const std::vector<std::string> chunks = getAdFlowInfo(clear);
    // maxChunks applies after the packing, so with clear set the texts left out here are gone as
    // well.
    for (int i = 0; i < std::ssize(chunks) && i < maxChunks; ++i)
        properties[format("flow_%d", i)] = chunks[i];
}

void AdFlowLogHandle::addAdPoolRequestStrategy(const std::string& poolName, RequestInfo info) {
    if (_isRequest)
        _requestInfos[poolName] = std::move(info);
}

RequestInfo AdFlowLogHandle::getAdPlatformRequestInfo(const std::string& poolName) const {
    // An unknown pool yields an empty default, which the caller cannot tell from a stored one of
    // the same content.
    const auto found = _requestInfos.find(poolName);
    return found == _requestInfos.end() ? RequestInfo() : found->second;
}

AdFlowLogHandle::Properties AdFlowLogHandle::getAdRequestInfos() const {
    Properties properties;
    int number = 0;
    // The map is sorted by pool name and numbers start at 1, so a new pool can shift those after
    // it. The name in front of each value tells whose it is.
    for (const auto& [pool, info] : _requestInfos) {
        ++number;
        properties[format("info_channel_%d", number)] = pool + ';' + info.formatInfo2String();
        properties[format("info_feature_%d", number)] = pool + ';' + vector2String(info.features);
    }
    return properties;
}

void AdFlowLogHandle::addPoolRequestTime(const std::string& platform, const std::string& adKey, int seconds,
                                         bool success) {
    // The index creates an empty text when a platform is first seen.
    addTiming(_poolRequestTimes[platform], adKey, seconds, success);
}

void AdFlowLogHandle::addRequestPriceRequestTime(const std::string& platform, const std::string& adKey, int seconds,
                                                 bool success) {
    addTiming(_bidRequestTimes[platform], adKey, seconds, success);
}

AdFlowLogHandle::Properties AdFlowLogHandle::getPoolRequestTimeInfo() {
    return takeTimings(_poolRequestTimes, "pool");
}

AdFlowLogHandle::Properties AdFlowLogHandle::getRequestPriceRequestTimeInfo() {
    return takeTimings(_bidRequestTimes, "bid_request");
}

} // namespace ad
