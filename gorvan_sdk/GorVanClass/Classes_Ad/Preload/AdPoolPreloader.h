#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdListeners.h"

#include <functional>
#include <vector>

namespace ad {

class PreloadStrategy;

/// Loads the units of one pool in passes: one unit at a time, in the order that the pool's strategy chooses from the
/// results so far.
class AdPoolPreloader : public engine::Ref, public AdPreloadListener {
public:
    /// Gets the units that this pass has loaded.
    using FinishCallback = std::function<void(const std::vector<AdAdapter*>&)>;

    /// `timing` is the pool's "preload_timing".
    static AdPoolPreloader* create(AdShowType format, const std::string& poolName, PreloadStrategy* strategy,
                                   const std::string& timing);
    AdPoolPreloader(AdShowType format, std::string poolName, PreloadStrategy* strategy, const std::string& timing);

    /// Whether the format's cycles start it.
    bool startsWithCycle() const;
    bool isRunning() const { return _isRunning; }
    PreloadStrategy* getStrategy() const { return _strategy; }

    /// Does nothing during a pass. An empty callback leaves the earlier one in place.
    void start(float floor, FinishCallback onFinish, std::function<void()> onEachLoad = {});

    void onLoadSuccess(AdAdapter* unit) override { onAnswer(unit, true); }
    void onLoadFail(AdAdapter* unit) override { onAnswer(unit, false); }
    void onLoadTimeout(AdAdapter* unit) override { onLoadFail(unit); }

private:
    enum class PreloadTiming { Auto, Manual, AdmobSpecialBind };

    void _calculatePreloadArray(float floor);
    void _preloadCurrentAd();
    void request(const std::string& adKey);
    void onAnswer(AdAdapter* unit, bool loaded);
    void takeResult(const std::string& adKey, bool loaded);
    void _finish(float);

    const AdShowType _format;
    const std::string _poolName;
    const engine::RefPtr<PreloadStrategy> _strategy;
    const PreloadTiming _timing;

    bool _isRunning = false;
    bool _isWalking = false;
    /// The one unit whose answer counts, and only once.
    AdAdapter* _awaitedUnit = nullptr;
    std::string _results;
    std::vector<AdAdapter*> _loadedUnits;
    FinishCallback _onFinish;
    std::function<void()> _onEachLoad;
};

} // namespace ad
