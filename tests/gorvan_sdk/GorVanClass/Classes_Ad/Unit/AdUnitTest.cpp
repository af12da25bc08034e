/*
 * Drives single ad units through loading, showing, timing out and failing, and checks what
 * listeners, Java and the counters learn of it. The fixture configures pools that hold the units;
 * a test takes one with unit(), calls it directly or plays the Java side with report(), and lets
 * time pass with skip() or runFor(). What a unit tells the fixture as its listener is gathered in
 * order in heard. Worth, prices, bid identifiers and the flow log sit in shared objects, so within
 * a test their expected values build on the steps before.
 */
#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/GBidRequestIdentifierGenerator.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "tests/support/gorvan_sdk/AdPhone.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace support;
using namespace testing;
using State = AdAdapter::State;

namespace {

/// Its pools are never started, so each test drives the units itself. It notes what they tell a listener.
struct AdUnit : Test, AdPhone, AdPreloadListener {
    AdUnit() {
        addPool("interstitials", "admob", {{"admob", 4}}, "Static", "Manual");
        addPool("interstitials", "unity", {{"unity", 3}}, "Static", "Manual");
        // The two units differ in their price only, which is what the test of isCanLoad()
        // compares.
        addPool("interstitials", "pangle", {{"unpriced", 0}, {"priced", 1}}, "Static", "Manual");
        addPool("interstitials", "applovin_pool", {{"max1", 1}, {"max2", 2}}, "Static", "Manual");
        // max1 is in the interstitial pool as well, so the list of pool ids has a duplicate to
        // drop.
        addPool("videos", "applovin_pool", {{"max3", 1}, {"max1", 1}}, "Static", "Manual");
        addPool("banners", "admob", {{"banner", 1}}, "Static", "Manual");
        startAds();
    }

    void onLoadSuccess(AdAdapter*) override { heard.push_back("loaded"); }
    void onLoadFail(AdAdapter*) override { heard.push_back("failed"); }
    void onLoadTimeout(AdAdapter*) override { heard.push_back("timed out"); }
    void onExpired(AdAdapter*) override { heard.push_back("expired"); }

    std::vector<std::string> heard;
};

// A running total, so later expectations in a test add to the earlier ones.
float worthSoFar() {
    return AdWorthStatistic::getInstance()->adWorth(AdShowType::Interstitial);
}

} // namespace

// Pools and bidders look up their kinds in separate tables, and a pair may be in one and not in
// the other, as gorvan and ironsource show. 999 comes back for a pair that is not found, such as
// "Admob" with a capital letter or a format of Unknown.
TEST(AdKinds, FollowFromPlatformAndFormat) {
    using enum AdShowType;
    const std::tuple<AdShowType, const char*, int, int> cases[] = {
        {Banner, "admob", 400, 414},       {Interstitial, "admob", 100, 114}, {Video, "pangle", 310, 311},
        {Interstitial, "Admob", 999, 999}, {Banner, "gorvan", 206, 999},      {Interstitial, "admob_open", 500, 999},
        {Banner, "ironsource", 999, 423},  {Video, "smaato", 999, 999},       {Video, "amazon", 999, 999},
        {Banner, "facebook", 999, 403},    {Unknown, "admob", 999, 999},
    };
    for (const auto& [format, platform, ofPool, ofBidder] : cases) {
        EXPECT_EQ(AdAdapterFactory::adTypeForPlatform(format, platform), ofPool) << platform;
        EXPECT_EQ(AdBidderFactory::adTypeForPlatform(format, platform), ofBidder) << platform;
    }
}

// Preloads and price queries share one queue and leave 0.6 s apart, while show() goes out at once.
// The times count from the start of watch(), so "a", asked for 0.3 s earlier, leaves at 0.3. The
// first request after a quiet spell waits 0.6 s too, as "e" shows.
TEST_F(AdUnit, RequestsLeaveOneAtATimeInTheOrderAsked) {
    AdPlatformUtils::preload("a");
    AdPlatformUtils::bidQueryPrice("b", 1.5f);
    runFor(0.3f);
    AdPlatformUtils::preload("c");
    AdPlatformUtils::show("d");
    expectCalls(watch(4), {{0, "show d"}, {0.3, "preload a"}, {0.9, "bidQueryPrice b 1.5"}, {1.5, "preload c"}});
    AdPlatformUtils::preload("e");
    expectCalls(watch(2), {{0.6, "preload e"}});
}

TEST_F(AdUnit, TimesOutTakesALateAdAndLetsItExpire) {
    AdAdapter& ad = unit("unity");
    // The answer after 55 s comes later than the unit is willing to wait, so the timeout is
    // reported first and the ad still arrives.
    network.setDefault({.fills = true, .delay = 55});
    ad.registOnAdLoaded("key", [this] { heard.push_back("first callback"); });
    // The key is already taken, so this callback is not added and does not replace the first.
    ad.registOnAdLoaded("key", [this] { heard.push_back("second callback"); });
    ad.preload(this);
    // The two skips enclose the timeout: after 44 s the unit is still loading, and after 46 s it
    // has given up.
    skip(44);
    EXPECT_EQ(ad.getStateString(), "Loading");
    skip(2);
    EXPECT_EQ(ad.getStateString(), "LoadFailed");
    ASSERT_TRUE(runUntil([&] { return ad.isReady(); }));

    // The wall clock is set back an hour to show that expiry does not depend on it. The ad lasts
    // 1200 s from its load: it is ready after 1199 and gone one second later.
    engine::Clock::shiftWall(-3600);
    engine::Clock::advance(1199);
    EXPECT_TRUE(ad.isReady());
    EXPECT_NEAR(ad.getRequestStartTime() + ad.getRequestTime(), engine::Clock::now(), 1) << "since 1970";
    engine::Clock::advance(1);
    EXPECT_FALSE(ad.isReady());
    EXPECT_THAT(heard, ElementsAre("timed out", "loaded", "first callback", "expired"));
}

// The listener asks for a new ad while the failure of the old request is still being reported. If
// the unit cleared its timeout after telling the listener, it would cancel that of the new
// request, and nothing would ever be heard.
TEST_F(AdUnit, ARequestMadeOnHearingOfAFailureHasItsOwnTimeout) {
    struct : AdPreloadListener {
        void onLoadFail(AdAdapter* unit) override { unit->preload(next); }
        AdPreloadListener* next;
    } impatient;
    // The second request reports to the fixture, so what is heard can only concern that one.
    impatient.next = this;
    network.setDefault({.silent = true});
    unit("unity").preload(&impatient);
    report("nativeOnAdLoadError", {"unity", true, "no fill"});
    // Long enough for one timeout after the failure, as the network stays silent.
    skip(50);
    EXPECT_THAT(heard, ElementsAre("timed out"));
}

TEST_F(AdUnit, SomeNetworksLoadOnlyWhereTheyHaveAPrice) {
    EXPECT_FALSE(unit("unpriced").isCanLoad());
    EXPECT_TRUE(unit("priced").isCanLoad());
}

// The identifier goes to the admob pool even though unity asks first, and it is used up by the
// first admob request. The second one goes out with the ad id alone.
TEST_F(AdUnit, TheBoundPoolNamesTheLastServerBidOnce) {
    AdConfig::_useSpecialBind = false;
    const std::string bid = GBidRequestIdentifierGenerator::generateIdentifier(AdShowType::Interstitial);
    for (const char* id : {"unity", "admob", "admob"})
        unit(id).preload();
    // Three queued requests need 3 * 0.6 = 1.8 s to leave.
    runFor(2);
    EXPECT_THAT(java.calls("preload"),
                ElementsAre(java::Arguments{"unity"}, java::Arguments{"admob", bid}, java::Arguments{"admob"}));
}

// Hiding a loaded banner does not use it up. Being shown, being set to Unavailable and being told
// by Java that its load no longer holds each end its readiness. It is loaded anew before each of
// these, so that every refusal has a single cause.
TEST_F(AdUnit, ABannerIsReadyFromItsLoadToItsShowWhateverItsState) {
    AdAdapter& ad = unit("banner");
    report("nativeOnAdLoaded", {"banner"});
    ad.visibleHide();
    EXPECT_TRUE(ad.isReady());
    report("nativeOnAdShow", {"banner"});
    EXPECT_FALSE(ad.isReady());
    report("nativeOnAdLoaded", {"banner"});
    ad.setState(State::Unavailable);
    EXPECT_FALSE(ad.isReady());
    report("nativeOnAdLoaded", {"banner"});
    report("nativeOnChangeLoadedState2Failed", {"banner"});
    EXPECT_FALSE(ad.isReady());
}

TEST_F(AdUnit, AnImpressionCountsOnceAtThePaidPriceIfThatComesInTime) {
    AdConfig::_mediation = "amm";
    network.setDefault({.silent = true});
    // A price that comes before any show has no impression to belong to and is ignored.
    report("nativeOnAdmobPaidEvent", {"admob", 100.f});
    report("nativeOnAdShow", {"admob"});
    skip(1);
    // This price comes one second after the show and takes the place of the configured 4.
    report("nativeOnAdmobPaidEvent", {"admob", 2.5f});
    skip(5);
    report("nativeOnAdShow", {"admob"});
    skip(5);
    EXPECT_FLOAT_EQ(worthSoFar(), 2.5f) << "the network has repeated itself";

    // A call of show() begins a new impression. Without one, the repeated report above was not
    // counted.
    unit("admob").show();
    report("nativeOnAdShow", {"admob"});
    // After 4 s the wait for a paid price is over, so the impression counts at the configured 4
    // and the 100 comes too late.
    skip(4);
    report("nativeOnAdmobPaidEvent", {"admob", 100.f});
    EXPECT_FLOAT_EQ(worthSoFar(), 2.5f + 4);

    // Unity does not wait for a paid price: its show counts at the configured 3, and the later
    // report changes nothing.
    report("nativeOnAdShow", {"unity"});
    report("nativeOnAdmobPaidEvent", {"unity", 100.f});
    EXPECT_FLOAT_EQ(worthSoFar(), 2.5f + 4 + 3);
}

// A call from Java is only queued, so the state is unchanged directly after it. The reports that
// follow let it take effect, and the one for an unknown id has none. A real price of 7 then
// replaces the configured 3.
TEST_F(AdUnit, ReportsArriveInALaterFrameAndThoseOfStrangersNowhere) {
    java::callNative("nativeOnAdLoaded", {"unity"});
    EXPECT_EQ(unit("unity").getState(), State::Inited);
    report("nativeOnAdClosed", {"stranger"});
    report("nativeCallbackOnPriceReady", {"unity", 1.f});
    report("nativeCallbackOnGotRealEcpm", {"unity", 7.f});
    EXPECT_EQ(unit("unity").getState(), State::LoadSuccessed);
    EXPECT_EQ(AdWorthUtils::getInstance()->getEcpmForAdKey("unity"), 7);
    EXPECT_EQ(java::callNative("getAppLovinPoolAdIds")->as<std::string>(), "max1,max2,max3");
}

TEST_F(AdUnit, TheFlowLogPacksItsEntriesAndStaysBounded) {
    AdFlowLogHandle& log = *AdFlowLogHandle::share(AdShowType::Interstitial);
    report("nativeOnAdStartLoading", {"priced"});
    report("nativeOnAdLoaded", {"priced"});
    log.addServerBidLossAuctionResult(&unit("unity"), 1.5f);
    // Entries are joined by asterisks, and the last number of the first two is the unit's place in
    // its pool. Reading hands the entries over, so the next read finds nothing.
    EXPECT_THAT(log.getAdFlowInfo(true), ElementsAre("4_111_1*5_111_1*SA_105_0_1.500"));
    EXPECT_THAT(log.getAdFlowInfo(false), IsEmpty());

    for (int i = 0; i < 500; ++i) {
        log.addAdStateInfo("stranger", AdType_Video_Admob, AdFlowLogState::Shown);
        log.addPoolRequestTime("admob", "priced", 3, true);
    }
    // Ten entries of ten characters, less the last asterisk, fill a string of 99. Of the 500
    // entries only six such strings are handed out. The -1 stands for a unit without a place in a
    // pool.
    EXPECT_THAT(log.getAdFlowInfo(false), AllOf(SizeIs(6), Each(AllOf(StartsWith("12_300_-1*"), SizeIs(99)))));
    // An entry takes 6 characters and the text stops growing once it has passed 1000: 167 * 6 =
    // 1002. The read empties the list, so the next one has a single pair left.
    EXPECT_THAT(log.getPoolRequestTimeInfo(),
                ElementsAre(Pair("admob", AllOf(StartsWith("1:3_1;"), SizeIs(1002))), Pair("type", "pool")));
    EXPECT_THAT(log.getPoolRequestTimeInfo(), SizeIs(1));

    // The output has an order of its own: the price with four decimals, the two lists, the text
    // and then the two whole numbers. The features go into a separate entry.
    log.addAdPoolRequestStrategy("unity", {1.5f, 2, 3, "10", {0, 2}, {2}, {0.5f, 7}});
    EXPECT_THAT(log.getAdRequestInfos(), ElementsAre(Pair("info_channel_1", "unity;1.5000;[0,2];[2];10;2;3"),
                                                     Pair("info_feature_1", "unity;[0.5,7]")));
}
