/*
 * Turns a platform name and a format into a unit kind, and keeps one unit for each ad id. A
 * request by platform looks among the existing units first; only on a miss is the kind taken from
 * the table and a unit created. The map owns the units and nothing here removes one, so callers
 * get plain pointers.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/PerFormat.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <algorithm>

namespace ad {
namespace {

constexpr AdType kNone = AdType_Unknown;

// Each row gives the kinds for banner, interstitial and video, in that order, with kNone where
// there is none. App-open ads stand in the middle column and so are asked for as interstitials.
const gorvan::NameTable<PerFormat<AdType>> kPoolKinds{
    {"gorvan", {AdType_Native_Gorvan, AdType_Native_Gorvan, AdType_Native_Gorvan}},
    {"admob", {AdType_Banner_Admob, AdType_Interstitial_Admob, AdType_Video_Admob}},
    {"admob_open", {kNone, AdType_AppOpenAds_Admob, kNone}},
    {"unity", {kNone, AdType_Interstitial_Unity, AdType_Video_Unity}},
    {"ironsource", {kNone, AdType_Interstitial_IronSource, AdType_Video_IronSource}},
    {"smaato", {AdType_Banner_Smaato, kNone, kNone}},
    {"pangle", {AdType_Banner_Pangle, AdType_Interstitial_Pangle, AdType_Video_Pangle}},
    {"fyber", {AdType_Banner_Fyber, AdType_Interstitial_Fyber, AdType_Video_Fyber}},
    {"verve", {AdType_Banner_Verve, AdType_Interstitial_Verve, AdType_Video_Verve}},
    {"admob_bidding_bind",
     {AdType_Banner_Admob_bidding_bind, AdType_Interstitial_Admob_bidding_bind, AdType_Video_Admob_bidding_bind}},
    {"applovin_pool",
     {AdType_Banner_Applovin_MAX_Pool, AdType_Interstitial_Applovin_MAX_Pool, AdType_Video_Applovin_MAX_Pool}},
};

std::string complaintAbout(const std::string& platform, AdShowType format) {
    if (platform == "gorvan")
        return "内推没有这个玩意儿";
    const std::string word =
        platform == "smaato" ? std::string(kAdShowTypeNames.nameOf(format)) : getAdshowTypeString(format);
    return platform + " 没有" + word + ", 请检查配置文件";
}

} // namespace

AdType AdAdapterFactory::adTypeForPlatform(AdShowType format, const std::string& platform) {
    const auto kinds = kPoolKinds.find(platform);
    QZASSERT(kinds.has_value(), "找不到对应的平台!");
    // Null both for an unknown platform and for a format that has no column.
    const AdType* kind = kinds ? kinds->find(format) : nullptr;
    if (!kind)
        return AdType_Unknown;
    // The "gorvan" row repeats one kind, so at most one of its formats can pass this comparison. A
    // mismatch asserts, but if the run goes on the table's entry is still returned: unity with a
    // banner gives kNone, which is AdType_Unknown.
    if (getAdShowTypeByAdType(*kind) != format)
        QZASSERT(false, complaintAbout(platform, format));
    return *kind;
}

AdAdapter* AdAdapterFactory::getAdapter(const std::string& adId) const {
    const auto found = _units.find(adId);
    return found == _units.end() ? nullptr : found->second.get();
}

std::vector<AdAdapter*> AdAdapterFactory::getAdapters() const {
    std::vector<AdAdapter*> units;
    for (const auto& [adId, unit] : _units)
        units.push_back(unit);
    return units;
}

bool AdAdapterFactory::isAdOpen(AdShowType format) const {
    return std::ranges::any_of(_units, [format](const auto& entry) {
        return entry.second->getAdShowType() == format && entry.second->getShow().isOpen();
    });
}

AdAdapter* AdAdapterFactory::getOrCreateAdapter(AdShowType format, const std::string& adId,
                                                const std::string& platform) {
    AdAdapter* unit = getAdapter(adId);
    // The kind is worked out only for a new unit, so an existing id never reaches the assertions.
    // The ad id serves as the ad key too.
    return unit ? unit : getOrCreateBidderAdapter(adTypeForPlatform(format, platform), adId, adId, platform);
}

AdAdapter* AdAdapterFactory::getOrCreateBidderAdapter(AdType kind, const std::string& adId, const std::string& adKey,
                                                      const std::string& platform) {
    // Checked first because the arguments of emplace are evaluated in any case: without this a
    // second unit would be created and thrown away.
    if (!_units.contains(adId))
        _units.emplace(adId, AdAdapter::create(kind, adId, adKey, platform));
    return getAdapter(adId);
}

} // namespace ad
