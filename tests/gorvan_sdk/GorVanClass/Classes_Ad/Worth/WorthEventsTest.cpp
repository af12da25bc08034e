#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tests/support/gorvan_sdk/Impressions.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace ad::event;
using namespace engine;
using namespace testing;
using java::Arguments;
using support::Installation;
using support::Phone;
using support::recordImpression;

namespace {

// The members go in as they are, between the braces of "events", so the caller supplies the
// commas. An empty string gives a valid table without events.
void writeEvents(Phone& phone, const std::string& events) {
    phone.assets.write("ad_worth_event.json", R"({"events":{)" + events + "}}");
}

/// An event that tells TikTok its name, which is the shortest way out.
std::string named(const std::string& name, const std::string& members) {
    // Rises with every call, so that events joined in one table get different keys.
    static int number = 0;
    // The members follow a comma, so at least one is needed to keep the JSON valid; an event with
    // nothing to say still passes something like "x":0.
    return format(R"("%d":{"eventName":"%s","sendPlatform":{"tiktok":{"name":"%s"}},%s})", ++number, name.c_str(),
                  name.c_str(), members.c_str());
}

// Forgets the recorded calls after reading them, so that a second use covers just what was sent
// since the first.
std::vector<std::string> takeSentNames(Phone& phone) {
    std::vector<std::string> names;
    for (const Arguments& call : phone.java.calls("sendTiktokEvent"))
        names.push_back(call[0].as<std::string>());
    phone.java.forgetCalls();
    return names;
}

// Plays the end of a successful hot update that names this one file. It writes nothing, so the new
// content must already be in the assets.
void announcePatch(const std::string& file) {
    QZHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers({.success = true, .updatedFiles = {file}});
}

/// Reports how many first logins the start has told of.
void startForFirstLogins(Phone& phone) {
    writeEvents(phone, named("morning", R"("conditions":{},"sendingTime":["dayFirstLogin"])"));
    phone.startSdk();
    support::skip(7);
    // The right number depends on which run this is, so it is reported here and the calling test
    // compares the whole series.
    Installation::report(takeSentNames(phone).size());
}

} // namespace

TEST(WorthEvents, GoOutAtTheirMomentsAndOnlyWithNetwork) {
    Phone phone;
    // The unknown moment "misspelt" must not keep "start" from going out. "too early", "unbuilt"
    // and "bare" may not turn up in the exact lists below.
    writeEvents(
        phone,
        named("start", R"("conditions":{},"sendingTime":["gameStart","misspelt"])") + ',' +
            named("morning", R"("conditions":{},"sendingTime":["dayFirstLogin"])") + ',' +
            named("daily", R"("conditions":{"onlyOnceADay":{}})") + ',' +
            named("spaced", R"("conditions":{},"minContinuousSendingInterval":600)") + ',' +
            named("twice", R"("conditions":{"daySendLimit":{"timeType":"UTC","daySendTimesLimit":{"0":2,"1":1}}})") +
            ',' + named("too early", R"("conditions":{"or":{"costRecovery":{},"firstDayPlayTimeOver20":{}}})") + ',' +
            named("unbuilt", R"("conditions":{},"init":{"default":{}})") + ',' + named("bare", R"("x":0)"));
    phone.startSdk();
    // Contains leaves room for other events of the start. "morning" has to be among them, as the
    // next list has no place for it.
    EXPECT_THAT(takeSentNames(phone), Contains("start").Times(1));
    support::skip(500);
    // In 500 seconds "spaced" fits once because its interval is 600, and "twice" uses up the 2
    // that its limit gives for day "0".
    EXPECT_THAT(takeSentNames(phone), UnorderedElementsAre("daily", "spaced", "twice", "twice"));

    // The network goes before the day changes, so whatever the new day makes due meets a phone
    // that is offline.
    phone.java.answer("isNetworkAvailable", false);
    phone.leaveFor(86400);
    support::skip(30);
    EXPECT_THAT(takeSentNames(phone), IsEmpty());
    phone.java.answer("isNetworkAvailable", true);
    support::skip(30);
    // What was held back goes out once the network returns. "twice" comes a single time now, since
    // its limit for day "1" is 1.
    EXPECT_THAT(takeSentNames(phone), UnorderedElementsAre("morning", "daily", "spaced", "twice"));
}

TEST(WorthEvents, ADaysFirstLoginIsOneEvenAfterAKill) {
    Installation app;
    // The pause follows the run, so the 86400 lies between the second and the third: the third run
    // is the first on a new day and reports 1, while the others after the first find their day
    // already told.
    for (const int secondsUntilNextRun : {60, 86400, 60, 60})
        app.run(startForFirstLogins), app.pass(secondsUntilNextRun);
    EXPECT_THAT(app.reports(), ElementsAre(1, 0, 1, 0));
}

TEST(WorthEvents, ADaysFirstLoginWaitsForTheNetworkAndIsToldOnce) {
    // Some seconds with or without network; then a day passes, or the clock is set to the day before the first launch.
    enum Moment { Online, Offline, NextDay, DayBeforeTheFirst };
    // Each row is one run of the same installation, so a row depends on those before it. The third
    // ends offline on a new day and tells nothing; the fourth then tells that login as soon as it
    // is online.
    const struct {
        std::vector<Moment> run;
        int told;
    } runs[] = {
        {{Offline}, 0},
        {{Offline, Online, Online}, 1},
        {{Online, NextDay, Offline}, 0},
        {{Online}, 1},
        {{Offline, NextDay, Offline, Online}, 1},
        {{Offline, NextDay, Online, NextDay, Online}, 2},
        {{Online, DayBeforeTheFirst, Online, Online}, 1},
    };
    Installation app;
    // Taken before the first run, so that the last row can put the clock exactly one day before
    // it, however many days the rows between have used.
    const double firstLaunch = app.wallSeconds();
    for (const auto& [run, told] : runs) {
        app.run([&](Phone& phone) {
            writeEvents(phone, named("morning", R"("conditions":{},"sendingTime":["dayFirstLogin"])"));
            // Set before the start, because the start may already ask for the network. The loop
            // then gives the same answer again for the first moment.
            phone.java.answer("isNetworkAvailable", run.front() == Online);
            phone.startSdk();
            for (const Moment moment : run) {
                if (moment == NextDay)
                    Clock::advance(86400);
                else if (moment == DayBeforeTheFirst)
                    Clock::shiftWall(firstLaunch - 86400 - Clock::wallSeconds());
                else
                    phone.java.answer("isNetworkAvailable", moment == Online), support::skip(7);
            }
            // Counted over the whole run: in the sixth row two days begin and both are told while
            // online, which makes 2. In the last row the day before the first launch counts as a
            // new one, but once.
            EXPECT_THAT(takeSentNames(phone), SizeIs(told));
        });
    }
}

TEST(WorthEvents, AnUpdateNeitherLosesNorRepeatsADaysFirstLogin) {
    Installation app;
    // Two pairs of runs on one day. The first run of a pair leaves the older settings behind, and
    // the second has to make sense of them.
    for (const bool wasOffline : {false, true}) {
        app.run([&](Phone& phone) {
            startForFirstLogins(phone);
            // What the earlier version leaves behind on the day of the first launch.
            Settings::getInstance()->remove("AWE_told_first_login_day");
            // With day 0 noted as untold the next run must still tell it, which is the final 1
            // below. Without the note the day counts as told, which is the 0 in second place.
            if (wasOffline)
                Settings::getInstance()->setInt("AWE_untold_first_login_day", 0);
        });
        app.run(startForFirstLogins);
    }
    EXPECT_THAT(app.reports(), ElementsAre(1, 0, 0, 1));
}

TEST(WorthEvents, DoNotWaitForADateThatTheClockOnceShowed) {
    Phone phone;
    // A last send 30 days ahead, as if the clock had once been wrong. The key ends in the event's
    // own key, 700, and must be stored before the start.
    GorvanPlatform::setIntForKey("qz_awe_lastsendtime_700", static_cast<int>(Clock::now()) + 30 * 86400);
    writeEvents(phone, R"("700":{"sendPlatform":{"tiktok":{"name":"late"}},"minContinuousSendingInterval":600,
                                 "conditions":{"onlyOnceADay":{}}})");
    phone.startSdk();
    support::skip(60);
    // Waiting for the stored time plus 600 seconds would take a month; the event has to go out
    // within the minute, and once.
    EXPECT_THAT(takeSentNames(phone), ElementsAre("late"));
}

TEST(WorthEvents, OneSendReachesEveryPlatformAndThenMovesTheCounters) {
    Phone phone;
    writeEvents(phone, R"("1":{"conditions":{"worthInterval":{"key":3,"relp":"GE","value":0.5}},"sendPlatform":{
        "firebase":{"name":"Worth${LvAvgEcpm}_${other}","send":"interval"},
        "facebook":{"idx":8,"send":"normal"},
        "facebookCustom":{"name":"Custom${day4WorthLevel}${","send":"fixed","value":2.7},
        "dynamicFacebookCustom":{"baseName":"FACEBOOK_","ecpmField":"maxAdRequestEcpm","send":"x100",
                                 "thresholds":[{"min":0.5,"suffix":"IAA_EVENT"},3,{"min":1,"suffix":"unreached"}]},
        "googleARO":{"send":"multiple","value":2},
        "adJust":{"name":"known","send":"sumPortion"},
        "dynamicAdjustCustom":{"baseName":"un","ecpmField":"x","thresholds":[{"min":-1,"suffix":"known"}]},
        "customInt":{"pos":30,"value":4},
        "worthUpdate":{"key":3,"update":"minusInterval","value":0.5},
        "timeUpdate":{"key":1,"update":"addInterval","value":30}}})");
    // Just "known" has a token. The dynamic Adjust event below is built as "un" plus "known",
    // finds none and so must not add a second Adjust call.
    phone.assets.write("adjust_name_token_map.json", R"({"known":"token"})");
    phone.startSdk();
    auto& counters = *AdWorthEventDataUtils::getInstance();
    counters.setMaxAdRequestEcpm(AdShowType::Interstitial, 1);
    counters.setV3SendedWorthLevel(3, 0.5);
    // 0.9 and 874.1 per thousand shows make 875, or 0.875 dollars. The expected values below
    // derive from this sum.
    recordImpression("inter", AdType_Interstitial_Admob, 0.9f);
    recordImpression("video", AdType_Video_Admob, 874.1f);
    phone.java.forgetCalls();

    support::skip(4);
    // The closed placeholder is replaced while the unfinished "${" at the end stays as it is. The
    // fixed value 2.7 arrives as 2.
    EXPECT_THAT(phone.java.calls("logFacebookCustomEvent"),
                ElementsAre(Arguments{"CustomDay4_Value0_5${", 2.0f, "{}"}));
    EXPECT_THAT(phone.java.calls("sendFacebookIAAEvent"), IsEmpty()) << "Facebook gets one a tick";
    support::skip(30);
    // The x100 form of 0.875 dollars.
    EXPECT_THAT(phone.java.calls("sendFacebookIAAEvent"), ElementsAre(Arguments{87.5f}));
    EXPECT_THAT(phone.java.calls("EventUserAdWorthEventAllIn1"), ElementsAre(Arguments{8, 0.875f}));
    // 0.875 times the multiple 2 is 1.75 dollars, passed on as 1750 per thousand.
    EXPECT_THAT(phone.java.calls("sendOnAdShowEvent"), ElementsAre(Arguments{"admob", "banner", "level_end", 1750.0f}));
    // The portion equals 0.875 / 7, a first day's share of the week.
    EXPECT_THAT(phone.java.calls("sendAdjustAWEEvent"), ElementsAre(Arguments{"token", 0.125f}));
    EXPECT_THAT(
        phone.java.calls("SendGoogleAnalyticsEventLog"),
        Contains(ElementsAre("Worth09_09", Property(&java::JavaValue::as<std::string>, HasSubstr(R"("value":0.5)")))));
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(30), 4);
    EXPECT_EQ(gtuser2::GTUser::getInstance()->getCustomInt(25), 875);
    // The event takes its interval of 0.5 dollars off the counter: 875 - 500 leaves 375 unsent.
    // Key 3 is stored under the suffix 4.
    EXPECT_EQ(Settings::getInstance()->getFloat("adwdu_213_oldTotal4"), 375);
    // The 30 of "addInterval" are minutes, kept as 1800 seconds.
    EXPECT_EQ(Settings::getInstance()->getInt("oldInGameTotalTimeName2"), 1800);
}

TEST(WorthEvents, ConversionsGoToGoogleAdsAndTheCountersCanStartFromNothing) {
    Phone phone;
    standin::Server& server = support::connectToStandInServer();
    Settings::getInstance()->setString("adsource_idfa", "A");
    Settings::getInstance()->setString("adsource_idfa_real", "A");
    writeEvents(phone, R"("1":{"conditions":{},"sendingTime":["interShow"],"sendPlatform":{
        "googles2s":"ADD_TO_CART","googleCustom":"raw${x}","googlePurchase":0.25,
        "tiktok":{"name":"all","send":"normal"},
        "worthUpdate":{"key":2,"update":"zero"},"timeUpdate":{"key":0,"update":"totalPlayTime"}}})");
    phone.startSdk();
    recordImpression("inter", AdType_Interstitial_Admob, 500);
    support::skip(61);
    // Drops the requests of the start and the impression, so that the conversions below can come
    // from the explicit send alone.
    server.forgetRequests();

    AdWorthEventUtils::getInstance()->sendWithInterAdShow();
    support::skip(5);
    const auto asks = [](const char* text) { return Field(&standin::Request::query, HasSubstr(text)); };
    // The first name is put in lower case. The custom name keeps its placeholder, merely escaped
    // for the query, and the purchase takes 0.25 from the table rather than the 0.5 dollars
    // earned.
    EXPECT_THAT(server.requests("conversion"),
                ElementsAre(asks("=add_to_cart"), asks("name=raw$%7Bx%7D"), asks("value=0.2500")));
    EXPECT_THAT(phone.java.calls("sendTiktokEvent"), ElementsAre(Arguments{"all", 0.5f}));
    EXPECT_EQ(AdWorthEventDataUtils::getInstance()->getUnsendWorthUSD(2), 0);
    // The time counter is set to the play time so far, about the 61 seconds skipped above; the
    // tolerance covers the seconds around them.
    EXPECT_NEAR(Settings::getInstance()->getInt("oldInGameTotalTimeName"), 60, 3);
}

TEST(WorthEvents, AnInstallationOlderThanTheAttributionHasNoTicks) {
    Phone phone;
    GorvanFile::getInstance()->saveFirstVersionCode();
    // The app now reports a version one above the first one saved, which makes this an updated
    // installation and not a new one.
    phone.java.answer("getAppVersion", GorvanFile::getInstance()->getFirstVersionCode() + 1);
    writeEvents(phone, named("any", R"("conditions":{},"sendingTime":["gameStart","update"])"));
    phone.startSdk();
    support::skip(10);
    // The event may go out at the start and on ticks, without any limit. A second "any" within the
    // ten seconds would have come from a tick.
    EXPECT_THAT(takeSentNames(phone), ElementsAre("any"));
}

TEST(WorthEvents, TheCountersOfTheFirstDaysAreKeptAcrossRunsAndThenStandStill) {
    // Holds the function and not the instance, so each run asks for its counters afresh.
    const auto counters = AdWorthEventDataUtils::getInstance;
    Installation app;
    app.run([&](Phone& phone) {
        // The stored amount of key 0, which key 6 takes over without the fraction: 250 thousandths
        // are 0.25 dollars.
        Settings::getInstance()->setFloat("adwdu_213_oldTotal", 250.9f);
        writeEvents(phone, "");
        phone.startSdk();
        EXPECT_EQ(counters()->getUnsendWorthUSD(6), 0.25f) << "key 6 inherits from key 0";
        for (int show = 0; show < 19; ++show)
            recordImpression("inter", AdType_Interstitial_Admob, 10);
        GorvanSdk::getInstance()->enterBackground();
    });
    app.pass(3 * 86400);
    app.run([&](Phone& phone) {
        writeEvents(phone, R"("1":{"conditions":{"worthInterval":{"key":6}}})");
        phone.startSdk();
        // 19 shows at 10 add 190 to the 250, hence 0.44. The 250 may not be taken over again at
        // this second start.
        EXPECT_EQ(counters()->getUnsendWorthUSD(6), 0.44f) << "but only once";
        for (const float ecpm : {110, 700})
            recordImpression("inter", AdType_Interstitial_Admob, ecpm);
        // The 20th show closes the average: (19 * 10 + 110) / 20 = 15. The 700 is the 21st and no
        // longer counts, though it does belong to the sum of 1000.
        EXPECT_EQ(counters()->pre20InterAvgEcpm, 15);
        EXPECT_FLOAT_EQ(counters()->getSumOfTheDailyValueComponentsUSD(), 0.25f) << "a dollar over four days";
        EXPECT_THAT(counters()->getAdShowInfoInMins(),
                    ElementsAre(Pair("inter_count", "21"), Pair("inter_type", "100"), Pair("inter_value", "1000.000")));
    });
    app.pass(4 * 86400);
    app.run([&](Phone& phone) {
        phone.startSdk();
        recordImpression("inter", AdType_Interstitial_Admob, 5);
        EXPECT_EQ(counters()->pre20InterAvgEcpm, 15);
        EXPECT_EQ(counters()->getSumOfTheDailyValue(), 1000) << "the eighth day is not of the first week";
    });
}

TEST(WorthEvents, AChangeWaitsForASendAndHoldsFromThenOn) {
    const auto life = [](std::vector<std::string> expected) {
        return [expected](Phone& phone) {
            writeEvents(phone,
                        R"("1":{"conditions":{},"sendingTime":["interShow"],"sendPlatform":{"tiktok":{"name":"old"}},
                "trigger":{"hasBeenSent":{"value":true}},
                "changed":{"sendPlatform":{"tiktok":{"name":"new"}},"sendingTime":["interShouldShow"]}})");
            phone.startSdk();
            // In the first run round one sends "old" at interShow, which fulfils the trigger.
            // Round two then sends "new" at interShouldShow and nothing at interShow, as the
            // change replaces the moment too.
            for (int round = 0; round < 2; ++round) {
                AdWorthEventUtils::getInstance()->sendWithInterAdShouldShow();
                AdWorthEventUtils::getInstance()->sendWithInterAdShow();
            }
            EXPECT_EQ(takeSentNames(phone), expected);
        };
    };
    Installation app;
    app.run(life({"old", "new"}));
    // The earlier send is remembered, so the changed form applies from the first round.
    app.run(life({"new", "new"}));
}

TEST(WorthEvents, FacebooksQueueOutlivesAKillAndTakesAnOlderVersionsForm) {
    Installation app;
    app.run([](Phone& phone) {
        // Two indices but one value. The value belongs to the last index, so 5 goes out with 0 and
        // 8 with 0.25.
        Settings::getInstance()->setString("eventIndexVectorSaveKey_list", "5*8*");
        Settings::getInstance()->setString("eventSendWorthFloatSaveKey_list", "0.25*");
        phone.startSdk();
        // Queued just before the run ends, with no time for a tick, so the next run has to send
        // it.
        AdWorthEventUtils::getInstance()->setFacebookCustomEventIdxAndValue("late", 3);
    });
    app.run([](Phone& phone) {
        phone.startSdk();
        support::skip(20);
        EXPECT_THAT(phone.java.calls("EventUserAdWorthEventAllIn1"),
                    ElementsAre(Arguments{5, 0.0f}, Arguments{8, 0.25f}));
        EXPECT_THAT(phone.java.calls("logFacebookCustomEvent"), ElementsAre(Arguments{"late", 3.0f, "{}"}));
    });
}

TEST(WorthEvents, LoginsAreReturnsAfterTwentyMinutes) {
    const auto counts = [] {
        return std::pair(AdWorthEventDataUtils::getInstance()->getTodayLoginCount(),
                         AdWorthEventDataUtils::getInstance()->getTodayLaunchCount());
    };
    Installation app;
    app.run([&](Phone& phone) {
        phone.startSdk();
        // The start is one login and the return after 1200 seconds the second. 1199 falls one
        // short and a negative absence counts as none.
        for (const int away : {1199, 1200, -2}) { // The last one sets the clock back.
            phone.leaveFor(away);
            support::skip(1);
        }
        EXPECT_THAT(counts(), Pair(2, 1));
        GorvanSdk::getInstance()->enterBackground();
    });
    // Some 2400 seconds have gone by, so the next run starts about 85800 after the first, still on
    // the same day. The 700 seconds skipped there pass 86400 and both counts begin again at 1.
    app.pass(86400 - 3000);
    app.run([&](Phone& phone) {
        phone.startSdk();
        EXPECT_THAT(counts(), Pair(3, 2));
        support::skip(700, 10);
        EXPECT_THAT(counts(), Pair(1, 1));
    });
}

TEST(WorthEvents, APatchOfTheFileIsReadAtOnceAndNoDamagedOneDoesHarm) {
    Phone phone;
    // Read before the first writeEvents, which puts another table in its place; the damaged
    // variants below are made from this text.
    const std::string packaged = FileUtils::getInstance()->readText("ad_worth_event.json");
    {
        const support::LogCapture log;
        log::setLevel(log::Level::Debug);
        phone.startSdk();
        log::setLevel(log::Level::Info);
        EXPECT_THAT(log.lines(), Not(Contains(HasSubstr("AWE")))) << "the packaged file is faultless";
    }
    writeEvents(phone, named("patched", R"("conditions":{"hasBeenSent":{"value":false}})"));
    // The new table is already written, but a notice about another file must not make it count.
    announcePatch("adjust_name_token_map.json");
    support::skip(7);
    EXPECT_THAT(takeSentNames(phone), IsEmpty());
    announcePatch("ad_worth_event.json");
    support::skip(7);
    EXPECT_THAT(takeSentNames(phone), ElementsAre("patched"));

    const support::LogCapture quiet;
    // The fixed seed makes the same damage every time, so a failing round can be repeated.
    Random random(1);
    // There is nothing to expect in the loop: it passes if reading, ticking, counting and sending
    // all survive the odd tables.
    for (int round = 0; round < support::longRun(60, 2000); ++round) {
        phone.assets.write("ad_worth_event.json",
                           round % 2 ? support::damaged(packaged, random) : support::withWildNumbers(packaged, random));
        announcePatch("ad_worth_event.json");
        support::step(3);
        recordImpression("inter", AdType_Interstitial_Admob, 50);
        AdWorthEventUtils::getInstance()->sendEventsInTimePoint(AWESendingTime::adShow);
    }
}
