#pragma once

#include "engine/base/Ref.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <vector>

namespace ad {

class AdAdapter;
class AdPoolPreloader;

/// A waterfall: the units of one platform and format, cheapest first.
class AdPool : public engine::Ref {
public:
    AdPool(std::string name, AdShowType format, std::vector<std::string> adKeys)
        : _name(std::move(name)), _format(format), _adKeys(std::move(adKeys)) {}

    /// Puts the units in the order of their eCPM, in place of the configured one.
    void init();

    const std::string& getName() const { return _name; }
    const std::vector<std::string>& getAdKeys() const { return _adKeys; }
    std::vector<AdAdapter*> getUnits() const;
    /// Null when the configuration names no known strategy: such a pool never loads.
    AdPoolPreloader* getPreloader() const { return _preloader; }
    void setPreloader(engine::RefPtr<AdPoolPreloader> preloader) { _preloader = std::move(preloader); }
    bool isPreloading() const;
    /// Makes every unit unavailable.
    void resestAdapterState() const;

private:
    const std::string _name;
    const AdShowType _format;
    std::vector<std::string> _adKeys;
    engine::RefPtr<AdPoolPreloader> _preloader;
};

} // namespace ad
