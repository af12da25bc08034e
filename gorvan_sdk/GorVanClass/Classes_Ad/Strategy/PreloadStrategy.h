#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <vector>

namespace ad {

struct RequestInfo;

// The words of a pool's "preload_strategy".
inline constexpr std::string_view kStaticPreloadStrategyName = "Static";
inline constexpr std::string_view kDynamicPreloadStrategyName = "Dynamic";
inline constexpr std::string_view kBinaryPreloadStrategyName = "Binary";
inline constexpr std::string_view kGroupingPreloadStrategyName = "Grouping";
inline constexpr std::string_view kCombinationPreloadStrategyName = "Combination";

/// Chooses which unit of a pool is requested next. The pool's ad keys, cheapest first, are its *layers*. A *pass* is
/// `saveDataBeforeStart`, `start`, then a key and its outcome for as long as `hasNext`, then `makeRequestEndInfo`.
class PreloadStrategy : public engine::Ref {
public:
    using AdKeys = std::vector<std::string>;
    static constexpr int kLastLayer = -1;

    /// The strategy of that word, with a copy of the keys; null for an unknown word.
    static PreloadStrategy* createNamed(std::string_view name, AdShowType format, const std::string& poolName,
                                        const AdKeys& adKeys);

    virtual void saveDataBeforeStart() {}
    /// Whether `start` belongs on the task pool's general worker. Nothing but `reloadModel` may be called meanwhile.
    virtual bool isNeedSubThread() const { return false; }
    /// `startPrice` is that of the best ad loaded already.
    virtual void start(float startPrice) = 0;

    bool hasNext() const { return _hasNext; }
    /// Empty when the walk has left the pool, which counts as a request without a fill.
    virtual std::string getCurrentAdKey() = 0;
    virtual void onAdPreloadSuccess(const std::string& adKey) = 0;
    virtual void onAdPreloadFailed(const std::string& adKey) = 0;

    virtual void makeRequestEndInfo(RequestInfo&) const {}
    virtual void reloadModel() {}

protected:
    PreloadStrategy(AdShowType format, std::string poolName, AdKeys adKeys)
        : _format(format), _poolName(std::move(poolName)), _adKeys(std::move(adKeys)) {}

    /// Nothing for a text that is not all digits, or too long.
    static std::optional<int> parseLayer(const std::string& digits);

    int layerCount() const { return static_cast<int>(_adKeys.size()); }
    bool isLayer(int layer) const { return layer >= 0 && layer < layerCount(); }
    /// 0 in an empty pool.
    int nearestLayer(int layer) const { return std::max(0, std::min(layer, layerCount() - 1)); }
    /// Empty outside the pool.
    std::string keyOf(int layer) const { return isLayer(layer) ? _adKeys[static_cast<std::size_t>(layer)] : ""; }

    const AdShowType _format;
    const std::string _poolName;
    const AdKeys _adKeys;
    bool _hasNext = false;
};

} // namespace ad
