#include "desktop/server/Server.h"
#include "engine/base/Codecs.h"
#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSource.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthRequestController.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "tests/support/gorvan_sdk/Impressions.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace engine;
using namespace testing;
using java::Arguments;
using standin::Reply;
using support::Installation;
using support::Phone;
using support::recordImpression;

namespace {

standin::Server& server() {
    return *standin::Server::getInstance();
}

AdWorthUtils& worth() {
    return *AdWorthUtils::getInstance();
}

/// With the ads up, and the servers that know of prices.
void start(Phone& phone) {
    const std::string package = R"({"package":")" + GorvanPlatform::getPackageName() + R"(",)";
    phone.assets.write("ad_worth.json", package + R"("countries":{"DE":{"a":1,"b":2,"s1":3,"bid":4},"US":{"a":9}},
                                                     "bidder_default":{"DE":{"bid":2.5,"a":7}}})");
    phone.assets.write("ad.json", package + R"("version":"10.0.0","ad":{"platform_ids":[],"global":{},
        "banners":{"pools":{"smaato":{"preload_strategy":"Static","ad_unit_list":["s1"]}},"pages":{}},
        "interstitials":{"pools":{"pangle":{"preload_strategy":"Static","ad_unit_list":["p1","p2"]}},"pages":{}},
        "videos":{"pools":{},"pages":{}}}})");
    phone.assets.write("ad_amazon_worth.json", R"({"point":1.25})");
    for (const char* key : {"ads_account_host", "cpm_log_host"})
        Phone::configure("deployment", key, server().address());
    Phone::configure("deployment", "ecpm_service", server().address() + "/ecpm");
    server().takeOverNetwork();
    phone.startSdk();
    AdUtils::shared()->initWithGDPRSkip(true);
    support::runFor(1);
}

} // namespace

TEST(Prices, ComeFromTheBestSourceAndTheServersOutliveTheRun) {
    Installation app;
    app.run([](Phone& phone) {
        server().answerWith("price table", Reply::text(R"({"DE":{"b":5},"ALL":{"b":6,"c":7,"endless":1e300}})"));
        start(phone);
        EXPECT_EQ(worth().getUserCountry(), "DE");
        AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::Video, "pangle", "bid")->setStatisticPrice(8);
        worth().gotRealEcpm("c", 0.5);
        worth().gotRealEcpm("bid", 0.5);
        for (const auto& [key, ecpm] : std::map<std::string, float>{
                 {"a", 1}, {"b", 5}, {"c", 0.5}, {"bid", 8}, {"x_b", 5}, {"x_y_b", 0}, {"none", 0}, {"endless", 0}})
            EXPECT_EQ(worth().getEcpmForAdKey(key), ecpm) << key;
        EXPECT_EQ(worth().getBidderDefaultEcpm("bid"), 2.5);
        EXPECT_EQ(worth().getBidderDefaultEcpm("a"), 0) << "it is no bidder";
        EXPECT_EQ(worth().getAmazonPrice("point"), 1.25);
        EXPECT_EQ(worth().getAmazonPrice("other"), -1);
        EXPECT_THAT(server().complaints(), IsEmpty());
    });
    app.run([](Phone& phone) {
        server().refuse("country");
        server().garble("price table");
        start(phone);
        EXPECT_EQ(worth().getEcpmForAdKey("b"), 5);
    });
}

TEST(Prices, OnlyTheLastWhoWaitsHearsOfTheCountryAndOnlyOfAShortCode) {
    Phone phone;
    server().answerWith("country", Reply::text("<html>"));
    start(phone);
    std::string heard;
    worth().getCountry([&](const std::string& country) { heard += "first " + country; });
    support::tick(3);
    server().behave();
    worth().getCountry([&](const std::string& country) { heard += "second " + country; });
    support::tick(3);
    EXPECT_EQ(heard, "second DE");
}

TEST(Prices, TheCountryOfTheAttributionComesBeforeThatOfTheAddress) {
    Phone phone;
    server().refuse("price table");
    start(phone);
    EXPECT_EQ(worth().getEcpmForAdKey("a"), 1);

    const RefPtr<adsource::AdSource> source = makeRef<adsource::AdSource>();
    source->init(adsource::GoogleReferrerApi, "network", "", "", "US", 0, "", "");
    adsource::AdSourceUtils::getInstance()->debugSetAdSource(source);
    support::tick(2);
    EXPECT_EQ(worth().getUserCountry(), "US");
    EXPECT_EQ(worth().getEcpmForAdKey("a"), 9);
    EXPECT_EQ(server().requests("price table").back().json["country"], "US");
}

TEST(Prices, FloorsAreAskedForSeldomAndAWithdrawnOneEarnsNothing) {
    Phone phone;
    start(phone);
    const auto levelStarts = [](int level, const std::string& floors) {
        server().forgetRequests();
        server().behave();
        server().answerWith("floors", Reply::text(base64Encode(floors)));
        AdWorthRequestController::getInstance()->onLevelStart(level);
        support::tick(3);
        return server().requests("floors").size();
    };
    EXPECT_EQ(levelStarts(3, R"({"banner":1.5,"inter":4})"), 1u);
    EXPECT_EQ(worth().getEcpmForAdKey("s1"), 1.5);
    EXPECT_EQ(worth().getEcpmForAdKey("p1"), 0);
    EXPECT_EQ(levelStarts(20, ""), 0u);
    support::skip(181);
    EXPECT_EQ(levelStarts(7, ""), 0u);
    EXPECT_EQ(levelStarts(8, R"({"floor_prices":{"inters":{"p2":2,"p1":"x","s1":1e300}}})"), 1u);
    EXPECT_EQ(worth().getEcpmForAdKey("p2"), 2);
    EXPECT_EQ(worth().getEcpmForAdKey("p1"), -999);
    EXPECT_EQ(Settings::getInstance()->getString("AdWorthRequestController_SaveKey_AdEcpmMap"), R"({"p2": 2})");

    worth().hasDisplayPlacement("s1", AdType_Banner_Smaato, "whatever");
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdWorth(), 0);
    EXPECT_THAT(phone.java.calls("sendOnAdShowEvent"), ElementsAre(Arguments{"smaato", "banner", "banner", 0.0f}));
    EXPECT_THAT(phone.java.calls("sendAdjustAdRevenue"), ElementsAre(ElementsAre(_, "smaato", "s1", "")));
}

TEST(Impressions, AMetaBidsEncryptedPriceGoesToTheLog) {
    Phone phone;
    start(phone);
    for (const char* platform : {"facebook", "pangle"}) {
        AdBidder* bidder = AdBidderFactory::getInstance()->getOrCreateAdapter(AdShowType::Video, platform, platform);
        bidder->nativeCallbackOnGotEncryptCPM("sealed");
        worth().hasDisplayPlacement(platform, bidder->getAdapter()->getAdType(), "");
    }
    support::tick(2);
    ASSERT_THAT(server().requests("encrypted CPM"), SizeIs(1));
    EXPECT_EQ(server().requests("encrypted CPM")[0].json["cpm"], "sealed");
    EXPECT_THAT(server().complaints(), IsEmpty());
}

TEST(Impressions, TheNineteenthInterstitialDecidesTheUsersLevel) {
    const std::pair<std::array<int, 3>, int> cases[] = {
        {{9, 0, 10}, 3}, {{9, 5, 5}, 2}, {{10, 9, 0}, 1}, {{8, 0, 10}, 0}};
    for (const auto& [showsByPriority, level] : cases)
        Installation().run([&](Phone& phone) {
            phone.startSdk();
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
            EXPECT_EQ(AdWorthStatistic::getInstance()->adShow_Max(AdShowType::Interstitial, "admob"),
                      showsByPriority[2]);
            EXPECT_THAT(
                AdWorthStatistic::getInstance()->statisticMap(),
                IsSupersetOf({Pair(11201, showsByPriority[1]), Pair(21201, showsByPriority[1] * 500), Pair(12209, 1)}));
            EXPECT_THAT(counters->getAdShowInfoInMins(), Contains(Pair("inter_type", "100;206")));
            EXPECT_THAT(counters->getAdShowInfoInMins(), IsEmpty());
        });
}

TEST(Impressions, TheBooksBalanceOverAMonthOfRestartsAndKills) {
    constexpr AdType kKinds[] = {AdType_Interstitial_Admob, AdType_Video_Pangle, AdType_Banner_Smaato,
                                 AdType_Video_Applovin_MAX};
    const int days = support::longRun(6, 30);
    const int impressions = support::longRun(150, 5010);
    Installation app;
    Random random(7);
    std::map<AdType, double> worths;
    double total = 0;
    for (int day = 0; day < days; ++day) {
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
            for (const Arguments& call : phone.java.calls("sendAdjustAdRevenue"))
                adjust += call[0].as<double>() * 1000;
            Installation::report(Json::Array{firebase, adjust});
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
