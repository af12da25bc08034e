/*
 * Computes the floors of a pass from the chance of a fill that the model gives each layer.
 * computeFloors loads the model if no load has been tried, bounds the range of layers, and sends
 * the predictions through _pdfTransform to get the curve that the search is costed with. Run types
 * 1 and 2 compare whole sets of floors, while any other splits the range again and again. The
 * model and the flag of its first load are shared with reloadModel, which only queues its work on
 * the task pool.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoReleaseCandidate.h"

#include "engine/base/Log.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/ADSAIterator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"

#include <numeric>

namespace ad {
namespace {

constexpr int kDepth = 3;
// Three rounds of halving give 1 + 2 + 4 = 7 floors, so every run type works with the same count.
constexpr int kFloorCount = (1 << kDepth) - 1;

} // namespace

AlgoReleaseCandidate::AlgoReleaseCandidate(AdShowType format, const std::string& poolName, int runType)
    : AlgoFloorSearch(format, poolName, "Algorithm_Error_RC"), _runType(runType) {
    const auto parameters = StrategyConfigUtils::getInstance()->getAlgoRCParas(poolName, format);
    _averageEcpm = parameters.ecpmAvg;
    _bottomLayer = _priceToFloor_floor(parameters.ecpmUnset);
}

double AlgoReleaseCandidate::positionOf(float price) const {
    // The layer numbers serve as the y values of the interpolation: with prices 1, 2 and 4, a
    // price of 3 lies at 1.5. A price beyond either end gets the first or the last layer.
    std::vector<double> layers(_prices.size());
    std::iota(layers.begin(), layers.end(), 0);
    return interpolate(price, _prices, layers);
}

int AlgoReleaseCandidate::_priceToFloor_floor(float price) const {
    return gorvan::truncated(positionOf(price));
}

int AlgoReleaseCandidate::_priceToFloor_round(float price) const {
    // Halves go to the even layer.
    return gorvan::truncated(std::nearbyint(positionOf(price)));
}

void AlgoReleaseCandidate::reloadModel() {
    // The RefPtr keeps this object alive until the queued task has run.
    engine::TaskPool::getInstance()->enqueue(engine::TaskPool::Kind::Other,
                                             [self = engine::RefPtr(this)] { self->_loadModel(); });
}

void AlgoReleaseCandidate::_loadModel() {
    // Set before the file is read, so that a failed load is not repeated by every pass; after that
    // only reloadModel tries again.
    _hasTriedToLoad = true;
    // The former model goes first, so a failed load leaves none and computeFloors throws.
    _model.reset();
    const std::string name = StrategyConfigUtils::getModelFileName(_format, _poolName);
    try {
        const std::string file = engine::FileUtils::getInstance()->readText(StrategyConfigUtils::getConfigPath(name));
        _model = std::make_unique<FloorModel>(file);
    } catch (const std::exception&) {
        engine::log::warn("%s cannot be loaded; its pool is requested at fixed floors", name.c_str());
    }
}

std::vector<double> AlgoReleaseCandidate::_predict(const PassFeatures& features) {
    _updateFeaturesVector(features);
    _featureVector.front() = std::log(_averageEcpm);
    // Recorded with the others, but not given to the model.
    _featureVector.push_back(StrategyConfigUtils::isUserAllowATT() ? 1 : 0);

    // Taken after the push_back, which may move the storage. The row is a view, so its last
    // element, rewritten for each layer, is also that of _featureVector.
    const auto row = std::span(_featureVector).first<kFeatureCount>();
    std::vector<double> predictions;
    for (std::size_t layer = 0; layer < _prices.size(); ++layer) {
        row.back() = static_cast<float>(layer);
        predictions.push_back(_model->chanceOfFill(row));
    }
    return predictions;
}

AlgoFloorSearch::FillCurve AlgoReleaseCandidate::_pdfTransform(std::vector<double> predictions) {
    // The prediction for layer 0 is replaced, not used, which is why two layers are needed.
    predictions[0] = predictions[1];
    std::vector<double> layers;
    std::vector<double> chances;
    for (std::size_t layer = 0; layer < predictions.size(); ++layer) {
        // Compares with the raw prediction just below, not with the last one kept. From 0.9, 0.9,
        // 0.5, 0.8, 0.3 only layer 3 is dropped, and it becomes 0.4, midway between its
        // neighbours.
        if (layer == 0 || predictions[layer] <= predictions[layer - 1]) {
            layers.push_back(static_cast<double>(layer));
            chances.push_back(predictions[layer]);
        }
    }
    FillCurve fill;
    for (std::size_t layer = 0; layer < predictions.size(); ++layer)
        fill.push_back(interpolate(static_cast<double>(layer), layers, chances));
    return fill;
}

void AlgoReleaseCandidate::subdivide(int low, int high, int depth, const FillCurve& fill,
                                     std::vector<int>& floors) const {
    if (depth == 0)
        return;
    const ADSAIterator_1 everyLayer(low, high, 1, std::numeric_limits<int>::max());
    const int split = cheapestOf(everyLayer, low, high, fill).front();
    // Going low half, split, high half adds the floors in ascending order. Both halves include the
    // split, so a narrow range can repeat a floor until _genValidResult spreads them.
    subdivide(low, split, depth - 1, fill, floors);
    floors.push_back(split);
    subdivide(split, high, depth - 1, fill, floors);
}

std::vector<int> AlgoReleaseCandidate::computeFloors(const PassFeatures& features) {
    if (!_hasTriedToLoad)
        _loadModel();
    const int low = std::max(_bottomLayer, _priceToFloor_round(features.startPrice));
    const int high = _priceToFloor_round(kTopPrice);
    // _pdfTransform reads the second prediction, hence the need for two prices.
    if (!_model || high < low || _prices.size() < 2)
        throw std::runtime_error(kUnexpectedError);

    const FillCurve fill = _pdfTransform(_predict(features));
    if (_runType == 1)
        return cheapestOf(ADSAIterator(low, high, kFloorCount, kMostCandidates), low, high, fill);
    if (_runType == 2)
        return cheapestOf(ADSAIterator_1(low, high, kFloorCount, kMostCandidates), low, high, fill);
    std::vector<int> floors;
    subdivide(low, high, kDepth, fill, floors);
    _genValidResult(floors, low, high);
    return floors;
}

} // namespace ad
