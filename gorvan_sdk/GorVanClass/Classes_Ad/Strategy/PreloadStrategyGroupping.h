#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PassReport.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"

/// Requests the layers that the rules name, as a set piece or else for the user's group, until one fills.
class PreloadStrategyGroupping : public ad::PreloadStrategy {
public:
    static PreloadStrategyGroupping* create(ad::AdShowType format, const std::string& poolName, const AdKeys& adKeys) {
        return engine::autoreleased<PreloadStrategyGroupping>(format, poolName, adKeys);
    }
    PreloadStrategyGroupping(ad::AdShowType format, const std::string& poolName, const AdKeys& adKeys)
        : PreloadStrategy(format, poolName, adKeys) {}

    void start(float startPrice) override;
    std::string getCurrentAdKey() override;
    void onAdPreloadSuccess(const std::string&) override { finish(true); }
    void onAdPreloadFailed(const std::string& adKey) override;

private:
    /// An id is a layer counted from 1; those that name none are dropped.
    AdKeys _convertAdIdsToAdKeys(const std::vector<std::string>& adIds) const;
    void finish(bool filled);

    std::vector<std::string> _adIds;
    AdKeys _plannedKeys;
    std::size_t _index = 0;
    ad::PassReport _report;
};
