#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdAuction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using namespace testing;
using ad::AdBidderState;
using ad::AdShowType;
using standin::Reply;

namespace {

constexpr const char* kBids = "bids";

struct ServerBids : Test {
    // Members are built in the order of their declaration, so the server is connected before the
    // phone exists.
    standin::Server& server = connectToStandInServer();
    AdPhone phone;

    ServerBids() { phone.network.setDefault({.fills = true}); }
    ~ServerBids() override { EXPECT_THAT(server.complaints(), IsEmpty()); }

    /// Until the first request has been answered, and its winners have loaded.
    void start() {
        phone.startAds();
        ASSERT_TRUE(runUntil([&] { return !server.requests(kBids).empty(); }));
        runFor(3);
    }

    Json win(const std::string& adId, double price, double ratio = 1) const {
        // The client has to fill in these macros, and the notices show the values it chose. A loss
        // address for "meta" keeps all three; for other ids the cut at the last comma drops the
        // phase, which leaves for example "google=102,3.000000".
        const std::string macros = '?' + adId + "=${AUCTION_LOSS},${AUCTION_PRICE},${PHASE}";
        const std::string winMacros =
            adId == "meta" ? "?meta=${AUCTION_PRICE},${PHASE}" : "?google=${AUCTION_MIN_TO_WIN}";
        return Json::Object{{"placement_id", adId},
                            {"bid_price", price},
                            {"price_ratio", ratio},
                            {"bid_adm", "markup of " + adId},
                            {"bid_nurl", server.address() + "/notice/win" + winMacros},
                            {"bid_lurl", server.address() + "/notice/loss" +
                                             (adId == "meta" ? macros : macros.substr(0, macros.rfind(',')))}};
    }
    // Replies are used up in the order they were queued, one for each request, retries included.
    void answer(const Json::Array& results, int times = 1) {
        server.answerWith(kBids, Reply::json(Json::Object{{"results", results}}), times);
    }
    void answerNothing() { answer({}, standin::Server::kAlways); }

    std::vector<std::string> notices(const std::string& outcome) const {
        std::vector<std::string> queries;
        for (const auto& request : server.requests(outcome + " notice"))
            queries.push_back(request.query);
        return queries;
    }
    /// Whole seconds from each request to the next.
    std::vector<long> gaps() const {
        // Yields one value fewer than there are requests, and rounds so that small delays in the
        // simulation do not matter.
        const auto requests = server.requests(kBids);
        std::vector<long> seconds;
        for (std::size_t i = 1; i < requests.size(); ++i)
            seconds.push_back(std::lround(requests[i].time - requests[i - 1].time));
        return seconds;
    }
    Json lastBody() const { return server.requests(kBids).back().json; }
    static bool isFirstBidDone() {
        return ad::AdServerBidPreloader::getInstance()->isFirstServerBidAfterShowCompleted(AdShowType::Interstitial);
    }
};

} // namespace

TEST_F(ServerBids, OneRequestOffersEveryAllowedUnitAndTheStandInServerBidsForThem) {
    phone.addBidder("banners", "admob", "banner");
    phone.addBidder("videos", "admob", "video");
    phone.addBidder("videos", "facebook", "meta");
    phone.addBidder("interstitials", "amazon", "amazon");
    phone.addBidder("interstitials", "admob", "tokenless");
    phone.addBidder("interstitials", "admob", "stopped");
    // A network with empty settings does not fill, so this bidder has no token to offer. Together
    // with the unit stopped by the rule it must be missing below, which leaves two of the four
    // admob units.
    phone.network.set("tokenless", {});
    phone.setRules(R"({"StopPreload": {"adId": ["stopped"]}})");
    start();

    const auto request = server.requests(kBids).at(0);
    EXPECT_EQ(request.path, "/bids/stand-in");
    EXPECT_EQ(request.header("Content-Type"), "application/json");
    const Json& body = request.json;
    EXPECT_EQ(body["request_index"], 0);
    // The request carried 0; the stored index is already the one for the next pass.
    EXPECT_EQ(GorvanPlatform::getIntForKey("KivGoogleBidRequestIdx", 0), 1);
    const Json& google = body["google_bid_points"];
    ASSERT_THAT(google.asArray(), SizeIs(2));
    EXPECT_EQ(google[0]["imp"].dump(), R"([{"banner":{"h":50,"w":320},"tagid":"banner"}])");
    EXPECT_EQ(google[1]["ad_type"], 3);
    EXPECT_EQ(google[1]["timing"], 9);
    EXPECT_EQ(body["meta_placements"]["app_id"], "meta app");
    EXPECT_NE(body["meta_placements"]["buyer_uid"], "");
    EXPECT_EQ(body["meta_placements"]["placement_info"][0]["ad_format"], "rewarded_video");
    EXPECT_EQ(body["amazon_bid_points"][0]["slot_size"], "Interstitial");
    EXPECT_EQ(phone.bidder("amazon").getState(), AdBidderState::AD_READY);
    EXPECT_THAT(notices("loss"), SizeIs(1)) << "of the two for the video";
}

TEST_F(ServerBids, TheAuctionRanksByTheRatioAndEachSourceSendsItsOwnNotices) {
    phone.addBidder("interstitials", "admob", "google");
    phone.addBidder("interstitials", "facebook", "meta");
    // The price times the ratio decides: google's 1.5 beats meta's 2 * 0.5 = 1. In the second
    // reply meta leads with 3 against 1.25.
    answer({win("google", 1.5), win("meta", 2, 0.5)});
    answer({win("google", 1.25), win("meta", 3)});
    answerNothing();
    start();
    EXPECT_THAT(notices("loss"), ElementsAre("meta=102,1.500000,auction"));
    EXPECT_THAT(phone.java.calls("preload").at(0), Contains(java::JavaValue("markup of google")));
    EXPECT_THAT(notices("win"), IsEmpty());

    phone.interstitials().show("After", [] {});
    runFor(1);
    // The win notice waits for the show and gives meta's bid as 2, before the ratio, although that
    // is more than google's own 1.5.
    EXPECT_THAT(notices("win"), ElementsAre("google=2.000000"));
    EXPECT_EQ(lastBody()["google_bid_points"][0]["timing"], 3);
    EXPECT_EQ(phone.bidder("meta").getState(), AdBidderState::PRICE_READY) << "no auction while the unit is on screen";

    // Closing the ad ends the hold on auctions, so the prices of the second reply can now be
    // ranked. The second loss notice tells google meta's 3.
    phone.network.close();
    ad::AdAuction::shared(AdShowType::Interstitial)->doAuction();
    skip(10, 0.1f);
    EXPECT_EQ(notices("loss").at(1), "google=102,3.000000");
    phone.interstitials().show("After", [] {});
    runFor(1);
    EXPECT_EQ(notices("win").at(1), "meta=3.000000,auction");
    EXPECT_THAT(phone.java.calls("notifyAddRequestTiming"), Contains(java::Arguments{"meta", 1}).Times(1));
}

TEST_F(ServerBids, ATokenThatNeverComesHoldsUpNoPassForLong) {
    phone.addBidder("interstitials", "admob", "google");
    phone.addBidder("interstitials", "admob", "mute");
    phone.network.set("mute", {.silent = true});
    answerNothing();
    start();
    skip(60, 0.05f);
    EXPECT_THAT(server.requests(kBids), SizeIs(Ge(2)));
    EXPECT_EQ(lastBody()["google_bid_points"].asArray().size(), 1u);
}

TEST_F(ServerBids, ALateTokenServesTheNextPassInWhichAllOthersAreAskedToo) {
    phone.addBidder("interstitials", "admob", "late");
    phone.addBidder("interstitials", "admob", "prompt");
    // The token takes 11 seconds and misses the first request. It is kept for the second, which
    // uses it up, so the third goes without "late" again and the pattern repeats.
    phone.network.set("late", {.fills = true, .delay = 11});
    answerNothing();
    start();
    skip(130, 0.05f);
    std::vector<std::string> offers;
    for (const auto& request : server.requests(kBids)) {
        offers.emplace_back();
        for (const Json& point : request.json["google_bid_points"].asArray())
            offers.back() += point["imp"][0]["tagid"].asString() + ' ';
    }
    // Cuts off further requests; if there were fewer than four, the empty strings added here would
    // fail the match.
    offers.resize(4);
    EXPECT_THAT(offers, ElementsAre("prompt ", "late prompt ", "prompt ", "late prompt "));
}

TEST_F(ServerBids, ASecondWinBeforeTheAuctionReplacesTheFirst) {
    phone.addBidder("interstitials", "admob", "google");
    Json::Object second = win("google", 2.5).asObject();
    second["bid_adm"] = "better markup";
    second["bid_nurl"] = server.address() + "/notice/win?second=${AUCTION_MIN_TO_WIN}";
    // Both wins sit in one reply for the same placement. The later one replaces price, markup and
    // notice address together, and the first is no rival to it: the minimum to win is 0, not 1.5.
    answer({win("google", 1.5), second});
    answerNothing();
    start();
    EXPECT_EQ(phone.bidder("google").getPrice(), 2.5f);
    EXPECT_THAT(phone.java.calls("preload").at(0), Contains(java::JavaValue("better markup")));
    phone.interstitials().show("After", [] {});
    runFor(1);
    EXPECT_THAT(notices("win"), ElementsAre("second=0.000000"));
}

TEST_F(ServerBids, AnAdIsBookedAtWhatItWasBoughtFor) {
    phone.addBidder("interstitials", "admob", "google");
    // A lost result for the same placement must not undo the win before it. The ad is bought for
    // 5, the bidder then holds 0.5 from the next reply, and the worth booked for the impression is
    // still 5.
    answer({win("google", 5), Json::Object{{"placement_id", "google"}, {"bid_price", 0.25}, {"status", "lose"}}});
    answer({win("google", 0.5)}, standin::Server::kAlways);
    start();
    ad::AdConfig::_mediation = "amm"; // Its impressions wait for the network's own price.
    phone.interstitials().show("After", [] {});
    runFor(5);
    EXPECT_EQ(phone.bidder("google").getStatisticPrice(), 0.5f) << "the next bid has come meanwhile";
    EXPECT_EQ(ad::AdWorthStatistic::getInstance()->adWorth_All(), 5);
}

TEST_F(ServerBids, WhatIsSentAsADateFollowsTheDevicesClock) {
    phone.activateEvents({"RequestTime"});
    phone.addBidder("interstitials", "admob", "google");
    phone.addPool("interstitials", "unity", {{"waterfall", 4}});
    answerNothing();
    start();
    // Moves the wall clock on by one day of 86400 seconds. A time taken from an unshifted clock
    // would miss the tolerance by far, while the 21 seconds allow for the time skipped after the
    // request.
    Clock::shiftWall(86400);
    // Without this, the first RequestTime event found below would date from before the shift.
    phone.java.forgetCalls();
    ad::AdPreloader::shared(AdShowType::Interstitial)->preloadAllAd();
    skip(21, 0.05f);
    const Json body = lastBody();
    EXPECT_NEAR(body["timestamp"].asDouble(), Clock::now(), 21);
    EXPECT_NEAR(body["google_bid_points"][0]["timestamp_gen"].asDouble(), Clock::now(), 21);
    const Json::Array times = analyticsEvents(phone, "RequestTime");
    ASSERT_THAT(times, Not(IsEmpty()));
    EXPECT_NEAR(std::stod(times[0]["kivctm_time_req_start"].asString()), Clock::now(), 22);
}

TEST_F(ServerBids, AVideoStartsTheCountOfItsRequestsAnew) {
    phone.addBidder("videos", "admob", "google video");
    phone.addBidder("interstitials", "admob", "google");
    // The server sells nothing here, so the pool's unit provides the video to show.
    phone.addPool("videos", "unity", {{"waterfall", 4}});
    answerNothing();
    start();
    skip(21, 0.05f);
    const auto areRepeated = [&] {
        std::vector<bool> repeated;
        for (const Json& point : lastBody()["google_bid_points"].asArray())
            repeated.push_back(point["repeated_request"].asBool());
        return repeated;
    };
    EXPECT_THAT(areRepeated(), ElementsAre(true, true));
    // One of the two flags goes back to false and the other stays true, so the count is not shared
    // by the whole request.
    phone.videos().showVideo("LevelFail", {}, {});
    skip(21, 0.05f);
    EXPECT_THAT(areRepeated(), ElementsAre(true, false));
}

TEST_F(ServerBids, TheCycleCountsItsRequestsAndStartsAnewAfterAnInterstitial) {
    phone.addBidder("interstitials", "admob", "google");
    phone.addPool("interstitials", "unity", {{"waterfall", 4}});
    answerNothing();
    start();
    // With the 3 seconds of start() this is 48 seconds after the first request, and passes have
    // gone out at 0, 20 and 40.
    skip(45, 0.05f);
    EXPECT_EQ(lastBody()["timing_type"], 2);
    EXPECT_EQ(lastBody()["google_bid_points"][0]["timing"], 10);
    EXPECT_EQ(lastBody()["google_bid_points"][0]["repeated_request"], true);
    EXPECT_EQ(lastBody()["inter_price"], 4);
    EXPECT_EQ(lastBody()["inter_platform"], "unity");

    // Holds back the next reply for 3 seconds, so that the first bid after the show can be seen
    // open after 1 second and done after 4.
    server.delay(kBids, 3, 1);
    phone.interstitials().show("After", [] {});
    runFor(1);
    EXPECT_EQ(lastBody()["timing_type"], 0);
    EXPECT_EQ(lastBody()["google_bid_points"][0]["repeated_request"], false);
    EXPECT_FALSE(isFirstBidDone());
    runFor(3);
    EXPECT_TRUE(isFirstBidDone());
    skip(21, 0.05f);
    // The show at 48 seconds causes a request 8 seconds after the one at 40. The next follows
    // after 23: 3 seconds for the delayed reply and 20 for the cycle, which counts from the answer
    // and not from the request.
    EXPECT_THAT(gaps(), ElementsAre(20, 20, 8, 23));
}

TEST_F(ServerBids, AWinnerWhoseAdNeverComesIsGivenUpAfterThirtySecondsAndBidsAgainLater) {
    phone.addBidder("interstitials", "admob", "google");
    answer({win("google", 2)});
    answerNothing();
    // The delay leaves time to silence the network after the token has been given but before the
    // winner starts to load.
    server.delay(kBids, 1, 1);
    phone.startAds();
    ASSERT_TRUE(runUntil([&] { return !server.requests(kBids).empty(); }));
    phone.network.setDefault({.silent = true});
    ASSERT_TRUE(runUntil([&] { return phone.bidder("google").getState() == AdBidderState::PRELOADING_AD; }));

    // Coarse steps would blur the limit: the load is still running at 29.5 seconds and given up at
    // 30.5.
    skip(29.5, 0.1f);
    EXPECT_EQ(phone.bidder("google").getState(), AdBidderState::PRELOADING_AD);
    skip(1, 0.1f);
    EXPECT_EQ(phone.bidder("google").getState(), AdBidderState::HANG_UP);

    phone.network.setDefault({.fills = true});
    // Now 128.5 seconds after the load began. The network would fill again, but the bidder is
    // asked only in a pass after this point, within the next 25 seconds.
    skip(98, 0.5f);
    EXPECT_THAT(server.requests(kBids), SizeIs(1)) << "it sits the passes out while a late ad would be taken";
    skip(25, 0.5f);
    EXPECT_THAT(server.requests(kBids), SizeIs(2));
}

TEST_F(ServerBids, AFailingRequestIsSentSixTimesAndThenTheCycleGoesOn) {
    phone.addBidder("interstitials", "admob", "google");
    // Six failures in a row, three refused and three answered with status 500, are treated alike.
    // The waits double from 2 to 32, and the seventh request comes 20 seconds after the last
    // failure as a new pass.
    server.refuse(kBids, 3);
    server.refuse(kBids, 3, 500);
    start();
    skip(85, 0.05f);
    EXPECT_THAT(gaps(), ElementsAre(2, 4, 8, 16, 32, 20));
    // A retry repeats the body unchanged, so the index grows once per pass and is 1 after seven
    // requests.
    EXPECT_EQ(server.requests(kBids).at(5).body, server.requests(kBids).at(0).body);
    EXPECT_EQ(lastBody()["request_index"], 1);
}

TEST_F(ServerBids, ABadReplyCostsOnePassAndNoMore) {
    // An opened result for the right placement; each reply built on it closes the JSON itself, so
    // one detail at a time is wrong.
    const std::string result = R"({"results":[{"placement_id":"google",)";
    const Reply replies[] = {
        Reply::text("\x1F\x8B<html>"),
        Reply::text(std::string(100'000, '[')),
        Reply::text(R"({"results":{"placement_id":"google"}})"),
        Reply::text(R"({"results":[5,null,{"placement_id":7},{"placement_id":"foreign","bid_price":9}]})"),
        Reply::text(result + R"("status":"maybe","bid_price":9}]})"),
        Reply::text(result + R"("status":"lose","bid_price":9}]})"),
        Reply::text(result + R"("status":"no_fill"}]})"),
        Reply::text(result + R"("bid_price":1e300}]})"),
        Reply::text(result + R"("bid_price":-9}]})"),
        Reply::text(result + R"("bid_price":9}]})" + std::string(5 << 20, ' ')),
        {.body = result + R"("bid_price":9}]})", .delay = 15},
    };
    phone.addBidder("interstitials", "admob", "google");
    for (const Reply& reply : replies)
        server.answerWith(kBids, reply, 1);
    // Once this empty answer is used up, the server's own bids take over and the pass after it can
    // win.
    answer({});
    start();
    // The last two fail on their way, so one pass and its retries take them and the empty answer.
    const std::size_t count = std::size(replies) + 1;
    // The bidder has to stay in INIT through all 12 queued replies; the loop ends with the 13th
    // request, or after 400 seconds.
    for (int second = 0; second < 400 && server.requests(kBids).size() <= count; ++second) {
        ASSERT_EQ(phone.bidder("google").getState(), AdBidderState::INIT) << server.requests(kBids).size();
        step(1);
    }
    runFor(3);
    // Nine replies cost one pass each, with the indexes 0 to 8. The pass with index 9 takes the
    // last three, so the 13th request has index 12 - 2 = 10.
    EXPECT_EQ(lastBody()["request_index"], count - 2);
    EXPECT_EQ(phone.bidder("google").getState(), AdBidderState::AD_READY);
}

TEST_F(ServerBids, APassThatPostsNothingLeavesNothingBehindAndKeepsNobodyWaiting) {
    phone.addBidder("interstitials", "admob", "google");
    phone.network.setDefault({.fills = true, .delay = 2});
    answerNothing();
    start();

    // A failed show opens the wait for a first bid again. Tokens take 2 seconds, so the network is
    // gone before one can arrive, and the wait must still end without a request.
    ad::AdServerBidPreloader::getInstance()->notifyAdShowFailed(AdShowType::Interstitial);
    EXPECT_FALSE(isFirstBidDone());
    phone.java.answer("isNetworkAvailable", false);
    runFor(3);
    EXPECT_TRUE(isFirstBidDone());
    EXPECT_THAT(server.requests(kBids), SizeIs(1));

    phone.java.answer("isNetworkAvailable", true);
    phone.network.setDefault({.fills = true, .doubled = true});
    skip(70, 0.1f);
    EXPECT_THAT(server.requests(kBids), SizeIs(3)) << "a token that comes twice costs one pass";
    // One point in each request shows that neither the pass without a post nor the doubled token
    // left a second entry for the unit.
    for (const auto& request : server.requests(kBids))
        EXPECT_THAT(request.json["google_bid_points"].asArray(), SizeIs(1));
}

TEST_F(ServerBids, WithoutTheCheckTemplateNobodyIsAskedOrWaitedFor) {
    Phone::configure("deployment", "bid_check_template", "");
    phone.addBidder("interstitials", "admob", "google");
    phone.startAds();
    // start() cannot be used here, as it waits for a request and fails without one.
    skip(60);
    EXPECT_THAT(phone.java.calls("notifyAddRequestTiming"), IsEmpty());
    EXPECT_TRUE(isFirstBidDone());
}
