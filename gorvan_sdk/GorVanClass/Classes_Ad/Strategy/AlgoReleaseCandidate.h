#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoFloorSearch.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/FloorModel.h"

namespace ad {

/// The "RC" algorithm: asks the pool's trained model how likely each layer is to fill. The model is loaded by the first
/// pass, and never touched on the main thread.
class AlgoReleaseCandidate : public AlgoFloorSearch {
public:
    /// Run types 1 and 2 try many candidates, without and with neighbouring layers; any other subdivides the range.
    AlgoReleaseCandidate(AdShowType format, const std::string& poolName, int runType);

    void reloadModel() override;
    int getRunType() const override { return _runType; }

    /// Bridges the layers whose chance is higher than that of the layer below. Needs two layers or more.
    static FillCurve _pdfTransform(std::vector<double> predictions);

private:
    std::vector<int> computeFloors(const PassFeatures& features) override;
    void _loadModel();
    std::vector<double> _predict(const PassFeatures& features);
    void subdivide(int low, int high, int depth, const FillCurve& fill, std::vector<int>& floors) const;

    /// Between two layers for a price between theirs.
    double positionOf(float price) const;
    int _priceToFloor_floor(float price) const;
    int _priceToFloor_round(float price) const;

    const int _runType;
    float _averageEcpm;
    int _bottomLayer;
    /// Null while it cannot be loaded.
    std::unique_ptr<FloorModel> _model;
    bool _hasTriedToLoad = false;
};

} // namespace ad
