/*
 * Holds what the searching algorithms have in common: the pool's prices, the scoring of candidate
 * floors and the walk through the chosen ones. `getPreloadFloors` calls the algorithm's own
 * `computeFloors` and turns an exception into a report and a fixed list, so a pass gets floors
 * either way. An algorithm hands its candidates and a fill curve to `cheapestOf`, which scores
 * each by `costOf`. Afterwards the two next-index methods move through the list according to fills
 * and failures.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoFloorSearch.h"

#include "engine/base/MainThread.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/ADSAIterator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"

#include <numeric>
#include <utility>

namespace ad {
namespace {

// A fixed list that takes no account of how many layers the pool has.
std::vector<int> fallbackFloors() {
    return {4, 6, 8, 10, 15, 21, 27};
}

} // namespace

AlgoFloorSearch::AlgoFloorSearch(AdShowType format, const std::string& poolName, const char* errorEvent)
    : _format(format), _poolName(poolName), _errorEvent(errorEvent),
      _country(AdWorthUtils::getInstance()->getUserCountry()) {
    const auto* config = StrategyConfigUtils::getInstance();
    for (const float price : config->getPriceVector(poolName)) {
        // The size before the push is the index of the present layer, so both lists stay in step
        // and a layer indexes either.
        _earnings.push_back(config->getPrice(poolName, static_cast<int>(_prices.size())));
        _prices.push_back(price);
    }
}

void AlgoFloorSearch::setFloorNum(int keyCount) const {
    QZASSERT(keyCount == std::ssize(_prices), "config is wrong.");
}

std::vector<int> AlgoFloorSearch::getPreloadFloors(const PassFeatures& features) {
    try {
        return computeFloors(features);
    } catch (const std::exception& error) {
        reportError(error.what(), features.startPrice);
        return fallbackFloors();
    }
}

void AlgoFloorSearch::reportError(const std::string& error, float startPrice) const {
    using Analytics = kivAnalytics::KivGoogleAnalytics;
    Analytics::TextProperties properties{
        {"error", error},
        {"platform", _poolName},
        {"ad_showtype", std::to_string(static_cast<int>(_format))},
        {"country", _country},
        {"input_price", engine::format("%g", startPrice)},
    };
    // The task may run after this object is gone, so it captures copies and not `this`. The event
    // is copied as a bare pointer and must therefore outlive the task, as a literal does. The user
    // group is looked up on the main thread.
    engine::runOnMainThread([event = _errorEvent, properties]() mutable {
        properties["user_group"] = std::to_string(gtuser2::GTUser::getInstance()->getUserGroup());
        Analytics::getInstance()->_onKivANACustomEvent(event, properties);
    });
}

// Above the middle a fill skips one floor; below it the walk climbs singly and stops short of the
// middle. With 7 floors and a middle of 3, fills lead from 3 to 5 to 6 and then stop, and from 1
// to 2 and then stop.
int AlgoFloorSearch::getNextIndexWithSuccess(int position, int count) const {
    const int middle = getStartIndex(count);
    if (position < middle)
        return position + 1 == middle ? kStop : position + 1;
    if (position > middle && position == count - 1)
        return kStop;
    return std::min(position + 2, count - 1);
}

// With the same 7 floors, a failure at 3 leads to 1, at 5 to 4, and at 4 straight to 0. It does
// not yield `kStop`: at position 0 the answer is 0 again.
int AlgoFloorSearch::getNextIndexWithFailure(int position, int count) const {
    const int middle = getStartIndex(count);
    if (position <= middle)
        return std::max(position - 2, 0);
    return position == middle + 1 ? 0 : position - 1;
}

void AlgoFloorSearch::_genValidResult(std::vector<int>& floors, int low, int high) {
    if (floors.empty()) {
        floors = fallbackFloors();
    } else if (high - low < std::ssize(floors)) {
        floors.resize(static_cast<std::size_t>(std::max(0, high - low + 1)));
        std::iota(floors.begin(), floors.end(), low);
    } else {
        // The first loop pushes repeated floors up, and the second pushes them back down under
        // `high`. With a `high` of 8, {7, 7, 8} becomes {7, 8, 9}, is capped to {7, 8, 8} and ends
        // as {6, 7, 8}.
        for (std::size_t i = 1; i < floors.size(); ++i)
            floors[i] = std::max(floors[i], floors[i - 1] + 1);
        floors.back() = std::min(floors.back(), high);
        for (std::size_t i = floors.size() - 1; i > 0; --i)
            floors[i - 1] = std::min(floors[i - 1], floors[i] - 1);
    }
}

// `xs` must ascend and `ys` be as long. Outside the range the end values hold. Repeated `xs`
// cannot cause a division by zero, since `x` is above `xs[i - 1]` whenever step `i` is reached.
double AlgoFloorSearch::interpolate(double x, std::span<const double> xs, std::span<const double> ys) {
    if (xs.empty())
        return 0;
    if (x <= xs.front())
        return ys.front();
    if (x >= xs.back())
        return ys.back();
    for (std::size_t i = 1; i < xs.size(); ++i)
        if (x <= xs[i])
            return std::lerp(ys[i - 1], ys[i], (x - xs[i - 1]) / (xs[i] - xs[i - 1]));
    return ys.front();
}

void AlgoFloorSearch::_updateFeaturesVector(const PassFeatures& features) {
    _featureVector = {-1};
    for (const int count : {features.days, features.session, features.sessionPasses, features.totalPasses,
                            features.fills, features.failures, features.maxFilled, features.lastMaxFilled})
        _featureVector.push_back(static_cast<float>(count));
    const double fills = features.fills;
    // Without failures the rate is 1, even when nothing has filled yet, which avoids 0 / 0. Three
    // fills and one failure give 0.75.
    _featureVector.push_back(features.failures == 0 ? 1 : static_cast<float>(fills / (fills + features.failures)));
    _featureVector.push_back(-1);
}

double AlgoFloorSearch::costOf(std::span<const int> floors, int low, int high, const FillCurve& fill) const {
    // Whoever fills at one floor but not at the next pays the price of the first.
    const auto earningsBetween = [&](int floor, int next) {
        const auto from = static_cast<std::size_t>(floor);
        return _earnings[from] * (fill[from] - fill[static_cast<std::size_t>(next)]);
    };
    double earnings = 0;
    // `low` trails one floor behind, so each step covers the stretch from the previous floor to
    // this one, and the last stretch runs up to `high`. With one floor at 2 in a range of 0 to 4,
    // the stretches are 0 to 2 and 2 to 4. This needs ascending floors.
    for (const int floor : floors)
        earnings += earningsBetween(std::exchange(low, floor), floor);
    return -(earnings + earningsBetween(low, high));
}

// The iterator is taken by value because the search uses it up.
std::vector<int> AlgoFloorSearch::cheapestOf(ADSAIterator candidates, int low, int high, const FillCurve& fill) const {
    std::vector<int> best;
    double leastCost = 0;
    while (candidates.hasNext()) {
        std::vector<int> floors = candidates.getNextVector();
        if (floors.empty())
            continue;
        // An empty `best` means that nothing has been accepted yet, which is why empty candidates
        // are skipped above. On equal costs the earlier candidate stays, so a level curve yields
        // the first one.
        if (const double cost = costOf(floors, low, high, fill); best.empty() || cost < leastCost) {
            leastCost = cost;
            best = std::move(floors);
        }
    }
    return best;
}

} // namespace ad
