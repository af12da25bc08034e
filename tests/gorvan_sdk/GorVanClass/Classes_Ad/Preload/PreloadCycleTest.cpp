/*
 * Checks which ad requests are made, in what order and at what second, when pools and bidders load
 * after the start. A test describes pools, bidders and the behaviour of each network, starts the
 * ads and compares the recorded calls with a table or a short list. The tables drive two
 * parameterised suites, one for the order of layers within a pool and one for the order of pools,
 * bidders and auction. Single tests cover retries, waiting limits, bans, shared ids and reporting.
 * Everything has to be set up before the ads start, because the first requests go out between five
 * and six seconds later.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace support;
using namespace testing;

namespace {

// One row of a table. The name is at once the strategy or preload type to configure and the name
// of the test, and the calls are the complete expected list with their seconds.
struct Cycle {
    const char* name;
    std::vector<AdPhone::Call> calls;
};

const auto kNamed = [](const auto& info) { return std::string(info.param.name); };

// Of seven layers, those up to u4 fill.
const Cycle kStrategies[] = {
    {"Static", {{5.6, "preload u3"}, {6.2, "preload u4"}, {6.8, "preload u5"}}},
    {"Binary", {{5.6, "preload u3"}, {6.2, "preload u4"}, {6.8, "preload u5"}}},
    {"Grouping", {{5.6, "preload u6"}, {6.2, "preload u1"}}},
    {"Combination", {{5.6, "preload u6"}, {6.2, "preload u2"}, {6.8, "preload u4"}, {7.5, "preload u5"}}},
    {"Misspelt", {}},
};

// The pool "admob" fills at once with an ad worth 2, the pool "unity" is refused after 3 s; "first" bids 3 after 1 s,
// "second" 4 at once.
const Cycle kVariants[] = {
    {"parallel",
     {{5.6, "preload admob"},
      {6.2, "preload unity"},
      {6.8, "bidQueryPrice first 0"},
      {7.4, "bidQueryPrice second 0"},
      {7.8, "bidNotifyLoss first 4"},
      {8.4, "preload second"}}},
    {"serial",
     {{5.6, "preload admob"},
      {6.2, "preload unity"},
      {9.9, "bidQueryPrice first 0"},
      {10.5, "bidQueryPrice second 0"},
      {11, "bidNotifyLoss first 4"},
      {11.6, "preload second"}}},
    {"parallel_and_auction_by_admob",
     {{5.6, "preload admob"},
      {6.2, "preload unity"},
      {6.8, "bidQueryPrice first 0"},
      {7.4, "bidQueryPrice second 0"},
      {8, "preload second"},
      {9.9, "preload first"}}},
    {"two_round",
     {{5.6, "preload admob"},
      {6.2, "preload unity"},
      {6.8, "bidQueryPrice first 0"},
      {10.6, "bidQueryPrice second 3"},
      {10.6, "bidNotifyLoss first 4"},
      {11.2, "preload second"}}},
};

struct PoolPass : TestWithParam<Cycle>, AdPhone {};
struct VariantCycle : TestWithParam<Cycle>, AdPhone {};
struct PreloadCycle : Test, AdPhone {};

} // namespace

// Each network answers twice, so a second answer taken for that of the next layer would skip a
// step and change the list of calls.
TEST_P(PoolPass, KeepsItsStrategysOrderThoughEveryAnswerComesTwice) {
    Units units;
    for (int layer = 0; layer < 7; ++layer) {
        units.emplace_back("u" + std::to_string(layer), layer + 1);
        network.set(units.back().first, {.fills = layer <= 4, .doubled = true});
    }
    addPool("interstitials", "admob", units, GetParam().name);
    setRules(R"({"SetPiece": {"value": [7, 2, 1]}, "CombinationStrategy": [
        {"subStrategy": "reduce", "start_layer": "top", "step_reduce": 4},
        {"subStrategy": "binary", "bottom": "reduce_success_layer", "top": "last_fail_reduce_layer"}]})");
    // Pools and rules have to be complete before this call, which starts the clock that the
    // expected seconds refer to.
    startAds();
    expectCalls(watch(12), GetParam().calls);
}

INSTANTIATE_TEST_SUITE_P(, PoolPass, ValuesIn(kStrategies), kNamed);

TEST_P(VariantCycle, OrdersPoolsBiddersAndAuction) {
    global["preload_type"] = GetParam().name;
    addPool("videos", "admob", {{"admob", 2}});
    addPool("videos", "unity", {{"unity", 1}});
    addBidder("videos", "bigo", "first");
    addBidder("videos", "ironsource", "second");
    network.set("admob", {.fills = true});
    network.set("unity", {.delay = 3});
    network.set("first", {.fills = true, .price = 3, .delay = 1});
    network.set("second", {.fills = true, .price = 4});
    startAds();
    expectCalls(watch(14), GetParam().calls);
}

TEST_P(VariantCycle, ComesToAnAuctionWithNothingButOneBidderAndAPoolThatNeverStarts) {
    global["preload_type"] = GetParam().name;
    // A "Manual" pool is not requested here, so it also brings no result. An order that waited for
    // one, as "serial" does for its pools, would never reach the auction.
    addPool("videos", "unity", {{"unity", 1}}, "Static", "Manual");
    addBidder("videos", "bigo", "bid");
    network.setDefault({.fills = true, .price = 3});
    startAds();
    EXPECT_THAT(callsWithin(10), ElementsAre("bidQueryPrice bid 0", "preload bid"));
}

TEST_P(VariantCycle, LoadsTheAdmobPoolBesideAServerBidder) {
    global["preload_type"] = GetParam().name;
    addPool("videos", "admob", {{"admob", 1}});
    // The price of an admob bidder does not come through bidQueryPrice, so the pool's request is
    // the only call expected.
    addBidder("videos", "admob", "bid");
    startAds();
    EXPECT_THAT(callsWithin(10), ElementsAre("preload admob"));
}

TEST_P(VariantCycle, GoesOnWithLittleMemoryOnlyInTheTwoPlainOrders) {
    const std::string type = GetParam().name;
    global["preload_type"] = type;
    addPool("videos", "unity", {{"unity", 1}});
    java.answer("getAvailableMemory", 100);
    startAds();
    skip(10, 0.5f);
    // The comparison turns the bool into a count: exactly one preload for "parallel" and "serial",
    // and none for the other two.
    EXPECT_EQ(java.calls("preload").size(), type == "parallel" || type == "serial");
}

INSTANTIATE_TEST_SUITE_P(, VariantCycle, ValuesIn(kVariants), kNamed);

TEST_F(PreloadCycle, ADynamicPoolClimbsTheFloorsThatTheWorkerHasPlanned) {
    Units units;
    for (int layer = 0; layer < 12; ++layer)
        units.emplace_back("u" + std::to_string(layer), layer + 1);
    addPool("interstitials", "admob", units, "Dynamic");
    network.setDefault({.fills = true, .doubled = true});
    // The plan is prepared before the start, since the Dynamic pool takes its floors from it.
    StrategyConfigUtils::getInstance()->initConfigFile();
    startAds();
    const std::vector<Call> calls = watch(12);

    const auto floors = AdFlowLogHandle::share(AdShowType::Interstitial)->getAdPlatformRequestInfo("admob").floors;
    ASSERT_THAT(floors, SizeIs(7));
    // A floor is an index into `units`, so positions in the plan are translated before they are
    // compared. As every layer fills, the search over seven positions goes up: (0+6)/2 = 3,
    // (4+6)/2 = 5, then 6.
    const auto request = [&](int position) { return "preload " + units.at(floors[position]).first; };
    expectCalls(calls, {{5.6, request(3)}, {6.2, request(5)}, {6.8, request(6)}});
}

TEST_F(PreloadCycle, WithoutANetworkItIsTriedOnceMoreAfterThreeMinutes) {
    addPool("videos", "unity", {{"v", 1}});
    // This answer is not changed later, so the single retry goes out although there is still no
    // network.
    java.answer("isNetworkAvailable", false);
    startAds();
    skip(100);
    EXPECT_FALSE(videos().hasVideo("LevelFail"));
    // 184 seconds have now passed. The first attempt comes after about five, so three minutes more
    // end just beyond this point.
    skip(84);
    EXPECT_THAT(java.calls("preload"), IsEmpty());
    skip(300);
    EXPECT_THAT(java.calls("preload"), SizeIs(1));
}

TEST_F(PreloadCycle, PoolsThatShareAnAdIdAllHearHowItsLoadEnds) {
    for (const char* pool : {"admob", "unity"})
        addPool("videos", pool, {{"shared", 1}});
    ctrl["level"] = 5;
    startAds();
    skip(10, 0.5f);
    // The filling case stands last because a loaded ad is not asked for again, which would leave
    // the later cases without a request.
    const std::pair<java::AdBehaviour, const char*> cases[] = {
        {{.delay = 2}, "0"}, {{.silent = true}, "0"}, {{.fills = true, .delay = 2}, "1"}};
    for (const auto& [behaviour, results] : cases) {
        network.setDefault(behaviour);
        ads().preloadAllAdWithPageCheckFalse();
        // The silent case ends only by a time limit, so the wait has to be longer than that limit.
        skip(50, 0.5f);
        for (const char* pool : {"admob", "unity"}) {
            EXPECT_TRUE(AdPreloader::shared(AdShowType::Video)->isPoolPreloadFinished(pool)) << pool;
            // The results hold one character for each layer asked, "1" for a fill and "0" for
            // none. Only one load runs for the shared id, yet both pools must have it on record.
            EXPECT_EQ(AdFlowLogHandle::share(AdShowType::Video)->getAdPlatformRequestInfo(pool).results, results);
        }
    }
}

TEST_F(PreloadCycle, TheConfigurationNamesThePlatformsOfTheSecondRound) {
    global["preload_type"] = "two_round";
    // The list replaces the usual split, so "ironsource" now bids in the first round. It does not
    // fill, which leaves the pool's price of 1 as the one that the second round has to beat. The
    // blank entry has no effect.
    global["second_round_platforms"] = engine::Json::Array{"bigo", "", "inmobi"};
    addPool("videos", "unity", {{"unity", 1}});
    network.set("unity", {.fills = true});
    for (const char* platform : {"bigo", "inmobi", "ironsource"})
        addBidder("videos", platform, platform);
    startAds();
    EXPECT_THAT(callsWithin(12), ElementsAre("preload unity", "bidQueryPrice ironsource 0", "bidQueryPrice bigo 1",
                                             "bidQueryPrice inmobi 1"));
}

TEST_F(PreloadCycle, TheSecondRoundWaitsHalfAMinuteAtMostForTheServersBids) {
    // The bids come later than the half minute under test, so it is the limit, and not an answer,
    // that opens the second round.
    connectToStandInServer().delay("bids", 50);
    global["preload_type"] = "two_round";
    addBidder("videos", "admob", "server");
    addBidder("videos", "ironsource", "second");
    network.set("server", {.fills = true});
    startAds();
    // The first round begins after about five seconds, so its thirty seconds end near 35, between
    // the looks at 33 and 38.
    skip(33, 0.5f);
    EXPECT_THAT(java.calls("bidQueryPrice"), IsEmpty());
    skip(5, 0.5f);
    EXPECT_THAT(java.calls("bidQueryPrice"), SizeIs(1));
}

TEST_F(PreloadCycle, TheBoundPoolLoadsOnlyForThoseWhoDrewTheSpecialBind) {
    configure("s2s_bidding", "bind_special_waterfall_ratio", "0");
    addPool("videos", "admob_bidding_bind", {{"bound", 1}}, "Static", "ADMOB_SPECIAL_BIND");
    startAds();
    EXPECT_THAT(callsWithin(7), IsEmpty());
    // With a ratio of 0 nobody is drawn, so the flag is set by hand and a new pass is asked for.
    AdConfig::_useSpecialBind = true;
    AdPreloader::shared(AdShowType::Video)->preloadAllAd();
    EXPECT_THAT(callsWithin(1), ElementsAre("preload bound"));
}

TEST_F(PreloadCycle, LeavesOutWhatTheRulesStop) {
    addPool("videos", "unity", {{"v", 1}});
    addBidder("interstitials", "bigo", "stopped");
    addBidder("interstitials", "inmobi", "free");
    // The bidder "stopped" falls to its id and the "unity" pool to its format, which leaves one
    // call.
    setRules(R"({"StopPreload": {"adId": ["stopped"], "adType": [], "adShowType": ["VIDEO"]}})");
    startAds();
    EXPECT_THAT(callsWithin(8), ElementsAre("bidQueryPrice free 0"));
}

TEST_F(PreloadCycle, ReportsEachPassAndAsksForNothingThatIsLoaded) {
    activateEvents({"Ad_Request_Start", "RequestTime", "CurrentAdPoolInfo"});
    addPool("videos", "unity", {{"v0", 1}, {"v1", 2.5}, {"v2", 3}});
    ctrl["level"] = 5;
    network.set("v1", {.fills = true, .delay = 2});
    network.set("v2", {.silent = true});
    startAds();
    skip(60, 0.1f);
    // Reads the newest event of that name at the moment of the call, so at least one must have
    // been reported. The names have to be activated before the start.
    const auto last = [&](const char* name) { return analyticsEvents(*this, name).back(); };
    // Layer 1 fills after its 2 seconds. Layer 2 stays silent and is given up after about 45,
    // which is why the test skips 60. The middle layer, (0+2)/2 = 1, was asked first.
    EXPECT_THAT(last("RequestTime")["kivctm_unity"].asString(), MatchesRegex("1:[23]_1;2:4[56]_0;"));
    EXPECT_EQ(last("CurrentAdPoolInfo")["kivctm_ad_info_0"], "305;v1;2.50");
    EXPECT_EQ(AdFlowLogHandle::share(AdShowType::Video)->getAdPlatformRequestInfo("unity").results, "10");

    java.forgetCalls();
    ads().preloadAllAdWithPageCheckFalse();
    EXPECT_EQ(last("Ad_Request_Start")["kivctm_loaded_ad_0"], "305_1,");
    EXPECT_THAT(last("Ad_Request_Start")["kivctm_other_idx"].asString(), StartsWith("2_2_"));
    // The second request comes while the first pass is still waiting for v2, so v2 is asked for
    // once and the loaded v1 not at all.
    ads().preloadAllAdWithPageCheckFalse();
    EXPECT_THAT(callsWithin(3), ElementsAre("preload v2"));
}
