#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyStage.h"

namespace ad {

/// Looks for the highest layer that fills by halving. The two bounds are never requested: the lower is taken to fill,
/// the upper not to.
class PreloadStrategyBinary : public PreloadStrategyStage {
public:
    /// `endLayer` may be `kLastLayer`.
    static PreloadStrategyBinary* create(AdShowType format, const std::string& poolName, const AdKeys& adKeys,
                                         int startLayer, int endLayer) {
        return engine::autoreleased<PreloadStrategyBinary>(format, poolName, adKeys, startLayer, endLayer);
    }
    PreloadStrategyBinary(AdShowType format, const std::string& poolName, const AdKeys& adKeys, int startLayer,
                          int endLayer);

    void start(float startPrice) override;
    std::string getCurrentAdKey() override { return keyOf(_currentIdx); }
    void onAdPreloadSuccess(const std::string&) override { narrow(true); }
    void onAdPreloadFailed(const std::string&) override { narrow(false); }

private:
    void narrow(bool filled);

    const int _startLayer;
    const int _endLayer;
    int _low = 0;
    int _high = 0;
};

} // namespace ad
