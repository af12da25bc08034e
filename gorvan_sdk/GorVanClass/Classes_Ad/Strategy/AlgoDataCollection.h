#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/AlgoFloorSearch.h"

namespace ad {

/// The "DC" algorithm: takes the chances of a fill from a configured distribution of prices, chosen by the highest
/// layer that has ever filled for the user.
class AlgoDataCollection : public AlgoFloorSearch {
public:
    AlgoDataCollection(AdShowType format, const std::string& poolName);

private:
    std::vector<int> computeFloors(const PassFeatures& features) override;
    void _updateParaValues();
    /// The first layer of at least that price, or else the last.
    int _priceToFloor(float price) const;
    /// Level where the row is missing or has the wrong length.
    FillCurve curveOf(int row) const;

    int _floorCount = 0;
    /// The prices at which the shares 0, 0.1, 0.2 and so on of all offers are reached.
    std::vector<std::vector<double>> _rows;
};

} // namespace ad
