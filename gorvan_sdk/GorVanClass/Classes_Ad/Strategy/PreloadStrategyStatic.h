#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"

#include <map>

namespace ad {

/// The keys to which the outcomes of one request lead; without one the pass ends.
struct Preload_Strategy_Item {
    std::optional<std::string> successAdKey;
    std::optional<std::string> failAdKey;
};

/// Starts in the middle of the pool, then climbs for as long as requests fill, or descends until one does.
class PreloadStrategyStatic : public PreloadStrategy {
public:
    static PreloadStrategyStatic* create(AdShowType format, const std::string& poolName, const AdKeys& adKeys) {
        return engine::autoreleased<PreloadStrategyStatic>(format, poolName, adKeys);
    }
    PreloadStrategyStatic(AdShowType format, const std::string& poolName, const AdKeys& adKeys);

    void start(float startPrice) override;
    std::string getCurrentAdKey() override { return _currentKey; }
    void onAdPreloadSuccess(const std::string&) override { moveTo(_items[_currentKey].successAdKey); }
    void onAdPreloadFailed(const std::string&) override { moveTo(_items[_currentKey].failAdKey); }

private:
    int middleLayer() const { return (layerCount() - 1) / 2; }
    void moveTo(const std::optional<std::string>& adKey);

    std::map<std::string, Preload_Strategy_Item> _items;
    std::string _currentKey;
    /// A key that is listed twice can close the links to a ring.
    int _requestsLeft = 0;
};

} // namespace ad
