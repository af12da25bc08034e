#pragma once

#include "engine/base/Ref.h"

#include <vector>

namespace ad {

/// What is known of the user and of one pool when a pass begins.
struct PassFeatures {
    float startPrice = 0;
    /// Whole ones since the first launch.
    int days = 0;
    int session = 0;
    int sessionPasses = 0;
    int totalPasses = 0;
    int fills = 0;
    int failures = 0;
    // The highest layer that has filled: ever, and in the last pass.
    int maxFilled = 0;
    int lastMaxFilled = -1;
};

/// Computes the *floors* of a pass of the dynamic strategy, a list of layers, and says where in that list to go next.
class AlgoBase : public engine::Ref {
public:
    static constexpr int kStop = -1;

    /// Whether `getPreloadFloors` belongs on the worker.
    virtual bool isNeedSubThread() const { return false; }
    virtual std::vector<int> getPreloadFloors(const PassFeatures& features) = 0;

    // Positions among `count` floors, or `kStop`.
    virtual int getStartIndex(int count) const = 0;
    virtual int getNextIndexWithSuccess(int position, int count) const = 0;
    virtual int getNextIndexWithFailure(int position, int count) const = 0;

    /// Tells it how many layers the pool has.
    virtual void setFloorNum(int /*keyCount*/) const {}
    virtual void reloadModel() {}
    // For the record of the last pass.
    virtual std::vector<float> getFeaturesVector() const { return {}; }
    virtual int getRunType() const { return 1; }
};

/// For the house ads: one request, of the first layer.
class StrategyAlgorithmGorvan : public AlgoBase {
public:
    std::vector<int> getPreloadFloors(const PassFeatures&) override { return {0}; }
    int getStartIndex(int) const override { return 0; }
    int getNextIndexWithSuccess(int, int) const override { return kStop; }
    int getNextIndexWithFailure(int, int) const override { return kStop; }
};

} // namespace ad
