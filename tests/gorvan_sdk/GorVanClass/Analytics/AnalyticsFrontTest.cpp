/*
 * Tests the analytics front from the outside: a test prepares a Phone, calls the front as the game
 * would, and compares the events that Java received, each as a name and a JSON text. Order
 * matters, because the event file, Java's answers, the device id and the blacklist have to be in
 * place before the front is first asked for; its creation already sends events and uses up
 * numbers. Reading the events also clears them, so successive looks do not overlap. The test about
 * restarts shares one Installation between its runs, and what the front has stored there carries
 * over from run to run.
 */
#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdFlowLogHandle.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using support::analyticsEvents;
using support::Installation;
using support::Phone;
using Front = kivAnalytics::KivGoogleAnalytics;

namespace {

// Asking for the instance is also what sets the front up, so a test prepares the phone first. A
// bare front() statement serves only that purpose.
Front& front() {
    return *Front::getInstance();
}

/// With "idx" as the only base property.
void activate(Phone& phone, const std::vector<std::string>& names) {
    // Mapping a name to true lets the event through with its own properties uncut. The same name
    // given twice still makes one entry.
    Json::Object activated;
    for (const std::string& name : names)
        activated[name] = true;
    phone.assets.write("sdk_event.json",
                       Json(Json::Object{{"base_properties", Json::Array{"idx"}}, {"activated", activated}}).dump());
}

/// Name and text of each event that Java has got since the last look.
std::vector<std::string> takeEvents(Phone& phone) {
    std::vector<std::string> events;
    // Argument 0 is the event's name and argument 1 its JSON text. Joined by a space they give one
    // string to compare, such as ANA_kAppStart {"app_start_time":2,"idx":7}.
    for (const java::Arguments& call : phone.java.calls("SendGoogleAnalyticsEventLog"))
        events.push_back(call[0].as<std::string>() + ' ' + call[1].as<std::string>());
    // No method is named here, so a test that also wants other Java calls has to read them before
    // it takes the events.
    phone.java.forgetCalls();
    return events;
}

} // namespace

TEST(AnalyticsFront, EveryEventHasItsNameAndProperties) {
    struct Case {
        std::string name;
        std::function<void()> happen;
        std::string properties;
    };
    // In UTF-8 this is 97 bytes and a two-byte character, 99 in all. The expected sub_channel_from
    // has just the 97 letters, so the cut drops the character whole and does not leave half of it
    // behind.
    const std::string cutBeforeTheCharacter = std::string(97, 'x') + "é";
    // The numbers are chosen to show conversions: an ecpm of 0.0125 arrives as 12 and a price of
    // 0.0019 as 1, so both are multiplied by 1000 and lose their fraction. A type given as text
    // counts by its leading digits, " 7a" as 7 and "abc" as 0.
    const std::vector<Case> cases{
        {"ANA_kLevelStart", [] { front().onLevelStart(7); }, R"({"level_id":7})"},
        {"ANA_kLevelEnd", [] { front().onLevelEnd(7, Front::kLevelFail, 30, 12); },
         R"({"level_id":7,"end_type":2,"level_time":30})"},
        {"ANA_kLevelEnd",
         [] {
             // Properties given by the caller win over the front's own: level_time becomes 99 and
             // not 30, and even the base property idx gives way to -1.
             front().onLevelEnd(7, Front::kLevelWin, 30, 12, {{"level_time", 99}, {"idx", -1}});
         },
         R"({"level_id":7,"end_type":1,"level_time":99,"moves":12,"idx":-1})"},
        {"Foo",
         [] {
             // A custom event's keys get the prefix kivctm_. The app version is filled in as
             // firstver only if the caller has not given one, so "own" stays here, while the next
             // case gets "40".
             front()._onKivANACustomEvent("Foo", Front::Properties{{"a", 1}, {"firstver", "own"}});
         },
         R"({"kivctm_a":1,"kivctm_event_name":"ANA_kce_Foo","kivctm_firstver":"own"})"},
        {"Foo",
         [] {
             front()._onKivANACustomEvent("Foo", Front::TextProperties{{"a", "1"}});
         },
         R"({"kivctm_a":"1","kivctm_event_name":"ANA_kce_Foo","kivctm_firstver":"40"})"},
        {"Worth", [] { front().onKivAnalyticsEventPurchase("Worth", 0.01f); },
         R"({"kiv_ad_purchase":0.0099999997764825821,"currency":"USD","value":0.0099999997764825821})"},
        {"Worth", [] { front().onKivAnalyticsEventNoParam("Worth"); }, R"({"event_type_int":94})"},
        {"ANA_kAdShouldShow", [] { front().onAdShouldShow(Front::kAdVideo, "Luck", 4); },
         R"({"ad_type":3,"timing":"Luck","level":4})"},
        {"ANA_kAdShow", [] { front().onAdShow("key", 0.0125f, ad::AdType_Video_Admob, "admob", "Luck", "net"); },
         R"({"ad_id":"key","ecpm":12,"ad_type":300,"ad_platform":"admob","timing":"Luck","network_info":"net",
             "ad_show_days":"0"})"},
        {"AdShowFail", [] { front().onAdShowFailed(ad::AdShowType::Unknown, "no_loaded"); },
         R"({"kivctm_ad_show_type":"unknown","kivctm_fail_type":"no_loaded","kivctm_session_changed":false,
             "kivctm_other_idx":"__4","kivctm_event_name":"ANA_kce_AdShowFail","kivctm_firstver":"40"})"},
        {"ANA_kAdClick", [] { front().onAdClicked("key"); }, R"({"ad_id":"key"})"},
        {"ANA_kAdShouldShowNetOk", [] { front().onInternetOKShouldShowAd("banner"); }, R"({"ad_id":"banner"})"},
        {"ANA_kKivAdRequestEnd",
         [] {
             // A country of "XX" is replaced by an empty text; the other property passes
             // unchanged.
             front().onAdRequestEnd({{"country", "XX"}, {"n", "2"}});
         },
         R"({"country":"","n":"2"})"},
        {"ANA_kOnBannerShowOrRefresh", [] { front().onBannerShowOrRefresh("key", 2.5f, 1, 2, 3); },
         R"({"ad_id":"key","ecpm":2.5,"showing_time":1,"showing_oldtime":2,"showing_nowtime":3})"},
        {"ANA_kOnFacebookBannerBid", [] { front().onFacebookBannerBid(5, -2); },
         R"({"old_time":5,"last_lvl_time":-2})"},
        {"ANA_kInternalAdConfig", [] { front().onGetInternalAdConfig(" 7a", "h"); }, R"({"type":7,"ad_id":"h"})"},
        {"ANA_kInternalAdDownload", [] { front().onDownloadInternalAd("abc", "h"); }, R"({"type":0,"ad_id":"h"})"},
        {"ANA_kInternalAdInterstitialShow", [] { front().onInternalAdInterstitialShow("162", "h", 2); },
         R"({"type":162,"ad_id":"h","result":2})"},
        {"ANA_kAdSourceGot",
         [&] { front().onAdSourceGot("s2s", "c", cutBeforeTheCharacter, "v", "US", 0.0019f, "9", "l"); },
         R"({"api":"s2s","channel":"c","sub_channel_creative":"v","country":"US","price":1,"campaign_Id":"9",
             "fb_deeplink":"l","sub_channel_from":")" +
             std::string(97, 'x') + R"("})"},
        {"ANA_GetRvReward", [] { front().getReward(2, 15, {}); }, R"({"timing":2,"level_id":15})"},
        {"ANA_InitPurchase", [] { front().initPurchase(100, 4, 12); }, R"({"sku":100,"timing":4,"level_id":12})"},
        {"ANA_InAppPurchase",
         [] {
             // The items travel as a JSON text inside the JSON. Their keys have become texts and
             // sort as such, which puts "10" before "3".
             front().inAppPurchased(100, 12, 4, {{3, 2}, {10, 1}});
         },
         R"({"sku":100,"timing":4,"level_id":12,"items":"{\"10\":1,\"3\":2}"})"},
        {"ANA_Consume",
         [] {
             front().consume(7, 1, 30, {{-1, -2}});
         },
         R"({"sku":7,"count":1,"level_id":30,"items":"{\"-1\":-2}"})"},
        {"ANA_PaymentAction", [] { front().PaymentAction(1, 2, 3, 4); },
         R"({"shop_id":1,"timing":2,"action":3,"error":4})"},
    };
    Phone phone;
    // Has to be answered before the front is created; the custom events' kivctm_firstver of "40"
    // comes from it.
    phone.java.answer("getAppVersion", 40);
    std::vector<std::string> names;
    std::ranges::transform(cases, std::back_inserter(names), &Case::name);
    activate(phone, names);
    front();
    // Ends up in the last part of kivctm_other_idx, which the failed show expects to be "__4".
    ad::StrategyConfigUtils::getInstance()->_sessionNum = 4;
    // Creating the front has already sent events, and each took a number. Their count is where the
    // numbering of the cases goes on.
    int index = static_cast<int>(takeEvents(phone).size());

    for (const auto& [name, happen, properties] : cases) {
        happen();
        Json::Object expected = Json::parse(properties).asObject();
        // emplace leaves an existing key alone, so the case with its own idx keeps -1. The counter
        // still moves on, because such an event uses up a number as well.
        expected.emplace("idx", ++index);
        // Both sides are texts with sorted keys, so the order in which the table lists the
        // properties does not matter. ElementsAre also proves that a call sends exactly one event.
        EXPECT_THAT(takeEvents(phone), ElementsAre(name + ' ' + Json(expected).dump()));
    }
    // A type without a name of its own gets this fallback.
    EXPECT_EQ(Front::_getEventNameWithEventType(static_cast<kivAnalytics::ANA_LOG_EVENT_TYPE>(140)), "ANA_kUnknown");
}

TEST(AnalyticsFront, TheFileSwitchesEventsAndTheirPropertiesAndADroppedEventTakesNoNumber) {
    Phone phone;
    // Being listed is what lets an event through: even false does so, with its properties uncut.
    // An array names the own properties to keep, and an empty one keeps none. Base properties are
    // added in each case.
    phone.assets.write("sdk_event.json", R"({"base_properties": ["idx", "ver"], "activated":
        {"ANA_kLevelStart": false, "ANA_kLevelEnd": ["moves"], "ANA_kGBidKivServerRequest": []}})");
    phone.java.answer("getAppVersion", 40);
    front();
    takeEvents(phone);

    front().onLevelStart(3);
    // ANA_kAdClick is not listed, nor is "Off" in the next call, so both are dropped. The events
    // after them carry 3, 4 and 5 without a gap.
    front().onAdClicked("off");
    front()._onKivANACustomEvent("Off", Front::Properties{});
    // level_id and level_time fall away because only moves is listed. The caller's ver survives as
    // it is a base property, and it replaces the 40.
    front().onLevelEnd(3, Front::kLevelWin, 30, 12, {{"ver", "own"}});
    // Goes out although the file does not list it; sendKFcEvent is not subject to the switches.
    front().sendKFcEvent("Always", {{"a", true}});
    Front::Properties bid{{"gone", 1}};
    front().onGoogbigRequest(bid);
    EXPECT_THAT(takeEvents(phone), ElementsAre(R"(ANA_kLevelStart {"idx":2,"level_id":3,"ver":40})",
                                               R"(ANA_kLevelEnd {"idx":3,"moves":12,"ver":"own"})",
                                               R"(Always {"a":true,"idx":4,"ver":40})",
                                               R"(ANA_kGBidKivServerRequest {"idx":5,"ver":40})"));
    // The front changes the caller's object itself: "gone" is removed from it and the base
    // properties are put in.
    EXPECT_THAT(bid, ElementsAre(Key("idx"), Key("ver")));
}

TEST(AnalyticsFront, WithAnUnusableFileOnlyTheUnswitchedEventsGoWithAllBaseProperties) {
    // POSIX counts offsets westwards, so XYZ-2 lies two hours ahead of UTC and noon becomes 14:00
    // in local_time. The setting outlasts this test, which is why a test that depends on another
    // zone sets its own.
    setenv("TZ", "XYZ-2", 1);
    tzset();
    Phone phone;
    // Valid JSON, but an array where an object is needed. The name in it therefore switches
    // nothing on, and onLevelStart sends no event.
    phone.assets.write("sdk_event.json", R"(["ANA_kLevelStart"])");
    phone.startSdk();
    takeEvents(phone);

    front().onLevelStart(1);
    front().onKivANACustomEvent("Always", Front::Properties{});
    // Has to be read before takeEvents clears the calls.
    const Json event = analyticsEvents(phone, "Always").at(0);
    EXPECT_THAT(takeEvents(phone), SizeIs(1));
    EXPECT_THAT(event.asObject(), IsSupersetOf({Key("idx"), Key("mediation"), Key("ver"), Key("adGroup"),
                                                Key("group_dynamic"), Key("use_special_bind")}));
    EXPECT_EQ(event["user_id"], GorvanFile::getInstance()->getRandomUUID());
    EXPECT_EQ(event["group"], Phone::kUserGroup);
    EXPECT_EQ(event["time"], support::kSomeNoon);
    EXPECT_EQ(event["local_time"], "2025-06-16 14:00:00");
}

TEST(AnalyticsFront, RegistersOnceCountsOnAcrossRestartsAndReportsOnlyChanges) {
    // One life of the app. Registration, login days and app start come from the front's creation,
    // the other three events from the calls below, and those are sent only if the value differs
    // from the stored one.
    const auto life = [](Phone& phone, const std::string& value) {
        phone.java.answer("getAppVersion", 40);
        phone.java.answer("getTotalMemory", 4096);
        activate(phone, {"ANA_kRegistUser", "ANA_kAppStart", "ANA_kUpdateCountry", "ANA_kGotIP", "ANA_kGotUserIDFA"});
        front().onAdWorthCountryGot(value);
        front().onGotIPAndServerTime(value, 0);
        front().onGotUserIDFA(value);
        return takeEvents(phone);
    };
    Installation app;
    app.run([&](Phone& phone) {
        EXPECT_THAT(life(phone, "a"),
                    ElementsAre(R"(ANA_kRegistUser {"device_memory":4096,"first_ver":40,"idx":1})",
                                StartsWith("ANA_AdWorth001_kLoginDays_230601 "),
                                R"(ANA_kAppStart {"app_start_time":1,"idx":3})",
                                R"(ANA_kUpdateCountry {"country":"a","idx":4})", R"(ANA_kGotIP {"idx":5,"ip":"a"})",
                                R"(ANA_kGotUserIDFA {"idx":6,"user_idfa":"a"})"));
    });
    app.run([&](Phone& phone) {
        // The same values bring no news, so only the start is reported. Its count has risen to 2,
        // and idx goes on from 6 to 7.
        EXPECT_THAT(life(phone, "a"), ElementsAre(R"(ANA_kAppStart {"app_start_time":2,"idx":7})"));
    });
    // The start and the three changed values make four events.
    app.run([&](Phone& phone) { EXPECT_THAT(life(phone, "b"), SizeIs(4)); });
}

TEST(AnalyticsFront, AnUpdatedInstallationOnABlockedDeviceOnlyRegisters) {
    Phone phone;
    activate(phone, {"ANA_kRegistUser", "ANA_kUpdateUser", "ANA_kAppStart"});
    phone.java.answer("getAppVersion", 39);
    // Stores 39 as the first version before the app moves to 40. The front then finds an
    // installation that is already known and sends ANA_kUpdateUser in place of ANA_kRegistUser.
    GorvanFile::getInstance()->getFirstVersionCode();
    phone.java.answer("getAppVersion", 40);
    GorvanFile::getInstance()->setDeviceId("tester");
    // Must come before the front is created, or the app start would be sent too.
    Front::addAnalyticsBlacklist("tester");

    front().onKivAnalyticsEventNoParam("Worth");
    // Java is still told the user id on a blocked device.
    EXPECT_THAT(phone.java.calls("SetGoogleAnalyticsUserID"),
                ElementsAre(java::Arguments{GorvanFile::getInstance()->getRandomUUID()}));
    EXPECT_THAT(takeEvents(phone), ElementsAre(AllOf(StartsWith("ANA_kUpdateUser"), HasSubstr(R"("first_ver":39)"))));
}

TEST(AnalyticsFront, ThePackagedFileLetsTheAppsLifeThrough) {
    Phone phone;
    phone.startSdk();
    // Session times are whole seconds with the fraction dropped: 7.5 gives 7 and 1.9 gives 1. The
    // 100 seconds away belong to neither session.
    Clock::advance(7.5);
    phone.leaveFor(100);
    Clock::advance(1.9);
    GorvanSdk::getInstance()->enterBackground();

    EXPECT_THAT(analyticsEvents(phone, "ANA_kAppStart"), SizeIs(1));
    EXPECT_THAT(analyticsEvents(phone, "ANA_kAppOnResume"), SizeIs(1));
    const Json pauses = analyticsEvents(phone, "ANA_kAppOnPause");
    EXPECT_EQ(pauses[0]["session_time"], 7);
    EXPECT_EQ(pauses[1]["session_time"], 1);
}

TEST(AnalyticsFront, AFailedShowReadsTheFlowLogAndAShowEmptiesIt) {
    Phone phone;
    ad::AdFlowLogHandle::setFlowLogMode(true);
    ad::AdFlowLogHandle::share(ad::AdShowType::Video)
        ->addAdStateInfo("key", ad::AdType_Video_Admob, ad::AdFlowLogState::Loaded);
    front().onAdShowFailed(ad::AdShowType::Video, "no_network");
    // The banner show neither carries nor empties the video log. The first video show takes the
    // entry that the failed show had only read, and the second finds nothing left.
    for (const ad::AdType kind : {ad::AdType_Banner_Admob, ad::AdType_Video_Admob, ad::AdType_Video_Admob})
        front().onAdShow("key", 1, kind, "admob", "Luck", "");

    const Json flow = analyticsEvents(phone, "AdShowFail").at(0)["kivctm_flow_0"];
    const Json::Array shows = analyticsEvents(phone, "ANA_kAdShow");
    // 300 is the number of AdType_Video_Admob.
    EXPECT_THAT(flow.asString(), StartsWith("5_300_"));
    EXPECT_FALSE(shows.at(0).contains("flow_0"));
    EXPECT_EQ(shows.at(1)["flow_0"], flow);
    EXPECT_FALSE(shows.at(2).contains("flow_0"));
}

TEST(AnalyticsFront, OnlyTheFiveMinuteEventCarriesTheRecentShows) {
    const std::string name = "ANA_kKivGeneralEvent_5Mins_Ad_Shows";
    Phone phone;
    // One call counts as one show; the 2 is not the count, as the expected video_count of "1"
    // shows.
    ad::event::AdWorthEventDataUtils::getInstance()->addAdShowInfoInMins(ad::AdType_Video_Admob, 2);
    front().onKivAnalyticsEventNoParam("Other");
    front().onKivAnalyticsEventNoParam(name);
    EXPECT_FALSE(analyticsEvents(phone, "Other").at(0).contains("video_count"));
    EXPECT_EQ(analyticsEvents(phone, name).at(0)["video_count"], "1");
}

TEST(AnalyticsFront, TheGamesLevelCallsArrive) {
    Phone phone;
    phone.startSdk();
    phone.java.forgetCalls();
    auto* levels = GorvanLevelStatistics::getInstance();
    levels->levelStart_statistics(Phone::kLevelType, 5);
    // The level's time is measured between the two calls, so this skip becomes the level_time of
    // 30.
    support::skip(30);
    levels->levelFinish_statistics(Phone::kLevelType, 5, 12, 900, 3, 0, 0, "");

    EXPECT_EQ(analyticsEvents(phone, "ANA_kLevelStart").at(0)["level_id"], 5);
    EXPECT_THAT(analyticsEvents(phone, "ANA_kLevelEnd").at(0).asObject(),
                IsSupersetOf(Json::Object{{"level_id", 5}, {"end_type", 1}, {"level_time", 30}, {"moves", 12}}));
}
