#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdSupply.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <climits>

namespace ad {

class AdAuction;
class AdPage;
class AdPreloader;

/// One unit's place in a pool.
struct AdPoolItem {
    std::string adKey;
    std::string poolName;
    int position = 0;
};

/// By name.
using AdPageMap = std::map<std::string, engine::RefPtr<AdPage>>;

/// What the front ends of the three formats share: their section of the ad configuration, and what preloads it. Until
/// that is read, one has no pages and does nothing.
class AdFrontEnd : public engine::Ref {
public:
    /// The units of all pools, those of the highest position first.
    const std::vector<AdPoolItem>& getAllPoolMap() const { return _poolItems; }
    /// What the page would show now is worth this; 0 when it has nothing.
    virtual float getMaxReadyPrice(const std::string& page) const;

    /// Keeps the ads loaded during the first levels, in which no page shows any and so none starts a cycle.
    void preloadAllAdWithPageCheckFalse();
    void reloadModel();
    void onPause();

    // For callers outside this repository.
    void onResume() {}

protected:
    static constexpr const char* kConditionsFail = "show_condition_check_fail";

    explicit AdFrontEnd(AdShowType format) : _format(format) {}

    /// Reads the section, and has the first cycle follow shortly.
    void readSection(const engine::Json& section);
    /// Null for a name that is not configured.
    AdPage* findPage(const std::string& name) const;
    bool isStoppedByPauseRule() const;
    bool isStoppedByPreloadRule() const;
    void reportShowFailed(const std::string& reason) const;
    /// Whether the page's conditions hold; reports it when they do not.
    bool passesConditions(const AdPage* page) const;

    const AdShowType _format;
    AdPageMap _pages;
    AdBidderMap _bidders;
    engine::RefPtr<AdPreloader> _preloader;

private:
    int _minPageLevel = INT_MAX;
    std::vector<AdPoolItem> _poolItems;
    AdPoolMap _pools;
};

} // namespace ad
