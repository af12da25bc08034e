/*
 * Answers questions about the configured ad ids and adds up the user's shows and worth over chosen
 * groups of them. `_infos` holds what is known of each id, while the counts live in
 * AdWorthDataUtils and are asked for at each call, so no total is kept here. A sum takes two
 * steps: a filter picks pointers into `_infos`, then a sum function walks them. An id must
 * therefore be registered before its shows enter any sum but the overall ones.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"

#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"

#include <algorithm>

namespace ad {
namespace {

// Each row's numbers add up to its index, so the groups cut by interstitialsOf() never reach past
// the end of the list. Keep it so when changing a row.
struct Split {
    int high, middle, low;
};

/// By the number of ids. Those beyond the twentieth belong to no level.
constexpr Split kSplits[] = {{0, 0, 0}, {0, 1, 0}, {0, 1, 1}, {1, 1, 1}, {1, 1, 2}, {2, 2, 1}, {2, 2, 2},
                             {2, 2, 3}, {3, 2, 3}, {2, 3, 4}, {2, 4, 4}, {3, 4, 4}, {4, 4, 4}, {4, 4, 5},
                             {5, 4, 5}, {5, 5, 5}, {5, 5, 6}, {5, 6, 6}, {6, 6, 6}, {6, 6, 7}, {6, 7, 7}};

/// A configuration may give a bidder any number.
constexpr int kLargestPriority = 1'000'000'000;

// The thousands tell the network, the hundreds the format, and the priority is added on top: an
// admob id with priority 7 whose format has the enum value 1 gets 1000 + 200 + 7 = 1207. The cap
// keeps the sum within an int even after statisticMap() adds its 20000.
int statisticCode(const AdIdInfo& info) {
    const std::string& name = info.platformName;
    const int network = name == "admob" ? 1000 : name == "facebook" || name == "gorvan" ? 2000 : 0;
    const int format = info.showType == AdShowType::Unknown ? 0 : 100 * (static_cast<int>(info.showType) + 1);
    return network + format + std::min(info.priority, kLargestPriority);
}

} // namespace

const AdIdInfo* AdWorthStatistic::getAdIdInfo(const std::string& adId) const {
    const auto entry = _infos.find(adId);
    return entry == _infos.end() ? nullptr : &entry->second;
}

int AdWorthStatistic::getPriority(const std::string& adId) const {
    const AdIdInfo* info = getAdIdInfo(adId);
    return info ? info->priority : -1;
}

AdType AdWorthStatistic::getAdTypeByAdKey(const std::string& adId) const {
    const AdIdInfo* info = getAdIdInfo(adId);
    return info ? info->adType : AdType_Unknown;
}

AdShowType AdWorthStatistic::adInterstitialAdWorthType(const std::string& adId, bool excludeHouseAds) const {
    const AdIdInfo* info = getAdIdInfo(adId);
    return !info || (excludeHouseAds && info->adType == AdType_Native_Gorvan) ? AdShowType::Unknown : info->showType;
}

int AdWorthStatistic::adShow_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdShow();
}

float AdWorthStatistic::adWorth_All() const {
    return AdWorthDataUtils::getInstance()->getUserTotalAdWorth();
}

AdWorthLevel AdWorthStatistic::adInterstitialAdWorthLevel(const std::string& adId) const {
    for (const AdWorthLevel level : {AdWorthLevel::Middle, AdWorthLevel::High})
        if (std::ranges::count(interstitialsOf(level), adId, &AdIdInfo::adId) > 0)
            return level;
    // Also the answer for an id in no group: one that is unknown, of another format, a house ad,
    // or ranked beyond the twentieth.
    return AdWorthLevel::Low;
}

std::map<int, int> AdWorthStatistic::statisticMap() const {
    auto* totals = AdWorthDataUtils::getInstance();
    std::map<int, int> figures;
    for (const auto& [adId, info] : _infos) {
        figures[10000 + statisticCode(info)] = totals->getUserTotalAdShowForKey(adId);
        figures[20000 + statisticCode(info)] = gorvan::truncated(totals->getUserTotalAdWorthForAdKey(adId) * 1000);
    }
    return figures;
}

// An empty argument matches everything. The pointers stay good while further ids are added, since
// a std::map does not move its entries.
AdWorthStatistic::Selection AdWorthStatistic::_filte(std::optional<AdShowType> format,
                                                     std::optional<std::string_view> platform) const {
    Selection selection;
    for (const auto& [adId, info] : _infos)
        if ((!format || info.showType == format) && (!platform || info.platformName == platform))
            selection.push_back(&info);
    return selection;
}

AdWorthStatistic::Selection AdWorthStatistic::_filteExceptGorvan(AdShowType format) const {
    Selection selection = _filte(format, {});
    std::erase_if(selection, [](const AdIdInfo* info) { return info->adType == AdType_Native_Gorvan; });
    return selection;
}

AdWorthStatistic::Selection AdWorthStatistic::interstitialsOf(AdWorthLevel level) const {
    Selection ranked = _filteExceptGorvan(AdShowType::Interstitial);
    // Stable, so ids of equal priority keep the map's order and do not swap groups between calls.
    std::ranges::stable_sort(ranked, std::greater(), &AdIdInfo::priority);
    // Seven ids use the row {2, 2, 3}: the first two are high, the next two middle, the last three
    // low. With 25 ids the last row, {6, 7, 7}, applies and five are left out.
    const Split& split = kSplits[std::min(ranked.size(), std::size(kSplits) - 1)];
    const auto middle = ranked.begin() + split.high;
    const auto low = middle + split.middle;
    switch (level) {
    case AdWorthLevel::High: return {ranked.begin(), middle};
    case AdWorthLevel::Middle: return {middle, low};
    default: return {low, low + split.low};
    }
}

AdWorthStatistic::Selection AdWorthStatistic::_maxPrioritySdkId(const Selection& selection) {
    // std::ranges::max must not be given an empty range. Among equal priorities it returns the
    // first in the selection.
    return selection.empty() ? selection : Selection{std::ranges::max(selection, {}, &AdIdInfo::priority)};
}

int AdWorthStatistic::_sumAdShowFromMap(const Selection& selection) {
    int shows = 0;
    for (const AdIdInfo* info : selection)
        gorvan::increase(shows, AdWorthDataUtils::getInstance()->getUserTotalAdShowForKey(info->adId));
    return shows;
}

float AdWorthStatistic::_sumAdWorthFromMap(const Selection& selection) {
    float worth = 0;
    for (const AdIdInfo* info : selection)
        worth += AdWorthDataUtils::getInstance()->getUserTotalAdWorthForAdKey(info->adId);
    return worth;
}

} // namespace ad
