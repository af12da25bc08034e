/*
 * Keeps a user's running ad totals, per ad key and overall, in memory and in the settings. The
 * constructor loads what earlier sessions saved; after that each shown ad adds its price and one
 * show, saves all four values, and passes the news on to the event counters.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"

#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;
using namespace gorvan;

namespace ad {
namespace {

const Setting<std::string> kWorths{"adwdu_213_adType", "{}"};
const Setting<float> kTotalWorth{"adwdu_213_total"};
const Setting<std::string> kShows{"adwdu_213_adType_adShow", "{}"};
const Setting<int> kTotalShows{"adwdu_213_total_adShow"};

/// Sums may exceed what anybody can have paid for one impression, but an endless one would stay so.
PriceTable storedWorths() {
    // Named so that it outlives the loop: a temporary inside the range expression could be
    // destroyed before the first pass.
    const Json stored = Json::parse(kWorths.get());
    PriceTable worths;
    for (const auto& [adKey, worth] : stored.asObject())
        worths[adKey] = std::isfinite(worth.asFloat()) ? worth.asFloat() : 0;
    return worths;
}

} // namespace

AdWorthDataUtils::AdWorthDataUtils()
    : _worths(storedWorths()), _totalWorth(kTotalWorth.get()), _totalShows(kTotalShows.get()) {
    const Json shows = Json::parse(kShows.get());
    for (const auto& [adKey, count] : shows.asObject())
        _shows[adKey] = count.asInt();
}

void AdWorthDataUtils::addUserTotalAdWorthForAdType(const std::string& adKey, float price) {
    // A key seen for the first time starts at 0. With 10 stored for the key, a price of 2.5 makes
    // 12.5, and the total grows by the same 2.5.
    _worths[adKey] += price;
    _totalWorth += price;
    increase(_shows[adKey]);
    increase(_totalShows);
    // One call writes all four, so that the sums per key and the totals are saved as one state.
    Settings::getInstance()->setTogether({kWorths.to(toText(_worths)), kTotalWorth.to(_totalWorth),
                                          kShows.to(Json(_shows).dump(Json::Layout::Spaced)),
                                          kTotalShows.to(_totalShows)});
    UnityEventManager::GetUnityEventManager()->UnityPurchaseEventCountEcpm(price);

    auto* counters = event::AdWorthEventDataUtils::getInstance();
    counters->addUserOldTotalAdWorthNum(price);
    counters->countAdshowNumForEvent();
}

} // namespace ad
