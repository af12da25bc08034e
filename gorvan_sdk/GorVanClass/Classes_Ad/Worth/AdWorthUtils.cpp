/*
 * Holds the price tables and decides which of them answers for an ad key. _init() settles the
 * country first, because the file's tables are chosen by it, and then lays the saved table over
 * the file's. Server replies and single changes go into the same `_ecpms`, which is written back
 * whole, so that they return at the next start. Prices reported by a network stay in a table of
 * their own that is not saved.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"

#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Fetch.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Mediation.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;
using namespace gorvan;

namespace ad {
namespace {

/// The whole table, as it stood when a server last changed it.
const Setting<std::string> kSavedTable{"ntw_3jq5_qt5", "{}"};

Json _readWholeConfigFromApp() {
    const std::string name = AdConfig::_isDynamic ? "dynamic_ad/ad_worth.json" : "ad_worth.json";
    QZASSERT(FileUtils::getInstance()->fileExists(name), "adworth::广告价值配置文件不存在", AssertLevel::Dialog);
    const auto file = readConfigFile(name);
    if (file)
        AdConfig::checkAdConfigPackageName((*file)["package"].asString(), name);
    return file.value_or(Json());
}

} // namespace

void AdWorthUtils::_initAmazonCmp() {
    _amazonPrices = toPriceTable(readConfigFile("ad_amazon_worth.json").value_or(Json()));
}

void AdWorthUtils::_init() {
    if (!GorvanAppConfig::getInstance()->isUseAdSdk())
        return;
    _readCountry();
    // A dynamic configuration has one price list for all countries, so it can go on without
    // knowing one.
    if (_country.empty() && !AdConfig::_isDynamic)
        return;
    const Json file = _readWholeConfigFromApp();
    _ecpms = toListing(parsePriceTable(kSavedTable.get()));
    // merge() leaves present keys alone, so saved prices win: {a: 2} saved and {a: 1, b: 3} in the
    // file give a = 2 and b = 3.
    _ecpms.merge(toListing(toPriceTable(AdConfig::_isDynamic ? file["prices"] : file["countries"][_country])));
    if (!_country.empty())
        _bidderDefaults = toPriceTable(file["bidder_default"][_country]);
}

ListedPrice AdWorthUtils::findEcpm(const std::string& adKey) const {
    if (const auto bidder = mediation::findBidder(adKey))
        return bidder->statisticPrice;
    if (const auto reported = priceIn(_realEcpms, adKey))
        return reported;
    auto listed = _ecpms.find(adKey);
    // A key such as admob_inter_1 is tried again as inter_1. Without an underscore find() gives
    // npos, npos + 1 wraps to 0, and the whole key is merely tried twice.
    if (listed == _ecpms.end())
        listed = _ecpms.find(adKey.substr(adKey.find('_') + 1)); // Without its first word, if it has several.
    // A key that is not listed is worth 0, whereas a withdrawn one passes on its empty price.
    return listed == _ecpms.end() ? 0 : listed->second;
}

float AdWorthUtils::getBidderDefaultEcpm(const std::string& adId) const {
    return mediation::findBidder(adId) ? priceIn(_bidderDefaults, adId).value_or(0) : 0;
}

float AdWorthUtils::getFacebookBoundPrice(AdType adType, AdShowType showType, const std::string& adId) const {
    // Without a bidder for the id the default is 0, so the result is then never below 0.
    return std::max(getBidderDefaultEcpm(adId), AdRule::getInstance()->getBoundPrice(showType, adType, adId));
}

float AdWorthUtils::getAmazonPrice(const std::string& name) const {
    const auto price = priceIn(_amazonPrices, name);
    QZASSERT(price.has_value(), "配置文件出错!");
    return price.value_or(-1);
}

void AdWorthUtils::list(const std::string& adKey, ListedPrice price) {
    _ecpms[adKey] = price;
    kSavedTable.set(toText(_ecpms));
}

void AdWorthUtils::readEcpmFromServer() {
    if (_country.empty() && !AdConfig::_isDynamic)
        return;
    Query query;
    query.add("packagename", GorvanPlatform::getPackageName()).add("country", AdConfig::_isDynamic ? "ALL" : _country);
    fetch(Deployment::getInstance()->ecpmService, "/getecpm.php?" + query.text(),
          [this](const std::string& reply) { mergeServerTable(reply); });
}

void AdWorthUtils::mergeServerTable(const std::string& reply) {
    std::string error;
    const Json groups = Json::parse(reply, &error);
    // A reply that does not parse changes nothing, and the earlier prices stay in force.
    if (!error.empty())
        return;
    // Group names are dropped, and keys absent from the reply keep their price. {"x": {"a": 2},
    // "y": {"b": -1}} lists a at 2 and withdraws b.
    for (const auto& [name, group] : groups.asObject())
        for (const auto& [adKey, price] : toListing(toPriceTable(group)))
            _ecpms[adKey] = price;
    if (!_ecpms.empty())
        kSavedTable.set(toText(_ecpms));
}

} // namespace ad
