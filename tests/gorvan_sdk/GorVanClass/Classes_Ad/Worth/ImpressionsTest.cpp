/*
 * Shows ads on a simulated phone, or records impressions directly, and checks that their number
 * and worth agree wherever they are kept: in the calls made to Java, in the saved totals and in
 * the rows of ad_show. Unusable prices, full counters, restarts and kills must not upset that
 * agreement. The code under test lives in singletons, so a Phone or Installation is created before
 * they are used, and saved values are seeded before the code that reads them runs. An Installation
 * carries what was saved from one run to the next.
 */
#include "tests/support/gorvan_sdk/Impressions.h"

#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/FacebookQueue.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace engine;
using namespace testing;
using java::Arguments;
using support::AdPhone;
using support::Installation;
using support::Phone;
using support::recordImpression;

namespace {

AdWorthDataUtils& totals() {
    return *AdWorthDataUtils::getInstance();
}

} // namespace

TEST(Impressions, CarryTheirPageTheirNetworkAndWhetherTheyWereBidFor) {
    AdPhone phone;
    phone.activateEvents({"ANA_kAdShow"});
    phone.addPool("interstitials", "unity", {{"waterfall", 4}});
    phone.addBidder("videos", "bigo", "bid");
    phone.network.setDefault({.fills = true, .price = 3});
    phone.startAndLoad();
    // Only the waterfall unit gets network details, so the video's event must not inherit them
    // from the interstitial shown before it.
    AdPhone::report("nativeCallbackOnNetworkInfo", {"waterfall", "from a partner"});

    phone.interstitials().show("After", [] {});
    support::runFor(1);
    phone.network.close();
    phone.videos().showVideo("LevelFail", {}, {});
    support::runFor(1);

    EXPECT_THAT(phone.java.calls("sendOnAdShowEvent"),
                ElementsAre(Arguments{"unity", "inter", "After", 4.0f}, Arguments{"bigo", "video", "LevelFail", 3.0f}));
    // Packs three columns into one integer: type 1, worth 4 and bid 0 give 100 + 40 + 0 = 140, and
    // the video that was bid for gives 200 + 30 + 1 = 231. The digits stay apart only while worth
    // is below ten.
    const auto row = [](const std::string& platform) {
        return SQLiteManager::getInstance()->getOneLineOneInt(
            "select type * 100 + worth * 10 + bid from ad_show where platform = '" + platform + "'");
    };
    EXPECT_EQ(row("unity"), 140);
    EXPECT_EQ(row("bigo"), 231);
    const Json::Array events = support::analyticsEvents(phone, "ANA_kAdShow");
    ASSERT_THAT(events, SizeIs(2));
    EXPECT_EQ(events[0]["network_info"], "from a partner");
    EXPECT_EQ(events[1]["network_info"], "");
}

TEST(Impressions, WhatNobodyPaysEarnsNothingWhoeverNamesIt) {
    constexpr float kEndless = std::numeric_limits<float>::infinity();
    AdPhone phone;
    // A saved total of infinity has to be dropped when read, or no later sum could bring it back
    // to the 0 expected below.
    Settings::getInstance()->setFloat("adwdu_213_total", kEndless);
    phone.addPool("interstitials", "unity", {{"waterfall", 4}});
    phone.addBidder("videos", "bigo", "bid");
    phone.network.setDefault({.fills = true, .price = kEndless});
    phone.startAndLoad();
    EXPECT_FALSE(phone.videos().hasVideo("LevelFail")) << "an endless bid does not win";
    AdPhone::report("nativeCallbackOnGotRealEcpm", {"waterfall", kEndless});
    EXPECT_EQ(AdWorthUtils::getInstance()->getEcpmForAdKey("waterfall"), 4);

    // Each of the five counts as an impression but adds no worth. A test for infinity alone would
    // not do: NaN, the finite 3e38 and -999, which the price lookup returns for a withdrawn unit,
    // must be stopped too.
    for (const float price : {kEndless, -kEndless, std::nanf(""), 3e38f, -999.0f})
        recordImpression("x", AdType_Interstitial_Unity, price);
    EXPECT_EQ(totals().getUserTotalAdShow(), 5);
    EXPECT_EQ(totals().getUserTotalAdWorth(), 0);
    EXPECT_THAT(phone.java.calls("sendOnAdShowEvent"), Each(ElementsAre(_, _, _, 0.0f)));
}

TEST(Impressions, ASumMayExceedEveryPriceButIsNeverEndless) {
    Phone phone;
    // The sum for a is kept, 1500000 + 2 = 1500002, which a float holds exactly. For b, 1e300 does
    // not fit a float, so its sum starts again from 0 and ends at 2.
    Settings::getInstance()->setString("adwdu_213_adType", R"({"a":1500000,"b":1e300})");
    // The grand total is saved apart from the sums by type. It also restarts from 0 and takes both
    // additions, 2 + 2 = 4; adding up a and b instead would give 1500004.
    Settings::getInstance()->setString("adwdu_213_total", "1e300");
    for (const char* key : {"a", "b"})
        totals().addUserTotalAdWorthForAdType(key, 2);
    EXPECT_EQ(totals().getUserTotalAdWorthForAdKey("a"), 1'500'002);
    EXPECT_EQ(totals().getUserTotalAdWorthForAdKey("b"), 2);
    EXPECT_EQ(totals().getUserTotalAdWorth(), 4);
}

TEST(Impressions, WhatTheFirstWorthKeyHadGatheredMovesToTheSixthOnce) {
    const gorvan::Setting<float> first{"adwdu_213_oldTotal"};
    const gorvan::Setting<float> sixth{"adwdu_213_oldTotal7"};
    Installation app;
    // The first run moves 1234.75 and drops the fraction. The second finds 99 under the old key,
    // yet the new one must stay at 1234. As the old value is left in place, its presence cannot be
    // the sign that a move is due.
    for (const float gathered : {1234.75f, 99.0f})
        app.run([&](Phone& phone) {
            first.set(gathered);
            phone.startSdk();
            EXPECT_EQ(sixth.get(), 1234);
            EXPECT_EQ(first.get(), gathered);
        });
}

TEST(Impressions, CountsStopAtTheirEnd) {
    Phone phone;
    constexpr int kMost = std::numeric_limits<int>::max();
    // With each counter at the largest int, a plain increment would overflow, which is undefined
    // behaviour for signed numbers.
    for (const char* key : {"adwdu_213_total_adShow", "GorvanGameTotalTimeSec", "awedb_tl_2313_todayLaunchCount",
                            "awedb_tl_2313_todayLoginCount", "e"})
        Settings::getInstance()->setInt(key, kMost);
    Settings::getInstance()->setInt("awedb_tl_2313_lastDayIndex", 0);
    Settings::getInstance()->setInt("awedb_tl_2313_lastPauseTime", 0);
    Settings::getInstance()->setString("adwdu_213_adType_adShow", R"({"a":2147483647,"b":2147483647})");
    Settings::getInstance()->setString("adwedu_adshow_info_in_mins", "100_2147483647_1");
    // The event has no conditions, and its name is also the key e seeded above, which must still
    // hold the maximum at the end.
    phone.assets.write("ad_worth_event.json",
                       R"({"events":{"1":{"eventName":"e","conditions":{},"sendPlatform":{"tiktok":{"name":"e"}}}}})");
    phone.startSdk();
    for (const char* key : {"a", "b"})
        recordImpression(key, AdType_Interstitial_Admob, 1);
    support::skip(7);
    EXPECT_EQ(totals().getUserTotalAdShow(), kMost);
    EXPECT_EQ(AdWorthStatistic::getInstance()->adShow(AdShowType::Interstitial), kMost);
    EXPECT_EQ(event::AdWorthEventDataUtils::getInstance()->getTodayLoginCount(), kMost);
    EXPECT_EQ(Settings::getInstance()->getInt("e"), kMost);
}

TEST(Impressions, AKillPartsNoShowFromItsWorthAndNoQueuedEventFromItsValue) {
    Installation app;
    // Moves the kill about: run 1 passes 137 and run 22 passes 3014 % 3000 = 14. As 137 and 3000
    // share no factor, no value comes twice within 240 runs.
    for (int run = 0; run < support::longRun(15, 240); ++run)
        app.runAndKill(run * 137 % 3000, [](Phone&) {
            const auto itemsIn = [](const char* list) {
                return std::ranges::count(Settings::getInstance()->getString(list), '*');
            };
            // These checks judge what the previous run left behind when it was killed, so they
            // come before any new write. Each write adds one show worth 2, so 7 shows must come
            // with 14; the first run compares 0 with 0.
            EXPECT_EQ(totals().getUserTotalAdWorth(), 2.0f * totals().getUserTotalAdShow());
            // The three lists run in parallel. If a kill left one of them shorter, the entries
            // after it would be paired with the wrong value or name.
            EXPECT_EQ(itemsIn("eventIndexVectorSaveKey_list"), itemsIn("eventSendWorthFloatSaveKey_list"));
            EXPECT_EQ(itemsIn("eventIndexVectorSaveKey_list"), itemsIn("eventCustomEventName_list"));
            event::FacebookQueue queue;
            const auto write = [&] {
                totals().addUserTotalAdWorthForAdType("a", 2);
                queue.add("named", 0.5f);
            };
            write(); // The first one also starts services.
            // The loop has no end of its own: the kill armed here is what stops it.
            for (Installation::armKill();;)
                write();
        });
}

TEST(Impressions, AMetaBidsEncryptedPriceGoesToTheLog) {
    Phone phone;
    standin::Server& server = support::connectToStandInServer();
    phone.startSdk();
    // Both bidders get the same sealed price and both are displayed, but only one request may
    // reach the log, so the platform has to decide.
    for (const char* platform : {"facebook", "pangle"}) {
        AdBidder* bidder = AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::Video, platform, platform);
        bidder->nativeCallbackOnGotEncryptCPM("sealed");
        AdWorthUtils::getInstance()->hasDisplayPlacement(platform, bidder->getAdapter()->getAdType(), "");
    }
    support::tick(2);
    ASSERT_THAT(server.requests("encrypted CPM"), SizeIs(1));
    EXPECT_EQ(server.requests("encrypted CPM")[0].json["cpm"], "sealed");
    EXPECT_THAT(server.complaints(), IsEmpty());
}

TEST(Impressions, TheNineteenthInterstitialDecidesTheUsersLevel) {
    // Shows at priorities 0, 1 and 2, then the level they earn. The first three cases add up to 19
    // shows; the last stops at 18 and stays at level 0, although it has as many shows at priority
    // 2 as the first.
    const std::pair<std::array<int, 3>, int> cases[] = {
        {{9, 0, 10}, 3}, {{9, 5, 5}, 2}, {{10, 9, 0}, 1}, {{8, 0, 10}, 0}};
    for (const auto& [showsByPriority, level] : cases)
        Installation().run([&](Phone& phone) {
            phone.startSdk();
            // This native ad must not count as an interstitial: in the last case it would turn 18
            // into 19.
            recordImpression("house", AdType_Native_Gorvan, 0, 9);
            for (int priority = 0; priority < 3; ++priority) {
                const std::string id = std::to_string(priority);
                AdWorthStatistic::getInstance()->insertValueToMap(
                    id, {id, AdShowType::Interstitial, AdType_Interstitial_Admob, "admob", priority});
            }
            for (int priority = 0; priority < 3; ++priority)
                for (int show = 0; show < showsByPriority[priority]; ++show)
                    recordImpression(std::to_string(priority), AdType_Interstitial_Admob, 0.5, priority);
            auto* counters = event::AdWorthEventDataUtils::getInstance();
            EXPECT_EQ(counters->getUserWorthLevel(), level);
            int marks = 0;
            // Each mark present adds 1, so level 2 means that exactly two of the three were
            // written.
            for (const char* mark :
                 {"ud_key_adShowInter_total5", "ud_key_adShowInter_totalx3", "ud_key_adShowInter_totalx8"})
                marks += Settings::getInstance()->contains(mark);
            EXPECT_EQ(marks, level) << "only what is earned is written";
            // This is the number of shows at the highest priority, not the largest number: for 10,
            // 9 and 0 shows it is 0.
            EXPECT_EQ(AdWorthStatistic::getInstance()->adShow_Max(AdShowType::Interstitial, "admob"),
                      showsByPriority[2]);
            // A show at a price of 0.5 adds 500 to the second entry, so the five shows of the
            // second case give 5 and 2500. Without shows at priority 1 both entries must still be
            // there, holding 0.
            EXPECT_THAT(
                AdWorthStatistic::getInstance()->statisticMap(),
                IsSupersetOf({Pair(11201, showsByPriority[1]), Pair(21201, showsByPriority[1] * 500), Pair(12209, 1)}));
            EXPECT_THAT(counters->getAdShowInfoInMins(), Contains(Pair("inter_type", "100;206")));
            // Reading hands the collected entries over and clears them, so the second call finds
            // nothing.
            EXPECT_THAT(counters->getAdShowInfoInMins(), IsEmpty());
        });
}

TEST(Impressions, TheBooksBalanceOverAMonthOfRestartsAndKills) {
    constexpr AdType kKinds[] = {AdType_Interstitial_Admob, AdType_Video_Pangle, AdType_Banner_Smaato,
                                 AdType_Video_Applovin_MAX};
    const int days = support::longRun(6, 30);
    // Has to be a multiple of the days, because the division below drops any remainder: 150 / 6 =
    // 25 and 5010 / 30 = 167 shows a day.
    const int impressions = support::longRun(150, 5010);
    Installation app;
    Random random(7);
    std::map<AdType, double> worths;
    double total = 0;
    for (int day = 0; day < days; ++day) {
        // Shows and expected sums are made up outside the run, so nothing the app loses can
        // distort them.
        std::vector<std::pair<AdType, float>> shows;
        for (int show = 0; show < impressions / days; ++show) {
            shows.emplace_back(kKinds[random.between(0, 3)], static_cast<float>(random.between(1, 5000)) / 100);
            worths[shows.back().first] += shows.back().second;
            total += shows.back().second;
        }
        app.run([&](Phone& phone) {
            phone.startSdk();
            for (const auto& [kind, ecpm] : shows) {
                recordImpression(getAdTypeName(kind), kind, ecpm);
                support::step(2);
            }
            double firebase = 0, adjust = 0;
            for (const Arguments& call : phone.java.calls("sendOnAdShowEvent"))
                firebase += call[3].as<double>();
            // Adjust is told the revenue of a single impression, while eCPM is for a thousand:
            // 0.025 here stands for an eCPM of 25.
            for (const Arguments& call : phone.java.calls("sendAdjustAdRevenue"))
                adjust += call[0].as<double>() * 1000;
            Installation::report(Json::Array{firebase, adjust});
            // Only odd days go to the background before the run ends. On even days the totals must
            // have been saved without that.
            if (day % 2)
                GorvanSdk::getInstance()->enterBackground();
        });
        app.pass(86400);
    }

    const double rounding = total * 1e-5;
    double firebase = 0, adjust = 0;
    for (const Json& run : app.reports()) {
        firebase += run[0].asDouble();
        adjust += run[1].asDouble();
    }
    EXPECT_NEAR(firebase, total, rounding);
    // Shows of the MAX kind are not passed on to Adjust, so their share is taken off the expected
    // sum.
    EXPECT_NEAR(adjust, total - worths[AdType_Video_Applovin_MAX], rounding);
    app.run([&](Phone& phone) {
        phone.startSdk();
        auto* totals = AdWorthDataUtils::getInstance();
        EXPECT_EQ(totals->getUserTotalAdShow(), impressions);
        EXPECT_NEAR(totals->getUserTotalAdWorth(), total, rounding);
        for (const auto& [kind, sum] : worths)
            EXPECT_NEAR(totals->getUserTotalAdWorthForAdKey(getAdTypeName(kind)), sum, rounding);
        EXPECT_EQ(SQLiteManager::getInstance()->getOneLineOneInt("select count(1) from ad_show"), impressions);
        EXPECT_NEAR(SQLiteManager::getInstance()->getOneLineOneFloat("select sum(worth) from ad_show"), total,
                    rounding);
    });
}
