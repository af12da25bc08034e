/*
 * Asks the worth-event conditions about one simulated user and checks the worth they weigh, gather
 * and move. A test passes conditions as JSON to live(), which writes each into an event of its
 * own, starts the SDK and plays through two days. The test then asks holds() by event number or
 * reads the worth gathered under a key from counters(). An impression's worth is its price divided
 * by 1000. Asking can change the counters, so the order of the calls is part of some tests.
 * WorthBackup runs the app several times over one installation.
 */
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSource.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWECondition.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/gorvan_sdk/Impressions.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace ad::event;
using namespace engine;
using support::recordImpression;

namespace {

/// One user's two days, about whom every condition is asked. Day 0: 25 minutes, with levels 1 and 2 won in 30 s each.
/// Day 1: 10 minutes, then interstitials of 100, 200 and 300, a video of 400 and two banners of 10.
struct WorthConditions : testing::Test {
    /// The events are numbered from 0 and never due.
    void live(const std::vector<std::string>& conditions) {
        // Local time is set to UTC, so rows that differ between the two do so by the way days are
        // counted. The second day is 1 in UTC and 2 in local counting.
        setenv("TZ", "UTC", 1);
        tzset();
        std::string events;
        // Each entry begins with a comma because it is appended after event 902 in the list below.
        for (int number = 0; const std::string& condition : conditions)
            events += format(R"(,"%d":{"sendingTime":[],"conditions":{%s}})", number++, condition.c_str());
        // The thresholds lie close to the user's figures: 9 and 11 enclose the ten minutes of day
        // 1, and 2.4 and 2.6 its ratio of 25 / 10. Event 900 is sent at the start of the game, so
        // it counts as sent when the conditions are asked. 901 and 902 refer to each other, which
        // has to end in a refusal and not in endless recursion.
        phone.assets.write("ad_worth_event.json", R"({"extras":{"condition_config":{
            "worthLevels":[5,10,20],
            "weightWorth":{"days":{"0":3,"1":0.5},"day0":{"0":3},"minutes":{"0":1,"9":2,"11":5},
                           "campaign":{"[":9,"sum.*":4,"summer":7},"percent":{"0":0.25,"50":0.8},"two":{"2":6},
                           "rank":{"0":2,"100":3,"101":4,"201":5},
                           "longDays":{"1":60,"2":50,"3":40,"4":30}},
            "specificDayMinPlayMinutes":{"met":{"0":24,"1":9},"missed":{"0":24,"1":11}},
            "playTimeRatioOfDay1":{"met":{"0":2.4,"5":1},"missed":{"0":2.6}}}},
            "events":{"900":{"conditions":{},"sendPlatform":{},"sendingTime":["gameStart"],"eventName":"sent"},
                      "901":{"conditions":{"otherEvent":{"value":[902]}}},
                      "902":{"conditions":{"otherEvent":{"value":[901]}}})" +
                                                      events + "}}");
        // Makes DE the country that the countrys and worthLevel conditions find.
        Settings::getInstance()->setString("awu_2oi2_ci2", "DE");
        Settings::getInstance()->setBool("flag", true);
        phone.startSdk();

        const RefPtr<adsource::AdSource> source = makeRef<adsource::AdSource>();
        source->init(adsource::GoogleReferrerApi, "network", "summer", "", "", 0, "", "");
        adsource::AdSourceUtils::getInstance()->debugSetAdSource(source);
        for (const int level : {1, 2})
            win(level);
        // With the two levels of 30 s this makes 25 minutes.
        support::skip(24 * 60);
        phone.leaveFor(86400);
        support::skip(10 * 60);

        // All impressions together come to 100 + 200 + 300 + 400 + 2 * 10 = 1020, a worth of 1.02.
        // The worthInterval rows enclose it with 1.01 and 1.03.
        for (const float ecpm : {100, 200, 300})
            recordImpression("inter", AdType_Interstitial_Admob, ecpm);
        recordImpression("video", AdType_Video_Admob, 400);
        for (int banner = 0; banner < 2; ++banner)
            recordImpression("banner", AdType_Banner_Admob, 10);
        // One of four occasions is offline, hence a connection rate of 0.75. The two shows that
        // follow make a show rate of 2 / 4.
        for (const bool online : {false, true, true, true}) {
            phone.java.answer("isNetworkAvailable", online);
            counters().interShouldShow();
        }
        counters().interShow();
        counters().interShow();
        counters().setMaxAdRequestEcpm(AdShowType::Interstitial, 5);
        // The smaller value must not replace the 5, since the condition asks for the maximum.
        counters().setMaxAdRequestEcpm(AdShowType::Interstitial, 3);
        gtuser2::GTUser::getInstance()->setCustomInt(7, 11);
        support::skip(3);
    }

    // The level is started, played for 30 s and won, in that order, because its play time is
    // measured between the two reports. The maximum level is set to the next one, so it is 3 after
    // level 2, and the maxLevel condition holds for 2.
    static void win(int level) {
        LevelActionStatistics::getInstance()->levelActionHandle(1, level, LEVEL_STATE::Start);
        gtuser2::GTUser::getInstance()->addStartLevel(level);
        support::skip(30);
        LevelActionStatistics::getInstance()->levelActionHandle(1, level, LEVEL_STATE::Won);
        gtuser2::GTUser::getInstance()->addWinLevel(level, 0);
        GorvanFile::getInstance()->setMaxLevel(level + 1);
    }

    /// That many days later.
    void playAfter(int days, int minutes) {
        // The days away come first, so the minutes all belong to the day of the return.
        phone.leaveFor(days * 86400);
        support::skip(minutes * 60);
    }

    // Asking is not a mere read: conditions such as special0, worthLevel and replenishWorth change
    // the counters while they are evaluated.
    static bool holds(int number) { return AdWorthEventUtils::getInstance()->getEventResult(number); }
    static AdWorthEventDataUtils& counters() { return *AdWorthEventDataUtils::getInstance(); }

    support::Phone phone;
};

// Two sets of JSON members for one condition: for the user of live() it holds with the first and
// fails with the second. Many pairs enclose the measured value, so a condition that ignored its
// members would fail on one side.
struct Case {
    const char* name;
    // Some values need working out. 23 * 1.5 = 34.5 lies within the 35 minutes played, and 24 *
    // 1.5 = 36 does not. The install is 24 hours and 35 minutes old, which is 1475 minutes, and
    // the unit "day" leaves the value in minutes. In adShowNum a type listed twice counts twice,
    // so two banners give 4, the video adds 1, and the capitalised "Video" adds nothing.
    const char* holding;
    // Some of these fail by their form: a lower-case "ge" is not read as GE, "de" is not DE,
    // "summer[" is no valid pattern, and "work.*" does not match "network" from its beginning.
    // Inside "or" and "and1" an unknown name counts as a condition that does not hold.
    const char* failing;
};

// Without "relp" a leaf asks for equality.
constexpr Case kCases[] = {
    {"firstDayPlayTime", R"("relp":"GE","value":24)", R"("relp":"GT","value":25)"},
    {"playTimeMins", R"("relp":"GE","value":23,"coef":1.5)", R"("relp":"GE","value":24,"coef":1.5)"},
    {"timeInterval", R"("relp":"GT","value":34,"key":1)", R"("relp":"GT","value":34,"key":-1)"},
    {"timeLimit", R"("relp":"GE","value":24,"unit":"hour")", R"("relp":"GE","value":25,"unit":"hour")"},
    {"timeLimit", R"("value":1475,"unit":"day")", R"("relp":"ge","value":1474)"},
    {"loginAndPlayOnce", R"("start":0,"end":0)", R"("start":0,"end":1)"},
    {"loginInRange", R"("start":0,"end":2000000000,"count":2)", R"("start":1,"end":0,"count":0)"},
    {"todayInRange", R"("start":1,"end":1)", R"("start":1,"end":1,"isUTC":false)"},
    {"todayInRange", R"("start":2,"end":2,"timeType":"LOCAL")", R"("start":2,"end":2,"timeType":"local")"},
    {"averageDailyTime", R"("relp":"GE","value":17)", R"("relp":"GE","value":-1)"},
    {"totalLoginDay", R"("value":2)", R"("relp":"NE","value":2)"},
    {"todayPlayTime", R"("relp":"LE","value":10)", R"("relp":"LT","value":9)"},
    {"anyDayPlayTime", R"("start":0,"end":6,"relp":"GE","value":9,"count":2)",
     R"("start":0,"end":6,"relp":"GE","value":11,"count":2)"},
    {"anyDayPlayTime", R"("start":0,"end":0,"relp":"GE","value":20,"isUTC":false)",
     R"("start":1,"end":1,"relp":"GE","value":20,"isUTC":false)"},
    {"specificDayMinPlayMinutes", R"("usedConfig":"met")", R"("usedConfig":"missed")"},
    {"playTimeRatioOfDay1", R"("usedConfig":"met")", R"("usedConfig":"missed")"},
    {"anyDayGTUseCount", R"("start":0,"end":5,"value":1,"day_count":2)",
     R"("start":0,"end":5,"value":1,"day_count":3)"},
    {"gtLoginCount", R"("hour":25,"value":2)", R"("hour":1,"value":2)"},
    {"loginDayRate", R"("value":1)", R"("relp":"LT","value":1)"},
    {"userLevel", R"("value":0)", R"("value":1)"},
    {"worthInterval", R"("key":3,"relp":"GE","value":1.01)", R"("key":3,"relp":"GE","value":1.03)"},
    {"weightWorth", R"("key":4,"relp":"LT","value":0.52,"type":{"days":"loginDay"})",
     R"("key":5,"relp":"GT","value":0)"},
    {"special0", R"("key":7,"relp":"GT","value":1,"c1":{},"c2":{})", R"("key":7,"relp":"GT","value":1,"c1":{})"},
    {"replenishWorth", R"("key":8,"condition":{},"active":{})", R"("key":8,"condition":{"default":{}},"active":{})"},
    {"worthLevel", R"("key":9,"base":{"DE":5})", R"("key":9,"base":{"US":5})"},
    {"interPre20AvgEcpm", R"("value":200)", R"("value":100)"},
    {"maxAdRequestEcpm", R"("value":5)", R"("value":3)"},
    {"avgInterEcpm", R"("value":150,"count":2)", R"("value":150,"count":3)"},
    {"avgDailyFirstInterEcpm", R"("value":100,"day":7)", R"("value":200,"day":7)"},
    {"showInterstitialAd", R"("value":3)", R"("value":4)"},
    {"showVideoAd", R"("value":1)", R"("value":0)"},
    {"adShowNum", R"("value":5,"adTypes":["banner","video","banner","Video"])",
     R"("value":6,"adTypes":["interstitial"])"},
    {"showAdInMins", R"("value":6)", R"("relp":"GT","value":-1)"},
    {"connectionRate", R"("value":0.75)", R"("relp":"GT","value":-1)"},
    {"interShowRate", R"("value":0.5)", R"("relp":"LT","value":0.5)"},
    {"userGroup", R"("value":2)", R"("relp":"GT","value":1)"},
    {"countrys", R"("include":["US","DE"])", R"("include":["de"])"},
    {"appType", R"("types":["iaa"])", R"("types":["iap"])"},
    {"channelName", R"("regex":"net.*")", R"("regex":"work.*")"},
    {"subChannelName", R"("regex":"summer|winter")", R"("regex":"summer[")"},
    {"custom", R"("key":"flag")", R"("key":"unset")"},
    {"customInt", R"("pos":7,"value":11)", R"("pos":8,"value":11)"},
    {"maxLevel", R"("value":2)", R"("value":3)"},
    {"totalLevelPlayTime", R"("startLevel":1,"endLevel":2,"value":60)", R"("startLevel":2,"endLevel":9,"value":60)"},
    {"totalOpenLevelNum", R"("value":2)", R"("value":1)"},
    {"totalFinishDistinctNum", R"("value":2)", R"("value":1)"},
    {"otherEvent", R"("value":[777,900])", R"("value":[777,901])"},
    {"hasBeenSent", R"("idx":900,"value":true)", R"("value":true)"},
    {"hasBeenSent", R"("name":"sent","value":true)", R"("idx":900,"value":false)"},
    {"daySendLimit", R"("timeType":"UTC","daySendTimesLimit":{"0":0})",
     R"("timeType":"UTC","daySendTimesLimit":{"1":0})"},
    {"or", R"("unknown":{},"userGroup":{"value":2})", ""},
    {"and1", "", R"("OR":{"userGroup":{"value":2}})"},
};

/// These take no members. The three that can fail do so in WorthEventsTest.cpp.
constexpr const char* kHolding[] = {"firstDayPlayTimeOver20", "onlyOnceADay", "costRecovery", "eventTotalWorthRange"};

// Without members the result is an empty object, which is what the conditions in kHolding are
// given.
std::string leaf(const char* name, const char* members = "") {
    return format(R"("%s":{%s})", name, members);
}

} // namespace

TEST_F(WorthConditions, EachIsSeenToHoldAndToFail) {
    std::vector<std::string> conditions;
    std::vector<bool> expected;
    // A case becomes two neighbouring events, the holding one with the even number. Conditions of
    // different names use different keys, so those that move worth do not disturb the others.
    for (const Case& each : kCases) {
        conditions.insert(conditions.end(), {leaf(each.name, each.holding), leaf(each.name, each.failing)});
        expected.insert(expected.end(), {true, false});
    }
    for (const char* name : kHolding) {
        conditions.push_back(leaf(name));
        expected.push_back(true);
    }
    live(conditions);
    for (int number = 0; number < std::ssize(conditions); ++number)
        EXPECT_EQ(holds(number), expected[number]) << conditions[number];

    // Every condition in the three catalogues must appear above, so a new one without a case fails
    // here. The quotes make the whole name count; otherwise firstDayPlayTimeOver20 would stand in
    // for firstDayPlayTime.
    for (const auto* catalogue :
         {&AWESingleCondition::ofTime, &AWESingleCondition::ofWorth, &AWESingleCondition::ofUser})
        for (const auto& row : *catalogue)
            EXPECT_THAT(conditions, testing::Contains(testing::StartsWith('"' + std::string(row.name) + '"')));
}

// A table's entry is chosen by the greatest threshold not above the value: ten minutes lie between
// 9 and 11 and weigh 2. loginDay wants its exact day and weighs 1 without an entry, while
// loginDayMax falls back to day 0 and weighs 3. For the campaign, the invalid pattern is skipped
// and "sum.*" matches before "summer". Weights multiply, and an unknown type counts as 1, so the
// last row gives 0.5 * 6 * 1 = 3.
TEST_F(WorthConditions, WeightsMultiplyWhatGathersUnderTheirKey) {
    const std::pair<const char*, float> cases[] = {
        {R"("days":"loginDay")", 0.5},
        {R"("day0":"loginDay")", 1},
        {R"("day0":"loginDayMax")", 3},
        {R"("minutes":"dayTime")", 2},
        {R"("minutes":"dayTimeExcDay0")", 2},
        {R"("days":"dayTimeRank8_14")", 1},
        {R"("days":"dayTimeRank1_60")", 0.2},
        {R"("two":"playTimeRatioOfDay1")", 0},
        {R"("two":"totalLoginDay")", 6},
        {R"("campaign":"subChannelWeight")", 4},
        {R"("percent":"interShowRate")", 0.25},
        {R"("two":"interShowRateSquare")", 0.36},
        {R"("days":"days30Min")", 3},
        {R"("days":"todayLoginCount")", 0.5},
        {R"("days":"loginDay","two":"totalLoginDay","day0":"misspelt")", 3},
    };
    // The keys run from 10 in the order of the rows, as the size is read before the new condition
    // is added.
    std::vector<std::string> conditions;
    for (const auto& [type, coefficient] : cases)
        conditions.push_back(format(R"("weightWorth":{"key":%zu,"type":{%s}})", 10 + conditions.size(), type));
    live(conditions);
    for (int key = 10; const auto& [type, coefficient] : cases) {
        // live() and the earlier rounds have already gathered worth under this key, so it is
        // cleared just before the impression. A video at 1000 is worth 1, so what gathers is the
        // weight itself.
        counters().updataWorthClear(key);
        recordImpression("video", AdType_Video_Admob, 1000);
        EXPECT_NEAR(counters().getUnsendWorthUSD(key++), coefficient, 1e-4) << type;
    }
}

// The backup belonging to key 1 is kept under 1000. It outlives a restart an hour later and is
// gone at the first start a day later.
TEST(WorthBackup, IsGivenUpByTheFirstStartOfANewDay) {
    support::Installation app;
    const auto backupAfter = [&](double seconds) {
        app.pass(seconds);
        // Each run is a new start on the same installation, and its result comes back through
        // report() as the first element of an array.
        const Json::Array found = app.run([](support::Phone& phone) {
            phone.assets.write("ad_worth_event.json",
                               R"({"events":{"0":{"sendingTime":[],"conditions":{"special0":{"key":1,"relp":"GT",
                                   "value":1,"c1":{"s":0,"e":1,"relp":"GE","v":1},"c2":{"s":0,"e":3,"v":1}}}}}})");
            phone.startSdk();
            auto* counters = AdWorthEventDataUtils::getInstance();
            support::Installation::report(counters->getUnsendWorthUSD(1000));
            // Read first and written afterwards, so each run sees what the one before it left.
            counters->updataUnsendWorthUSD(1000, 7);
            phone.leaveFor(1);
        });
        return found.at(0).asDouble();
    };
    EXPECT_EQ(backupAfter(0), 0);
    EXPECT_EQ(backupAfter(3600), 7);
    EXPECT_EQ(backupAfter(86400), 0);
}

// Day numbers start at 0, so day 7 opens the second week. Until then the modes from 8 on weigh 1
// and the mode from 1 on weighs 0.2, whatever was played.
TEST_F(WorthConditions, YesterdaysRankWeighsFromTheSecondWeekOn) {
    live({R"("weightWorth":{"key":1,"type":{"rank":"dayTimeRank8_14"}})",
          R"("weightWorth":{"key":2,"type":{"rank":"dayTimeRank8_30"}})",
          R"("weightWorth":{"key":3,"type":{"rank":"dayTimeRank1_60"}})"});
    const auto weights = [] {
        std::vector<float> gathered;
        // Each key is cleared before its own impression, because the impressions made for the
        // other keys count towards it too.
        for (const int key : {1, 2, 3}) {
            counters().updataWorthClear(key);
            recordImpression("video", AdType_Video_Admob, 1000);
            gathered.push_back(counters().getUnsendWorthUSD(key));
        }
        return gathered;
    };
    // These calls lead to days 2, 5 and 6. Day 6, with 30 minutes, becomes the longest day so far.
    playAfter(1, 12);
    playAfter(3, 12);
    playAfter(1, 30);
    EXPECT_THAT(weights(), testing::ElementsAre(1, 1, 0.2f)) << "day 6";
    // Yesterday was the longest day, so it takes the first rank in all three modes, and the entry
    // for 0 weighs 2.
    playAfter(1, 1);
    EXPECT_THAT(weights(), testing::ElementsAre(2, 2, 2)) << "day 7, after the best day";
    // The jump to day 14 leaves day 13 without play. Here the three modes part, which shows that
    // each treats such a day in its own way.
    playAfter(7, 1);
    EXPECT_THAT(weights(), testing::ElementsAre(1, 3, 5)) << "day 14, after a day without play";
}

// The table turns a number of days into a weight equal to the minutes that the mode really asks
// for. Days of 65, 55, 45 and 35 minutes make one day of 60, two of 50, three of 40 and four of
// 30. Note that days50Min counts only the day of 65, while days50Min_right50 counts that of 55
// too.
TEST_F(WorthConditions, DaysOfLongPlayAreCountedByTheMinutesOfEachMode) {
    const std::pair<const char*, int> modes[] = {
        {"days50Min", 60}, {"days50Min_right50", 50}, {"days40Min", 40}, {"days30Min", 30}};
    std::vector<std::string> conditions;
    // The minutes serve as the key as well as the expected weight, so they must differ between the
    // modes.
    for (const auto& [mode, minutes] : modes)
        conditions.push_back(format(R"("weightWorth":{"key":%d,"type":{"longDays":"%s"}})", minutes, mode));
    live(conditions);
    for (const int minutes : {65, 55, 45, 35})
        playAfter(1, minutes);
    for (const auto& [mode, minutes] : modes) {
        counters().updataWorthClear(minutes);
        recordImpression("video", AdType_Video_Admob, 1000);
        EXPECT_EQ(counters().getUnsendWorthUSD(minutes), minutes) << mode;
    }
}

// The backup of a key is kept under a thousand times that key. Conditions of one event are
// evaluated in order and stop at the first that fails, so a "default" before worthLevel keeps the
// level from moving.
TEST_F(WorthConditions, SomeMoveWorthWhileTheyAreAskedUnlessAnEarlierOneDecides) {
    // The user has made six shows. The two events differ only in the number wanted by c1, 4 or 5,
    // and only the first is met.
    const std::string special = R"("special0":{"key":%d,"relp":"GT","value":1,"c1":{"s":1,"e":1,"relp":"GE","v":%d},
                                               "c2":{"s":0,"e":3,"v":1}})";
    live({
        format(special.c_str(), 1, 4),
        format(special.c_str(), 2, 5),
        R"("worthLevel":{"key":3,"base":{"DE":6}})",
        R"("default":{},"worthLevel":{"key":4,"base":{"DE":6}})",
        R"("replenishWorth":{"key":2,"condition":{},"active":{"default":{}}})",
        R"("eventTotalWorthRange":{"key":5,"lower":2,"upper":3},"worthInterval":{"key":5})",
        R"("replenishWorth":{"key":1,"condition":{},"active":{}})",
    });
    // The answers are dropped; what counts is the change each question makes. Key 1 receives its
    // backup and doubles from 1.02 to 2.04, while key 2 keeps its 1.02.
    for (const int number : {0, 1, 2, 3})
        holds(number);
    EXPECT_FLOAT_EQ(counters().getUnsendWorthUSD(1), 2.04f) << "four early shows earn the backup";
    EXPECT_FLOAT_EQ(counters().getUnsendWorthUSD(1000), 0);
    EXPECT_FLOAT_EQ(counters().getUnsendWorthUSD(2), 1.02f);
    // From a base of 6 the next of the levels 5, 10 and 20 is 10. Each further question moves up
    // one level, so the second reaches 20 and the third finds none left.
    EXPECT_EQ(counters().getV3SendedWorthLevel(3), 10);
    EXPECT_EQ(counters().getV3SendedWorthLevel(4), 0);
    EXPECT_TRUE(holds(2));
    EXPECT_FALSE(holds(2)) << "the last level has been reached";
    // The "active" part fails here, and the backup of key 2 is emptied all the same.
    holds(4);
    EXPECT_NEAR(counters().getUnsendWorthUSD(2000), 0, 1e-6);
    counters().updataUnsendWorthUSD(1000, 7);
    holds(6);
    // The backup replaces what key 1 had gathered: the result is 7 and not 2.04 + 7.
    EXPECT_EQ(counters().getUnsendWorthUSD(1), 7) << "an active user's event sends the backup";
    EXPECT_EQ(counters().getUnsendWorthUSD(1000), 0);

    // Each video adds 0.6 to the 1.02 from live(). The first total, 1.62, is below the lower bound
    // of 2 and shows as 0; then come 2.22 and 2.82; 3.42 is held at the upper bound of 3 and stays
    // there.
    for (const float gathered : {0.0f, 2.22f, 2.82f, 3.0f, 3.0f}) {
        recordImpression("video", AdType_Video_Admob, 600);
        EXPECT_FLOAT_EQ(counters().getUnsendWorthUSD(5), gathered);
    }
}
