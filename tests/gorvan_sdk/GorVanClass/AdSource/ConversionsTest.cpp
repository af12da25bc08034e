/*
 * Checks the conversion and campaign requests sent to the ad services, the results handed back,
 * and what is saved until a send succeeds. First opens and other Google events go out directly
 * with an optional callback, or through AdSourceUtils when they serve as an install source, while
 * UnityEventManager keeps launches and revenue in Settings and sends them from there. Nothing goes
 * out before the advertising ids are stored, and campaign events also need an attribution to
 * "unityads", so tests set these up first. Replies arrive only as tick or skip moves time on.
 */
#include "engine/base/Clock.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/GoogleConversions.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using adsource::AdSourceUtils;
using standin::Reply;
using standin::Request;
using standin::Server;
using support::Installation;
using support::Phone;

namespace {

// The two logs have different formats. Launches are timestamps, each ended by a "*", as in
// "1750075200*", while revenue is a JSON array of pairs of time and value, as in [[100,0.5]].
constexpr const char* kSessionLog = "UnityEventsSaveKey_SessionTsLog";
constexpr const char* kRevenueLog = "UnityEventsSaveKey_AdRevenueTsLog";

Settings& settings() {
    return *Settings::getInstance();
}

UnityEventManager& campaign() {
    return *UnityEventManager::GetUnityEventManager();
}

// Both settings get the same value, so an "A" in a query does not tell which of the two it was
// read from.
void giveAdvertisingIds() {
    settings().setString("adsource_idfa", "A");
    settings().setString("adsource_idfa_real", "A");
}

/// As our own server tells it.
void attributeTo(const std::string& channel) {
    // The ids must be stored before callS2SApi, which asks nothing without them. In a campaign
    // event the columns come back as campaign_id "K&x=1", gamer_id "R", game_id "G" and install_ts
    // 50, with the "&" of the campaign escaped.
    giveAdvertisingIds();
    Server::getInstance()->answerWith("install match", Reply::ok(Json::Array{channel, "s", "K&x=1", "R", "G", "50"}));
    AdSourceUtils::getInstance()->callS2SApi();
    support::tick(4);
}

std::vector<std::string> takeQueries(const std::string& route) {
    Server& server = *Server::getInstance();
    std::vector<std::string> queries;
    for (const Request& request : server.requests(route)) {
        EXPECT_THAT(request.complaints, IsEmpty());
        queries.push_back(request.query);
    }
    // Forgets what was recorded so that the next call returns only newer queries. No route is
    // named here, so anything needed from another route should be read first.
    server.forgetRequests();
    return queries;
}

struct Conversions : Test {
    Phone phone;
    Server& server = support::connectToStandInServer();
    /// Each as "type channel/subchannel/material/country/price error".
    std::vector<std::string> results;

    // The callback writes into the fixture, which must therefore outlive any request still under
    // way. The event is turned into text at once and its pointer is not kept. Type 0 stands for a
    // credited campaign, 1 for none and 2 for an error.
    AdMobResultCallback noteResult() {
        return [this](const AdMobResponseEvent* event) {
            results.push_back((std::ostringstream()
                               << event->GetResultType() << ' ' << event->GetChannel() << '/' << event->GetSubchannel()
                               << '/' << event->GetMaterial() << '/' << event->GetCountry() << '/' << event->GetPrice()
                               << ' ' << event->GetErrorMsg())
                                  .str());
        };
    }

    // Sends one first open and insists on exactly one result, which may not come before the call
    // has returned. A failed EXPECT does not stop the helper, so at(0) is used: it throws on an
    // empty list where an index would read past the end.
    std::string firstOpen() {
        results.clear();
        SendFirstOpenEvent("t", "l", noteResult());
        EXPECT_THAT(results, IsEmpty()) << "never inside the call";
        support::tick(5);
        EXPECT_THAT(results, SizeIs(1));
        return results.at(0);
    }
};

} // namespace

TEST_F(Conversions, WaitForTheAdvertisingIdAndKeepTheirOwnCallbacksWhenTheyOverlap) {
    phone.java.answer("getAppVersion", 40);
    server.answerWith("time by IP", Reply::text(R"({"client_ip":"ip","unixtime":100})"));
    const std::string longName = "a&b=c #\n" + std::string(500, 'x');
    // Four events overlap while there is no advertising id, so all of them have to wait and each
    // must keep its own parameters and callback. The token is already encoded and must go out
    // unchanged, while the custom name is escaped and must not be shortened.
    SendFirstOpenEvent("stored%20encoded=", "l", noteResult());
    SendGoogleEventInAppPurchase("t", "l", nullptr, 1.5f);
    SendCustomEvent("t", "l", longName, nullptr);
    SendGoogleEvent("t", "l", nullptr, SESSION_START);
    support::skip(5);
    EXPECT_THAT(server.requests(), IsEmpty());

    giveAdvertisingIds();
    support::skip(5);
    const std::string account = "dev_token=stored%20encoded=&link_id=l";
    const std::string device = "&rdid=A&id_type=advertisingid&lat=0&app_version=40&os_version=" +
                               std::to_string(GorvanPlatform::getAndroidAPIVersion()) +
                               "&sdk_version=40&timestamp=100.123456";
    // The waiting events leave in the order they were made. The time by IP supplies the 100 before
    // the point of the timestamp, and only the purchase carries a value, written with four
    // decimals.
    EXPECT_THAT(takeQueries("conversion"),
                ElementsAre(account + "&app_event_type=first_open" + device,
                            account + "&app_event_type=in_app_purchase" + device + "&value=1.5000&currency_code=USD",
                            account + "&&app_event_type=custom&app_event_name=a%26b=c%20%23%0A" +
                                std::string(500, 'x') + device,
                            account + "&app_event_type=session_start" + device));
    // Just the first call passed a callback, so the three with nullptr add no result.
    EXPECT_THAT(results, ElementsAre("1 ////0 "));
}

TEST_F(Conversions, EveryReplyEndsInOneResult) {
    giveAdvertisingIds();
    const auto credited = [](const std::string& name) {
        return R"({"ad_events":[{"external_customer_id":12345678901,"campaign_name":")" + name + R"("}]})";
    };
    // Country and price are read out of the campaign name. In the first case the price is 1.5
    // times 2, which is 3, and the customer id is too big for 32 bits. A price of "no" counts as
    // 0. The third name lacks its last part: it is still credited, but without id, country or
    // price. A list without events means "not attributed" only if the reply says so and reports no
    // errors.
    const std::pair<std::string, std::string> cases[] = {
        {credited("x美国__b_c@1.5@_d&2&_e_f_g_h"), "0 GoogleS2S/x美国__b_c@1.5@_d&2&_e_f_g_h/12345678901/US/3 "},
        {credited("x捷克_b_c@no@_d&2&_e_f_g_h"), "0 GoogleS2S/x捷克_b_c@no@_d&2&_e_f_g_h/12345678901/CS/0 "},
        {credited("x美国_b_c@1.5@_d&2&_e_f_g"), "0 GoogleS2S/x美国_b_c@1.5@_d&2&_e_f_g///0 "},
        {credited(""), "2 ////0 [err 2]:"},
        {R"({"ad_events":[],"attributed":false})", "1 ////0 "},
        {R"({"ad_events":[1]})", R"(2 ////0 [err 1]:{"ad_events":[1]})"},
        {"<html>\xFF", "2 ////0 [err 3]: no Response data"},
        {R"({"ad_events":[]})", R"(2 ////0 [err 6]:{"ad_events":[]})"},
        {R"({"ad_events":[],"attributed":false,"errors":[1]})",
         R"(2 ////0 [err 6]:{"ad_events":[],"attributed":false,"errors":[1]})"},
        {"[]", "2 ////0 [err 7]:[]"},
    };
    for (const auto& [body, result] : cases) {
        server.answerWith("conversion", Reply::text(body), 1);
        EXPECT_EQ(firstOpen(), result);
    }
    // The status decides here: a 403 becomes error 4, with the body as its text.
    server.answerWith("conversion", Reply{403, "no"}, 1);
    EXPECT_EQ(firstOpen(), "2 ////0 [err 4]:no");

    // Five million characters are too many for a time reply, so the time is taken from the other
    // server and the first open still succeeds. The saved log must stay short and not take in the
    // huge address.
    server.answerWith("time by IP", Reply::text(R"({"unixtime":1,"client_ip":")" + std::string(5'000'000, '1') + "\"}"),
                      1);
    EXPECT_EQ(firstOpen(), "1 ////0 ");
    EXPECT_LT(settings().getString("onGotIPAndServerTime_KivANAEventLog").size(), 50u)
        << "the other server has told it";

    // With the time by IP garbled, the gateway's time has to show in the request, and 17500752 are
    // the first digits of 1750075200. The garbling stays in force, so once the gateway is garbled
    // too no time is left, which gives error 5.
    server.garble("time by IP");
    EXPECT_EQ(firstOpen(), "1 ////0 ");
    EXPECT_THAT(server.requests("conversion").back().parameter("timestamp"), StartsWith("17500752"));
    server.garble("gateway time");
    EXPECT_EQ(firstOpen(), "2 ////0 [err 5]: ip time");
}

TEST_F(Conversions, TheFirstOpenIsTriedAgainAndOutranksEverySource) {
    Phone::configure("gs2s", "isRequestGoogleS2S", "true");
    attributeTo("vungle");
    // Two calls in a row must lead to one request at most. The first try is refused, the second
    // brings the campaign, and the third finds the source finished, hence 1, 2 and 2.
    const auto ask = [&] {
        AdSourceUtils::getInstance()->callGoogleS2SAPI();
        AdSourceUtils::getInstance()->callGoogleS2SAPI();
        support::tick(5);
        return server.requests("conversion").size();
    };
    server.refuse("conversion", 1);
    server.answerWith("conversion", Reply::text(R"({"ad_events":[{"campaign_name":"c"}]})"));
    for (std::size_t tries : {1, 2, 2})
        EXPECT_EQ(ask(), tries);
    EXPECT_EQ(AdSourceUtils::getInstance()->getCurrentChannel(), "GoogleS2S");
    EXPECT_TRUE(adsource::AdSourceData::getInstance()->isSourceRequestFinished(adsource::GoogleS2SApi));
    // The match from "vungle" is outranked by the new source and has to be withdrawn once.
    EXPECT_THAT(server.requests("ignore match"), SizeIs(1));
}

TEST_F(Conversions, ConsentAsksForTheFirstOpenAgain) {
    Phone::configure("gs2s", "isRequestGoogleS2S", "true");
    giveAdvertisingIds();
    server.refuse("conversion", 1);
    AdSourceUtils::getInstance()->requestAllSource();
    support::tick(5);
    EXPECT_THAT(server.requests("conversion"), SizeIs(1));
    // The first request failed, so the source is still open, and the consent callback alone has to
    // start another try.
    ad::AdConfig::updateGDPRConsentCallBack();
    support::tick(5);
    EXPECT_THAT(server.requests("conversion"), SizeIs(2));
}

TEST_F(Conversions, AFailingFirstOpenIsGivenUpForThisRun) {
    Phone::configure("gs2s", "isRequestGoogleS2S", "true");
    giveAdvertisingIds();
    server.refuse("conversion");
    for (int round = 0; round < 6; ++round) {
        AdSourceUtils::getInstance()->callGoogleS2SAPI();
        support::tick(5);
    }
    // Six rounds are refused, but only four requests go out: after the fourth failure the run
    // stops trying.
    EXPECT_THAT(server.requests("conversion"), SizeIs(4));
}

TEST_F(Conversions, WithoutHostsNothingIsSentOrKept) {
    // Only the two ad services lose their hosts. The install match still reaches its own server,
    // so the attribution to "unityads" works and cannot be the reason why nothing is sent or
    // saved.
    Phone::configure("deployment", "google_ads_host", "");
    Phone::configure("deployment", "unity_ads_host", "");
    EXPECT_THAT(firstOpen(), StartsWith("2 "));
    attributeTo("unityads");
    campaign().UnityPurchaseEventCountEcpm(5);
    campaign().scanUnityEventRevenue();
    support::skip(10);
    for (const char* route : {"time by IP", "conversion", "campaign event"})
        EXPECT_THAT(server.requests(route), IsEmpty());
    for (const char* key : {kSessionLog, kRevenueLog, "UnityEventsSaveKey_AdRevenueEcmpCount"})
        EXPECT_FALSE(settings().contains(key)) << key;
}

TEST_F(Conversions, TheWaiterGivesUpAndTheIdDoesNotSilenceTheLevel) {
    auto* waiter = IDFATool::getInstance();
    phone.java.answer("getReferrerMaxLevel", -5);
    waiter->getIdfa([&](const std::string& id) { results.push_back("early " + id); });
    support::skip(35);
    // The ids come after the polling has ended, so nobody notices them and the first callback
    // stays unanswered.
    giveAdvertisingIds();
    support::skip(3);
    EXPECT_THAT(results, IsEmpty()) << "thirty polls are all";

    // Without the real id a new wait begins, which also serves the callback left over from the
    // first one, so "early A" comes before "late A". The id arriving ends that wait but must not
    // end the one for the level.
    settings().remove("adsource_idfa_real");
    waiter->getIdfa([&](const std::string& id) { results.push_back("late " + id); });
    waiter->getReferrerMaxLevel([&](int level) { results.push_back(std::to_string(level)); });
    giveAdvertisingIds();
    support::skip(8);
    EXPECT_THAT(results, ElementsAre("early A", "late A"));
    support::skip(4);
    // A negative level is polled for a while and then reported as -1, not as the -5 that Java
    // gave. A level of 0 is valid and is answered within the call, with no time passing in
    // between.
    phone.java.answer("getReferrerMaxLevel", 0);
    waiter->getReferrerMaxLevel([&](int level) { results.push_back(std::to_string(level)); });
    EXPECT_THAT(results, ElementsAre("early A", "late A", "-1", "0"));
}

TEST_F(Conversions, RevenueGoesEveryFiveMinutesOldestFirstAndOneAtATime) {
    attributeTo("unityads");
    takeQueries("campaign event");
    server.refuse("campaign event");
    campaign().scanUnityEventRevenue();
    campaign().UnityPurchaseEventCountEcpm(2.5f);
    support::skip(10);
    // The second amount comes after the first was logged and has to wait for the next interval. At
    // 10 + 280 = 290 seconds the log still holds one entry; the next 30 seconds pass the 300 and
    // add the other.
    campaign().UnityPurchaseEventCountEcpm(0.01f);
    support::skip(280, 4);
    EXPECT_THAT(Json::parse(settings().getString(kRevenueLog)).asArray(), SizeIs(1));
    support::skip(30);
    // While sending fails, the oldest entry is tried again and again and the newer one waits
    // behind it. The value is the amount divided by 1000, so 2.5 becomes 0.0025.
    EXPECT_THAT(takeQueries("campaign event"),
                AllOf(SizeIs(Gt(60)), Each(HasSubstr("&event=ad_revenue&value=0.0025&currency=USD&ts="))));

    server.behave();
    // Slow replies show that the second entry is not sent before the first is confirmed. Confirmed
    // entries leave the log, which ends as an empty array.
    server.delay("campaign event", 10);
    support::skip(40);
    EXPECT_THAT(takeQueries("campaign event"), ElementsAre(HasSubstr("value=0.0025&"), HasSubstr("value=1e-05&")));
    EXPECT_EQ(settings().getString(kRevenueLog), "[]");
}

TEST_F(Conversions, RevenueDoesNotWaitForADateThatTheClockOnceShowed) {
    attributeTo("unityads");
    takeQueries("campaign event");
    // Stores a last time 30 days ahead, as after a clock that was wrong and has been put right.
    // Subtracting it from the present gives a negative age, and waiting for that to reach five
    // minutes would hold revenue back for a month.
    settings().setInt("UnityEventsSaveKey_AdRevenueOldTime", static_cast<int>(Clock::now()) + 30 * 86400);
    campaign().scanUnityEventRevenue();
    campaign().UnityPurchaseEventCountEcpm(2.5f);
    support::skip(10);
    EXPECT_THAT(takeQueries("campaign event"), ElementsAre(HasSubstr("value=0.0025&")));
}

TEST_F(Conversions, AnotherChannelsRevenueIsDropped) {
    attributeTo("vungle");
    takeQueries("campaign event");
    campaign().scanUnityEventRevenue();
    campaign().UnityPurchaseEventCountEcpm(2.5f);
    support::skip(10);
    EXPECT_THAT(takeQueries("campaign event"), IsEmpty());
    // The collected amount is set back to zero without becoming a log entry, so it cannot be sent
    // later under another attribution.
    EXPECT_EQ(settings().getFloat("UnityEventsSaveKey_AdRevenueEcmpCount"), 0);
    EXPECT_FALSE(settings().contains(kRevenueLog));
}

TEST(ConversionsOverRuns, ALaunchIsKeptUntilItIsConfirmed) {
    Server::getInstance();
    Installation app;
    app.run([](Phone&) {
        support::connectToStandInServer().refuse("campaign event");
        attributeTo("unityads");
        EXPECT_THAT(takeQueries("campaign event"),
                    ElementsAre("aid=A&tracking_enabled=1&campaign_id=K%26x=1&game_id=G&platform=android&store_id=" +
                                GorvanPlatform::getPackageName() +
                                "&event=session&ts=1750075200&install_ts=50&was_conversion_attributed=1&gamer_id=R"));
        // The launch event was refused, so the first scan sends it again. The second scan comes
        // while that request is still out and must not send a duplicate.
        for (int scan = 0; scan < 2; ++scan)
            campaign().scanUnityEventLogSend();
        support::tick(5);
        EXPECT_THAT(takeQueries("campaign event"), SizeIs(1)) << "again after a failure, but not while under way";
        // Reading the log back and saving it must not add the launch a second time.
        campaign().readUnityEventRecordSession();
        campaign().saveUnityEventRecordSession();
        EXPECT_EQ(settings().getString(kSessionLog), "1750075200*");
        // Mixes an empty and an unreadable entry into both logs for the next run. Only the good
        // ones may be sent: the old launch and the 0.5 of time 100, which is already a final value
        // and is not divided again.
        settings().setString(kSessionLog, "1750075200**junk*");
        settings().setString(kRevenueLog, "[[0,1],\"junk\",[100,0.5]]");
    });
    app.pass(100);
    app.run([](Phone& phone) {
        support::connectToStandInServer();
        phone.startSdk();
        phone.leaveFor(1);
        support::skip(10);
        // The new launch is 100 seconds after the old one, which gives 1750075300. Launches and
        // revenue are sent independently, so their order is left open.
        EXPECT_THAT(takeQueries("campaign event"),
                    UnorderedElementsAre(HasSubstr("session&ts=1750075300&"), HasSubstr("session&ts=1750075200&"),
                                         HasSubstr("value=0.5&currency=USD&ts=100&")));
        EXPECT_EQ(settings().getString(kSessionLog), "");
    });
}

TEST(ConversionsOverRuns, ALaunchAfterJanuary2038KeepsItsTime) {
    Server::getInstance();
    Installation app;
    // Moves the clock to 2200000000, which is above 2147483647, the largest signed 32-bit number,
    // so a time kept in an int would not survive.
    app.pass(2'200'000'000 - app.wallSeconds());
    app.run([](Phone&) {
        support::connectToStandInServer().refuse("campaign event");
        attributeTo("unityads");
        EXPECT_EQ(settings().getString(kSessionLog), "2200000000*");
    });
    app.run([](Phone&) {
        support::connectToStandInServer();
        // This run makes no attribution of its own and relies on what the first one stored. The
        // event must carry the time of the old launch.
        campaign().scanUnityEventLogSend();
        support::tick(5);
        EXPECT_THAT(takeQueries("campaign event"), ElementsAre(HasSubstr("&ts=2200000000&")));
        EXPECT_EQ(settings().getString(kSessionLog), "");
    });
}

TEST(AnalyticsRoutes, ComplainOfWhatBreaksTheirContracts) {
    using enum standin::Method;
    // Each request breaks one rule of its route, and the second column is a part of the complaint
    // expected for it. This tests the server that the other tests rely on to notice malformed
    // requests.
    const std::tuple<Request, std::string> cases[] = {
        {{Post, "/token", {}, R"({"timestamp":"1","user_id":"u","validation":"0"})"}, "validation is wrong"},
        {{Post, "/v2/entries:write", {}, R"({"entries":[{"jsonPayload":{"n":1}}]})"}, R"("n" is no text)"},
        {{Get, R"(/adtrack/www/wwwroot/gateway.php?act=114&data=[{"ia":"a","pn":"p"}]&test=1)", {}, ""},
         R"("ud" is missing)"},
        {{Get, R"(/remain/www/wwwroot/gateway.php?act=307&data=[{"i":[1,""],"p":"p"}]&test=1)", {}, ""}, "columns"},
        {{Post, "/pagead/conversion/app/1.0?app_event_type=in_app_purchase", {}, ""}, R"("value" is missing)"},
        {{Get, "/v1/events?event=session&x=1", {}, ""}, R"("x" does not belong)"},
    };
    Server& server = *Server::getInstance();
    for (const auto& [request, complaint] : cases) {
        // Clears the earlier complaints, so that one left over from the previous case cannot
        // satisfy this check.
        server.forgetRequests();
        server.answer(request);
        EXPECT_THAT(server.complaints(), Contains(HasSubstr(complaint)));
    }
    EXPECT_EQ(server.answer(std::get<Request>(cases[1])).status, 401) << "it has no token";
}
