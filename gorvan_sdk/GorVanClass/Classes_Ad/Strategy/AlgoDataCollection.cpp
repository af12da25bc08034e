/*
 * Chooses floors by trying candidate lists against a configured curve of prices. Construction
 * loads the rows once; each pass then turns its start price into a lowest layer, picks a row by
 * the highest layer ever filled, and lets the base class find the cheapest candidate.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoDataCollection.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/ADSAIterator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"

namespace ad {
namespace {

/// How far the search goes above the highest layer that has filled.
constexpr int kReach = 5;
/// A row ends at this multiple of its last configured price.
constexpr double kTailFactor = 2.5;
constexpr int kMostLayerExponent = 16;

/// Twelve of them, as the sum of eleven tenths falls just short of 1.1.
std::vector<double> shares() {
    std::vector<double> grid;
    for (double share = 0; share < 1.1; share += 0.1)
        grid.push_back(share);
    return grid;
}

} // namespace

AlgoDataCollection::AlgoDataCollection(AdShowType format, const std::string& poolName)
    : AlgoFloorSearch(format, poolName, "Algorithm_Error_DC") {
    _updateParaValues();
}

void AlgoDataCollection::_updateParaValues() {
    const engine::Json parameters = StrategyConfigUtils::getInstance()->getAlgoDCParas(_poolName, _format);
    // A "Max_layer" of 3 gives 7 floors. The clamp keeps the shift within an int, and 0 gives no
    // floors, which `computeFloors` answers with an exception.
    _floorCount = (1 << std::clamp(parameters["Max_layer"].asInt(), 0, kMostLayerExponent)) - 1;
    // `curveOf` finds a row by its position here, not by its name. Ten configured prices become
    // twelve with the leading 0 and the tail, as many as there are shares.
    for (const auto& [name, prices] : parameters["Parameters"].asObject()) {
        std::vector<double> row{0};
        for (const engine::Json& price : prices.asArray())
            row.push_back(price.asDouble());
        row.push_back(row.back() * kTailFactor);
        _rows.push_back(std::move(row));
    }
}

int AlgoDataCollection::_priceToFloor(float price) const {
    const auto last = _prices.end() - 1;
    // Needs ascending prices, and at least one. With 1, 2 and 4, a price of 1.5 gives layer 1, and
    // both 3 and 9 give layer 2.
    const auto layer =
        price >= *last && price > _prices.front() ? last : std::lower_bound(_prices.begin(), last, price);
    return static_cast<int>(layer - _prices.begin());
}

AlgoFloorSearch::FillCurve AlgoDataCollection::curveOf(int row) const {
    const std::vector<double> grid = shares();
    const auto index = static_cast<std::size_t>(row);
    const bool isUsable = index < _rows.size() && _rows[index].size() == grid.size();
    FillCurve fill;
    // The share of offers below the price is negated, so the curve falls as prices rise. The cost
    // uses differences alone: shares of 0.2 and 0.5 give -0.2 + 0.5 = 0.3.
    for (const double price : _earnings)
        fill.push_back(isUsable ? -interpolate(price, _rows[index], grid) : 0);
    return fill;
}

std::vector<int> AlgoDataCollection::computeFloors(const PassFeatures& features) {
    _updateFeaturesVector(features);
    if (_prices.empty() || _floorCount == 0)
        throw std::runtime_error(kUnexpectedError);
    const int row = features.maxFilled;
    const int low = _priceToFloor(features.startPrice);
    const int top = _priceToFloor(kTopPrice);
    // Equals the lesser of `top` and `row + kReach`: with a top of 30, row 8 gives 13 and row 28
    // gives 30. A start above the row searches up to the top.
    const int high = low > row ? top : std::min(top - kReach, row) + kReach;
    return cheapestOf(ADSAIterator(low, high, _floorCount, kMostCandidates), low, high, curveOf(row));
}

} // namespace ad
