#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFrontEnd.h"

namespace ad {

/// Reads one format's section of the ad configuration, and registers every ad id in it. A fault is asserted, and the
/// reading goes on.
class AdUtilsReader {
public:
    /// The name of the format's section.
    static std::string getAdTypeKeyString(AdShowType format);

    AdUtilsReader(AdShowType format, engine::Json section) : _format(format), _section(std::move(section)) {}

    /// Fills `items` too.
    AdPoolMap readPoolInfo(std::vector<AdPoolItem>& items) const;
    AdBidderMap readBiddersInfo() const;
    AdPageMap readPageInfo(const AdPoolMap& pools, const AdBidderMap& bidders) const;
    /// The first level at which any page may show an ad.
    int readLowestLevel() const;

private:
    engine::RefPtr<AdPool> readPool(const std::string& name, const engine::Json& config) const;
    void addUnit(const AdPoolItem& item) const;
    engine::RefPtr<AdPage> readPage(const engine::Json& config, const AdPoolMap& pools,
                                    const AdBidderMap& bidders) const;
    bool mayServePages(const std::string& name) const;

    const AdShowType _format;
    const engine::Json _section;
};

} // namespace ad
