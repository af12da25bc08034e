#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoBase.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <span>

namespace ad {

class ADSAIterator;

/// What the two real algorithms share: each estimates how likely every layer is to fill, and looks for the floors whose
/// waterfall earns most. An error is reported and leads to fixed floors. They copy all that they need when they are
/// made, so that the worker touches nothing of the main thread's.
class AlgoFloorSearch : public AlgoBase {
public:
    /// Makes computed floors rise strictly and end at `high` or below; too narrow a range is taken whole.
    static void _genValidResult(std::vector<int>& floors, int low, int high);

    bool isNeedSubThread() const override { return true; }
    std::vector<int> getPreloadFloors(const PassFeatures& features) final;

    // From the middle floor, two up after a fill and two down after none.
    int getStartIndex(int count) const override { return count / 2; }
    int getNextIndexWithSuccess(int position, int count) const override;
    int getNextIndexWithFailure(int position, int count) const override;

    void setFloorNum(int keyCount) const override;
    std::vector<float> getFeaturesVector() const override { return _featureVector; }

protected:
    /// By layer. Only the differences between layers matter.
    using FillCurve = std::vector<double>;

    static constexpr float kTopPrice = 100;
    static constexpr int kMostCandidates = 1000;
    static constexpr std::size_t kFeatureCount = 11;
    static constexpr char kUnexpectedError[] = "unexpected error";

    AlgoFloorSearch(AdShowType format, const std::string& poolName, const char* errorEvent);

    /// May throw.
    virtual std::vector<int> computeFloors(const PassFeatures& features) = 0;

    /// Linear between the points, level beyond them; 0 without points.
    static double interpolate(double x, std::span<const double> xs, std::span<const double> ys);
    /// The first and the last of the features are -1; they mean something only to the model.
    void _updateFeaturesVector(const PassFeatures& features);
    /// The earnings to expect, negated, when the layers from `low` to `high` are requested at these floors only.
    double costOf(std::span<const int> floors, int low, int high, const FillCurve& fill) const;
    /// The first of those that cost least; empty without candidates.
    std::vector<int> cheapestOf(ADSAIterator candidates, int low, int high, const FillCurve& fill) const;

    const AdShowType _format;
    const std::string _poolName;
    /// Where the layers begin, ascending.
    std::vector<double> _prices;
    /// What a fill of each layer earns: its price, or nothing in a pool that the price file does not know.
    std::vector<double> _earnings;
    std::vector<float> _featureVector = std::vector<float>(kFeatureCount);

private:
    void reportError(const std::string& error, float startPrice) const;

    const char* const _errorEvent;
    const std::string _country;
};

} // namespace ad
