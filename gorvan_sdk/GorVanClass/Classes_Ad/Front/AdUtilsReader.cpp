/*
 * Turns the configuration section of one ad format into pools, bidders and pages. Pools and
 * bidders have to be read before the pages, which refer to them by name and share the objects
 * already made. Reading them also registers each ad unit with the worth statistics and asks the
 * factories for its adapter or bidder. Missing parts are asserted, with fallbacks in places such
 * as the preload strategy.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsReader.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdPage.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPoolPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategy.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AppLovinPoolConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <algorithm>

using namespace engine;

namespace ad {
namespace {

/// That network is left out while another app plays music.
bool _isPlatformActive(const std::string& name) {
    return name != "ironsource" || !GorvanPlatform::is3rdAppMusicPlaying();
}

// A format other than interstitial or video gets the banner checks.
AdCheckChain readCheckChain(AdShowType format, const Json& ctrl) {
    AdCheckChain chain;
    switch (format) {
    case AdShowType::Interstitial: chain.initForIntersitialPage(ctrl); break;
    case AdShowType::Video: chain.initForVideoPage(ctrl); break;
    default: chain.initForBannerPage(ctrl);
    }
    return chain;
}

} // namespace

std::string AdUtilsReader::getAdTypeKeyString(AdShowType format) {
    switch (format) {
    case AdShowType::Banner: return "banners";
    case AdShowType::Interstitial: return "interstitials";
    case AdShowType::Video: return "videos";
    default: QZASSERT(false, "未知广告类型"); return "";
    }
}

// Besides returning the pools, refills `items` with the units of all active pools, whatever it
// held before.
AdPoolMap AdUtilsReader::readPoolInfo(std::vector<AdPoolItem>& items) const {
    QZASSERT(_section.contains("pools"), "缺少配置pools", AssertLevel::Dialog);
    AdPoolMap pools;
    items.clear();
    for (const auto& [name, config] : _section["pools"].asObject()) {
        // A platform left out here has neither a pool nor items, and its units are not registered.
        if (!_isPlatformActive(name))
            continue;
        pools[name] = readPool(name, config);
        int position = 0;
        // `addUnit` uses the reference to the new item at once, before another insertion can move
        // the vector's contents.
        for (const std::string& adKey : pools[name]->getAdKeys())
            addUnit(items.emplace_back(AdPoolItem{adKey, name, position++}));
    }
    // Highest position first, so the last units of the longest pool lead. Pools a with a0, a1, a2
    // and b with b0, b1, read in that order, give a2, a1, b1, a0, b0. The stable sort keeps units
    // of equal position in the order in which their pools were read.
    std::ranges::stable_sort(items, std::greater(), &AdPoolItem::position);
    return pools;
}

RefPtr<AdPool> AdUtilsReader::readPool(const std::string& name, const Json& config) const {
    QZASSERT(config.isObject(), "池" + name + "配置错误", AssertLevel::Dialog);
    std::string strategyName = config["preload_strategy"].asString();
    QZASSERT(!strategyName.empty(), "池" + name + "缺少预加载策略", AssertLevel::Dialog);
    // After the assertion a pool without a strategy goes on with the static one.
    if (strategyName.empty())
        strategyName = kStaticPreloadStrategyName;
    std::vector<std::string> adKeys;
    for (const Json& adKey : config["ad_unit_list"].asArray())
        adKeys.push_back(adKey.asString());
    QZASSERT(!adKeys.empty(), "池" + name + "缺少广告单元", AssertLevel::Dialog);

    const auto pool = makeRef<AdPool>(name, _format, adKeys);
    PreloadStrategy* strategy = PreloadStrategy::createNamed(strategyName, _format, name, adKeys);
    QZASSERT(strategy, "无法识别的预加载策略:" + strategyName);
    // An unknown strategy name leaves the pool without a preloader, but the pool and its units are
    // still returned.
    if (strategy)
        pool->setPreloader(AdPoolPreloader::create(_format, name, strategy, config["preload_timing"].asString()));
    return pool;
}

// The pool's name doubles as the platform name from which the ad type and the adapter are derived.
// The adapter is not kept here; the call makes sure that the factory has been asked for it.
void AdUtilsReader::addUnit(const AdPoolItem& item) const {
    if (item.poolName == "applovin_pool")
        AppLovinPoolConfig::getInstance()->addAppLovinPoolAdId(item.adKey);
    const AdType kind = AdAdapterFactory::adTypeForPlatform(_format, item.poolName);
    AdWorthStatistic::getInstance()->insertValueToMap(item.adKey,
                                                      {item.adKey, _format, kind, item.poolName, item.position});
    AdAdapterFactory::getInstance()->getOrCreateAdapter(_format, item.adKey, item.poolName);
}

AdBidderMap AdUtilsReader::readBiddersInfo() const {
    AdBidderMap bidders;
    for (const auto& [platform, priorities] : _section["bidders"].asObject()) {
        if (!_isPlatformActive(platform))
            continue;
        // Creates the entry even if the platform lists no ids, so a page that names it still finds
        // a known name, with an empty list.
        AdBidderList& list = bidders[platform];
        const AdType kind = AdBidderFactory::adTypeForPlatform(_format, platform);
        for (const auto& [adId, priority] : priorities.asObject()) {
            list.push_back(AdBidderFactory::getInstance()->getOrCreateAdapter(_format, platform, adId));
            // The configured priority goes where `addUnit` puts the position within the pool.
            AdWorthStatistic::getInstance()->insertValueToMap(adId, {adId, _format, kind, platform, priority.asInt()});
        }
    }
    return bidders;
}

AdPageMap AdUtilsReader::readPageInfo(const AdPoolMap& pools, const AdBidderMap& bidders) const {
    QZASSERT(_section.contains("pages"), "无pages");
    AdPageMap pages;
    for (const auto& [name, config] : _section["pages"].asObject())
        pages[name] = readPage(config, pools, bidders);
    return pages;
}

// A name may stand for a pool, for bidders or for both, and the page takes whatever it finds. An
// unknown name is asserted and adds nothing. A pool listed twice is held once, since it is kept by
// name, whereas bidders listed twice are added twice.
RefPtr<AdPage> AdUtilsReader::readPage(const Json& config, const AdPoolMap& pools, const AdBidderMap& bidders) const {
    QZASSERT(config.contains("ctrl"), "page没有ctrl信息");
    QZASSERT(config.contains("pools"), "page没有池信息");
    AdPoolMap ownPools;
    AdBidderList ownBidders;
    for (const Json& entry : config["pools"].asArray()) {
        const std::string& name = entry.asString();
        // Comes before the assertion, because a platform that was left out on reading is missing
        // from both maps for good reason.
        if (!mayServePages(name))
            continue;
        QZASSERT(pools.contains(name) || bidders.contains(name), "无对应池");
        if (pools.contains(name))
            ownPools[name] = pools.at(name);
        if (bidders.contains(name))
            std::ranges::copy(bidders.at(name), std::back_inserter(ownBidders));
    }
    return makeRef<AdPage>(readCheckChain(_format, config["ctrl"]), std::move(ownPools), std::move(ownBidders));
}

bool AdUtilsReader::mayServePages(const std::string& name) const {
    // For interstitials the flag alone decides on this pool. Switching it off keeps the pool out
    // of the pages, though `readPoolInfo` still builds it. Other formats fall through to the
    // general test.
    if (name == "gorvan" && _format == AdShowType::Interstitial)
        return AdUtils::shared()->isInterstitialAdActivate();
    return _isPlatformActive(name);
}

// Takes in every page, even one whose pools are all left out. Levels 5, 3 and 8 give 3; without
// pages the result is INT_MAX.
int AdUtilsReader::readLowestLevel() const {
    int lowest = INT_MAX;
    for (const auto& [name, config] : _section["pages"].asObject())
        lowest = std::min(lowest, config["ctrl"]["level"].asInt());
    return lowest;
}

} // namespace ad
