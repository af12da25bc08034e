/*
 * Checks which price an ad unit gets when the bundled tables, the server's table, floors, bids and
 * reported prices disagree. start() writes the tables, points the SDK at a local test server and
 * brings up the ads; the tests then read the outcome through worth(). Replies meant for the
 * opening requests have to be set before start(), which already lets a second pass for them.
 * Prices depend on the user's country, so a change of country changes them as well. Requests are
 * held back by pauses, which the tests get past by moving time forward.
 */
#include "desktop/server/Server.h"
#include "engine/base/Codecs.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSource.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthRequestController.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace engine;
using namespace testing;
using java::Arguments;
using standin::Reply;
using support::Installation;
using support::Phone;

namespace {

standin::Server& server() {
    return *standin::Server::getInstance();
}

AdWorthUtils& worth() {
    return *AdWorthUtils::getInstance();
}

/// With the ads up, and the servers that know of prices.
void start(Phone& phone) {
    // The opening of a JSON object, shared by both tables; the texts appended to it close the
    // braces.
    const std::string package = R"({"package":")" + GorvanPlatform::getPackageName() + R"(",)";
    phone.assets.write("ad_worth.json", package + R"("countries":{"DE":{"a":1,"b":2,"s1":3,"bid":4},"US":{"a":9}},
                                                     "bidder_default":{"DE":{"bid":2.5,"a":7}}})");
    phone.assets.write("ad.json", package + R"("version":"10.0.0","ad":{"platform_ids":[],"global":{},
        "banners":{"pools":{"smaato":{"preload_strategy":"Static","ad_unit_list":["s1"]}},"pages":{}},
        "interstitials":{"pools":{"pangle":{"preload_strategy":"Static","ad_unit_list":["p1","p2"]}},"pages":{}},
        "videos":{"pools":{},"pages":{}}}})");
    phone.assets.write("ad_amazon_worth.json", R"({"point":1.25})");
    Phone::configure("deployment", "ads_account_host", server().address());
    Phone::configure("deployment", "ecpm_service", server().address() + "/ecpm");
    // The addresses and the network are redirected before startSdk, so that the first requests
    // already go to the test server.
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
        // The bundled file gives a its 1. For b the server's DE price 5 beats both its ALL price 6
        // and the file's 2. A reported 0.5 beats the table's 7 for c, but the bidder's own 8 beats
        // it for bid. One prefix is stripped, so x_b finds b, while x_y_b finds nothing. The 1e300
        // does not fit a float and counts as no price.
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
        // The server gives no usable table this time and the bundled file says 2, so 5 must have
        // been saved by the first run.
        EXPECT_EQ(worth().getEcpmForAdKey("b"), 5);
    });
}

TEST(Prices, ATableOfManyMegabytesIsNotTaken) {
    Phone phone;
    // The key of 5 << 20 characters makes the reply larger than 5 MiB. It is dropped whole: b
    // keeps the bundled 2 instead of 6, and nothing is saved for later runs.
    server().answerWith("price table", Reply::text(R"({"ALL":{"b":6,")" + std::string(5 << 20, 'x') + R"(":7}})"));
    start(phone);
    EXPECT_EQ(worth().getEcpmForAdKey("b"), 2);
    EXPECT_FALSE(Settings::getInstance()->contains("ntw_3jq5_qt5"));
}

TEST(Prices, OnlyTheLastWhoWaitsHearsOfTheCountryAndOnlyOfAShortCode) {
    Phone phone;
    server().answerWith("country", Reply::text("<html>"));
    start(phone);
    std::string heard;
    worth().getCountry([&](const std::string& country) { heard += "first " + country; });
    // Outlasts the pause after the failed request, so that the next call can ask the server again.
    // That call also replaces the first callback, which is never run.
    support::skip(31);
    server().behave();
    worth().getCountry([&](const std::string& country) { heard += "second " + country; });
    support::tick(3);
    EXPECT_EQ(heard, "second DE");
}

TEST(Prices, HoweverManyAskForTheCountryItsServerHearsOneAtATimeAndHasAPauseAfterAFailure) {
    Phone phone;
    server().refuse("country");
    server().delay("country", 5);
    start(phone);
    // Looks up the country three times in each quarter of a second and returns how many requests
    // that caused. Thirty seconds make 360 lookups, which must not cause a single one during the
    // pause.
    const auto requestsWithin = [](int seconds) {
        const std::size_t before = server().requests("country").size();
        for (int frame = 0; frame < seconds * 4; ++frame) {
            for (int look = 0; look < 3; ++look)
                EXPECT_EQ(worth().getUserCountry(), "");
            support::step(0.25);
        }
        return server().requests("country").size() - before;
    };
    EXPECT_THAT(server().requests("country"), SizeIs(1));
    EXPECT_EQ(requestsWithin(30), 0u);
    EXPECT_EQ(requestsWithin(10), 1u);
    server().behave();
    support::skip(60);
    // The lookup does not wait: it returns what is known, still nothing, and sets off the request
    // whose answer is there three seconds later.
    EXPECT_EQ(worth().getUserCountry(), "");
    support::tick(3);
    EXPECT_EQ(worth().getUserCountry(), "DE");
}

TEST(Prices, TheCountryOfTheAttributionComesBeforeThatOfTheAddress) {
    Phone phone;
    server().refuse("price table");
    start(phone);
    // With the server's table refused, prices come from the bundled file, where a costs 1 in DE
    // and 9 in US. The change of country therefore shows in the price.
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
    // Forgetting earlier requests first makes the returned number cover this level start alone.
    const auto levelStartsWithReply = [](int level, const std::string& reply) {
        server().forgetRequests();
        server().behave();
        server().answerWith("floors", Reply::text(reply));
        AdWorthRequestController::getInstance()->onLevelStart(level);
        support::tick(3);
        return server().requests("floors").size();
    };
    const auto levelStarts = [&](int level, const std::string& floors) {
        return levelStartsWithReply(level, base64Encode(floors));
    };
    EXPECT_EQ(levelStarts(3, R"({"banner":1.5,"inter":4})"), 1u);
    EXPECT_EQ(worth().getEcpmForAdKey("s1"), 1.5);
    EXPECT_EQ(worth().getEcpmForAdKey("p1"), 0);
    // Asking again takes both time and progress. Level 20 comes too soon after the request at
    // level 3; once 181 seconds have passed, level 7 is only four levels on, and level 8, five on,
    // is enough.
    EXPECT_EQ(levelStarts(20, ""), 0u);
    support::skip(181);
    EXPECT_EQ(levelStarts(7, ""), 0u);
    // Only p2 has a usable price. The text for p1 and the oversized number for s1 are left out of
    // the saved floors, and p1 is then marked with -999.
    EXPECT_EQ(levelStarts(8, R"({"floor_prices":{"inters":{"p2":2,"p1":"x","s1":1e300}}})"), 1u);
    EXPECT_EQ(worth().getEcpmForAdKey("p2"), 2);
    EXPECT_EQ(worth().getEcpmForAdKey("p1"), -999);
    EXPECT_EQ(Settings::getInstance()->getString("AdWorthRequestController_SaveKey_AdEcpmMap"), R"({"p2": 2})");
    EXPECT_THAT(Settings::getInstance()->getString("ntw_3jq5_qt5"), HasSubstr(R"("p1": -999, "p2": 2)"));
    worth().refreshOnAdStrategyChanged();
    EXPECT_EQ(worth().findEcpm("p1"), std::nullopt) << "as read back";

    // The display is still reported, but at 0: neither the -999 mark nor the 3 from the bundled
    // file may reach the totals.
    worth().hasDisplayPlacement("s1", AdType_Banner_Smaato, "whatever");
    EXPECT_EQ(AdWorthDataUtils::getInstance()->getUserTotalAdWorth(), 0);
    EXPECT_THAT(phone.java.calls("sendOnAdShowEvent"), ElementsAre(Arguments{"smaato", "banner", "banner", 0.0f}));
    EXPECT_THAT(phone.java.calls("sendAdjustAdRevenue"), ElementsAre(ElementsAre(_, "smaato", "s1", "")));

    // These replies are sent without encoding, as a foreign network might answer. "Welcomed"
    // consists of valid base64 characters, so decoding alone does not expose it. The floor of p2
    // has to survive all three.
    for (int level = 20; const char* strangers : {"<html>Sign in to the hotel's network</html>", "Welcomed", "\r\n"}) {
        support::skip(181);
        EXPECT_EQ(levelStartsWithReply(level += 5, strangers), 1u);
        EXPECT_EQ(worth().getEcpmForAdKey("p2"), 2) << strangers;
    }
    support::skip(181);
    EXPECT_EQ(levelStartsWithReply(50, ""), 1u);
    // This reply, unlike the three before it, is accepted as an answer and withdraws the floor of
    // p2.
    EXPECT_EQ(worth().getEcpmForAdKey("p2"), -999);
}
