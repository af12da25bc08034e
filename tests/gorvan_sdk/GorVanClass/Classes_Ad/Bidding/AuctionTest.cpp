/*
 * Runs the auction on a simulated phone and checks which calls reach the ad networks, what the
 * bidders are told and which status is left. A table drives one whole round per row, from the
 * start to the show. The tests after it either let the simulated network answer by its settings or
 * keep it silent, so that they report prices and load results themselves and move time in chosen
 * steps. Pools, bidders and rules are added before the ads start.
 */
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidder.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdBiddingPoolAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/gorvan_sdk/AdPhone.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace support;
using namespace testing;

namespace {

// A bid of 0 keeps its bidder out of the round: in the rows that have one, it gets neither a win
// nor a loss notice.
struct AuctionCase {
    const char* name;
    float bidOfA;
    float bidOfB;
    /// Of a loaded unit; 0 without one.
    double unitPrice;
    float bound;
    /// From the auction until the show.
    std::vector<std::string> calls;
    bool success;
};

// The winner is told the best price it beat: in the first row a bids 2 and hears 1.5 from b, not 1
// from the unit. A loser hears the winning bid, the bound if that beat it, or 0 if a unit won. A
// bid equal to the bound passes, as 2 against 2 does, and the bound is not charged.
const AuctionCase kAuctions[] = {
    {"TheWinnerPaysTheSecondPrice",
     2,
     1.5,
     1,
     0,
     {"bidNotifyLoss b 2", "preload a", "bidNotifyWin a 1.5", "show a"},
     true},
    {"EqualBidsGoByTheirIds", 2, 2, 0, 0, {"bidNotifyLoss b 2", "preload a", "bidNotifyWin a 2", "show a"}, true},
    {"ALoneBidderPaysNothing", 0, 2, 0, 2, {"preload b", "bidNotifyWin b 0", "show b"}, true},
    {"AUnitBeatsTheBidders", 2, 0, 3, 0, {"bidNotifyLoss a 0", "show unit"}, true},
    {"AllLoseToTheBound", 2, 1.5, 0, 2.5, {"bidNotifyLoss a 2.5", "bidNotifyLoss b 2.5"}, false},
    {"AUnitUnderTheBoundIsNotShown", 0, 0, 1, 1.2f, {}, false},
    {"NobodyTakesPart", 0, 0, 0, 0, {}, false},
};

struct Auction : TestWithParam<AuctionCase>, AdPhone {};
struct Supply : Test, AdPhone {};

struct Bidder : Test, AdPhone {
    Bidder() {
        addBidder("interstitials", "bigo", "bid");
        addBidder("videos", "facebook", "meta");
        bidderDefaults["bid"] = 1;
        network.setDefault({.silent = true});
        // No cycle asks, so that each test can.
        java.answer("isNetworkAvailable", false);
        startAds();
    }

    void ask() {
        bidder("bid").requestPrice([this] { ++answers; }, 0);
    }

    // Counts the callbacks of requestPrice, whether a price, a refusal or a timeout set them off.
    int answers = 0;
};

} // namespace

TEST_P(Auction, RanksAndTellsEverybody) {
    const AuctionCase& auction = GetParam();
    addPool("interstitials", "unity", {{"unit", auction.unitPrice}});
    addBidder("interstitials", "bigo", "a");
    addBidder("interstitials", "inmobi", "b");
    // Both active days get the same bound, so a row holds on day 0 and on day 1 alike.
    setRules(engine::format(R"({"BoundPrice": [{"type": "ActiveDayFix", "target": {"adShowType": "INTERSTITIAL"},
                                "value": [{"activeDay": 0, "bound": %g}, {"activeDay": 1, "bound": %g}]}]})",
                            auction.bound, auction.bound));
    // The pool holds the unit even at price 0, so "preload unit" is expected in each row; only the
    // fill depends on the price.
    network.set("unit", {.fills = auction.unitPrice > 0});
    network.set("a", {.fills = true, .price = auction.bidOfA});
    network.set("b", {.fills = true, .price = auction.bidOfB});
    startAds();
    ASSERT_THAT(callsWithin(6.81), ElementsAre("preload unit", "bidQueryPrice a 0", "bidQueryPrice b 0"));

    std::vector<std::string> calls = callsWithin(3);
    EXPECT_EQ(GorvanUserData::getInstance()->getLastAdRequestStatus(AdShowType::Interstitial), auction.success);
    interstitials().show("After", [] {});
    // The win notice goes out with the show, so the calls of both stretches are joined before they
    // are compared.
    std::ranges::copy(callsWithin(0.1), std::back_inserter(calls));
    EXPECT_EQ(calls, auction.calls);
}

// The row names become test names, so they must be unique and made of letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(, Auction, ValuesIn(kAuctions), [](const auto& info) { return info.param.name; });

TEST_F(Supply, PoolLevelsTwoAndThreeAskAtLeastWhatMetasUnitsOfTheirRankAreWorth) {
    bidderDefaults = {{"P", 2}, {"Q", 4}, {"R", 6}};
    for (const auto& [id, price] : bidderDefaults)
        addBidder("interstitials", "facebook", id);
    startAds();
    const AdBiddingPool pool(
        engine::Json::parse(R"([{"adType": "AdType_Interstitial_Facebook_Bid", "pool": {"R": 9, "P": 1, "Q": 5}}])")
            .asArray());
    // The result is the larger of the bound and a bidder's default: level 2 turns 3 into Q's 4 but
    // keeps 5, level 3 turns 5 into R's 6. The pool's own values, such as 9 for R, do not come
    // out, and levels 1 and 4 keep their bound of 1.
    const std::tuple<int, float, float> cases[] = {{1, 1, 1}, {2, 3, 4}, {2, 5, 5}, {3, 5, 6}, {4, 1, 1}};
    for (const auto& [level, bound, expected] : cases) {
        const auto config =
            engine::format(R"({"AdType_Video_Bigo_Bid": [{"level": %d, "adid_type": "fixed", "adid": "X",
            "bound": {"type": "ActiveDayFix", "value": [{"activeDay": 0, "bound": %g}]}}]})",
                           level, bound);
        const AdBiddingPoolAction action(engine::Json::parse(config), pool);
        EXPECT_EQ(action.getBoundPrice(AdType_Video_Bigo_Bid, "X"), expected) << level << ' ' << bound;
    }
}

TEST_F(Bidder, TakesOnlyAPriceThatReachesItsDefault) {
    // The default of "bid" is 1 and counts as reached by an equal offer. An offer of 0.5 is valid
    // but too low, so the state goes back to INIT instead of to an error.
    const std::tuple<float, const char*, float> cases[] = {
        {-1, "REQUEST_PRICE_ERROR", 0}, {NAN, "REQUEST_PRICE_ERROR", 0}, {0.5f, "INIT", 0}, {1, "PRICE_READY", 1}};
    for (const auto& [offer, state, price] : cases) {
        ask();
        report("nativeCallbackOnPriceReady", {"bid", offer});
        EXPECT_EQ(bidder("bid").getStateString(), state) << offer;
        EXPECT_EQ(bidder("bid").getPrice(), price) << offer;
    }
    // The four offers above each answered their request, the refused ones too, which makes 4.
    ask();
    skip(200);
    EXPECT_EQ(answers, 4) << "it holds a price, so the last request is dropped";
}

TEST_F(Bidder, HangsUpOnSilenceAndStillTakesALateAnswer) {
    ask();
    skip(39);
    EXPECT_EQ(answers, 0);
    skip(2);
    EXPECT_EQ(bidder("bid").getStateString(), "HANG_UP");
    // This is 139 seconds after the request. The callback is dropped one second later, about 100
    // seconds after the hang-up.
    skip(98);
    java.forgetCalls();
    expectCalls(watch(2), {{1, "destructCallback bid"}});

    ask();
    skip(50);
    // The price comes 50 seconds after the second request, thus after its timeout. It is kept past
    // the moment when the callback would be dropped, and it does not answer the request a second
    // time.
    report("nativeCallbackOnPriceReady", {"bid", 3.f});
    skip(120);
    EXPECT_EQ(bidder("bid").getStateString(), "PRICE_READY");
    EXPECT_EQ(answers, 2);
}

TEST_F(Bidder, AnAuctionWaitsForItsWinnersLoadButNotForEver) {
    AdAuction& auction = *AdAuction::shared(AdShowType::Interstitial);
    const auto status = [] { return GorvanUserData::getInstance()->getLastAdRequestStatus(AdShowType::Interstitial); };
    report("nativeCallbackOnPriceReady", {"bid", 3.f});
    auction.doAuction();
    skip(39);
    // Doing the auction again at 39 seconds must not restart the wait: the status settles at 41
    // seconds, counted from the first call.
    auction.doAuction();
    EXPECT_EQ(status(), -1);
    skip(2);
    EXPECT_EQ(status(), 1);
    report("nativeOnAdLoaded", {"bid"});
    EXPECT_THAT(auction.getCurrentLoadedAdInfo(), ElementsAre("118_0"));

    report("nativeCallbackOnPriceReady", {"bid", 3.f});
    auction.doAuction();
    report("nativeOnAdLoadError", {"bid", false, ""});
    EXPECT_EQ(status(), 0);
}

TEST_F(Supply, AWinnerThatHasLoadedGoesBeforeADearerUnitThatCameLater) {
    addPool("interstitials", "unity", {{"unit", 9}});
    addBidder("interstitials", "bigo", "bid");
    network.set("unit", {.fills = true, .delay = 5});
    network.set("bid", {.fills = true, .price = 2});
    startAndLoad();
    EXPECT_EQ(gorvan::Setting<float>{"max_ad_request_ecpm_1"}.get(), 2);
    EXPECT_EQ(ads().getCurrentMaxReadyPrice(AdShowType::Interstitial, "After"), 2);

    // The unit at 9 arrived after the first auction and left its winner at 2 in place; only a new
    // auction counts it.
    AdAuction::shared(AdShowType::Interstitial)->doAuction();
    EXPECT_EQ(GorvanUserData::getInstance()->getLastAdPreloadSuccessEcpm(AdShowType::Interstitial), 9);
}

TEST_F(Supply, AUnitThatIsWithdrawnAfterItsLoadIsNeitherShownNorTheSecondPrice) {
    addPool("videos", "unity", {{"unit", 1}});
    addBidder("videos", "bigo", "bid");
    network.set("unit", {.fills = true});
    startAndLoad();
    AdAuction& auction = *AdAuction::shared(AdShowType::Video);
    auction.updateNewBiddables();
    EXPECT_THAT(auction.getCurrentLoadedAdInfo(), SizeIs(1));
    EXPECT_TRUE(videos().hasVideo("LevelFail"));
    // The withdrawal takes effect at once, with no further updateNewBiddables.
    AdWorthUtils::getInstance()->withdraw("unit");
    EXPECT_THAT(auction.getCurrentLoadedAdInfo(), IsEmpty());
    EXPECT_FALSE(videos().hasVideo("LevelFail"));

    network.set("bid", {.fills = true, .price = 3});
    AdPreloader::shared(AdShowType::Video)->preloadAllAd();
    // Empties the record of calls, so that the last check sees just those of the show. The bidder
    // then pays 0, not the withdrawn unit's 1.
    callsWithin(3);
    videos().showVideo("LevelFail", {}, {});
    EXPECT_THAT(callsWithin(0.1), ElementsAre("bidNotifyWin bid 0", "show bid"));
}

TEST_F(Bidder, ToleratesAStateOfAnotherRepository) {
    for (const int state : {-1, 0, 11}) {
        bidder("bid").setState(static_cast<AdBidderState>(state));
        EXPECT_EQ(bidder("bid").getStateString(), "") << state;
        EXPECT_TRUE(bidder("bid").isCanRequestPrice()) << state;
    }
}

TEST_F(Bidder, MetasPricesAreReportedAsTheNearestPoint) {
    // Only the reported price is moved to a point, and offers beyond either end take the last one:
    // 100 becomes 89.02, 0.001 becomes 0.03.
    for (const auto& [offer, point] : {std::pair{1.6f, 1.54f}, {100.f, 89.02f}, {0.001f, 0.03f}}) {
        report("nativeCallbackOnPriceReady", {"meta", offer});
        EXPECT_EQ(bidder("meta").getPrice(), offer);
        EXPECT_EQ(bidder("meta").getStatisticPrice(), point);
    }
}
