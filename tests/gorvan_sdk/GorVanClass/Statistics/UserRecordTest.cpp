#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/ServerSendController.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/AdFigures.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DayNumbers.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataDay.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/NumberList.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/ReportRecords.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/gorvan_sdk/Gateways.h"

using namespace engine;
using namespace testing;
using namespace gtuser2;
using gorvan::kSecondsPerDay;
using standin::Reply;

namespace {

// The user's whole state as one JSON object, in which a day's figures stand as text under the
// day's index counted from the first login, "0" to "729".
const gorvan::Setting<std::string> kRecord{"user_data_gt_214_201"};
const gorvan::Setting<std::string> kWaitingProps{"user_data_gt_unsendList_prop_202"};

// Parses the saved text again on each call, so a change that is still only in memory does not
// show.
Json stored(const std::string& key) {
    return Json::parse(kRecord.get())[key];
}

// Joins the "ai" numbers in the order of the records, so a comparison covers the order as well as
// the members.
std::string indexesIn(const Json& records) {
    std::vector<int> indexes;
    for (const Json& record : records.asArray())
        indexes.push_back(record["ai"].asInt());
    return gorvan::numberlist::join(indexes);
}

// The base class is constructed before `user` is bound, so its preparations precede getInstance().
// Tests count from zero and therefore need a user without a past.
struct UserRecord : support::ReportTest {
    // Time passes between pause and resume, so it counts as absence, not as play. More than 120
    // seconds away starts a new use.
    void leaveFor(double seconds) {
        user.onPause();
        settle();
        Clock::advance(seconds);
        user.onResume();
        settle();
    }

    /// The days of the upload that a change causes after so long; "none" without one.
    std::string uploadAfter(double seconds) {
        // Earlier requests are dropped first, or last() could return an old upload where the
        // change caused none. The gem is merely the change that makes an upload due.
        server.forgetRequests();
        Clock::advance(seconds);
        user.userGotGem(1);
        settle();
        const Json upload = last("user record");
        std::string days;
        // Indexes are joined without a separator: "01" means days 0 and 1, and "0729" means days 0
        // and 729.
        for (const auto& day : upload["days"].asObject())
            days += day.first;
        return upload.isNull() ? "none" : days;
    }

    GTUser& user = *GTUser::getInstance();
};

} // namespace

// A day is fourteen fields, the first of which must not be 0; thirteen or fifteen fields give an
// empty day. Within a valid one, "x" reads as 0, empty list entries vanish and missing parts
// become 0. A level with a part too many keeps its state but loses its time, so "7*2*31*9" becomes
// "7*2*0". Repeated levels both stay, whereas the later "b*2" replaces "b*1" among the placements.
TEST(DayText, IsReadLenientlyAndWrittenInOneForm) {
    const std::pair<std::string, std::string> kCases[] = {
        {"1,300,2,1,1,0,0,0,0.000,0,0,12*1*95,After*1*1*1*0*0,11*0", "same"},
        {"1,1,2,3,4,5,6,7,8.250,9,10,N,N,N", "same"},
        {"1,x,0,0,0,0,0,0,1,0,0,7*2||7*2*31*9|5,b*1|a*1*2*3*4|b*2|,3",
         "1,0,0,0,0,0,0,0,1.000,0,0,7*2*0|7*2*0|5*0*0,a*1*2*3*4*0|b*2*0*0*0*0,3*0"},
        {"0,1,2,3,4,5,6,7,8.250,9,10,N,N,N", ""},
        {"1,1,2,3,4,5,6,7,8.250,9,10,N,N", ""},
        {"1,1,2,3,4,5,6,7,8.250,9,10,N,N,N,N", ""},
    };
    for (const auto& [text, written] : kCases)
        EXPECT_EQ(GTDataDay(text).toJsonString(), written == "same" ? text : written);

    // A long list of levels must survive the way to text and back without being cut.
    GTDataDay busy;
    busy.loginGame().levels.resize(20'000);
    EXPECT_THAT(GTDataDay(busy.toJsonString()).figures().levels, SizeIs(20'000));
}

TEST(DayNumbers, CountFrom1900) {
    support::useTimeZone("EAST-9");
    // 1900 was no leap year, so 1 March is day 31 + 28 = 59. Years before 1900 add nothing, which
    // leaves 31 + 28 + 31 + 30 = 120 for May 1899. The last value is local midnight of 2 January
    // 1970, nine hours ahead of UTC: 25567 + 1.
    EXPECT_THAT((std::array{daysTo19000101(1900, 3), daysTo19000101(2000, 3), daysTo19000101(2024, 14),
                            daysTo19000101(1899, 5), localDayTo19000101(-9 * 3600 + kSecondsPerDay)}),
                ElementsAre(59, 36584, 45686, 120, 25568));
}

TEST(DeviceId, SettlesOnTheFirstRealOne) {
    support::Phone phone;
    phone.java.answer("getLocalSharedDeviceId", "shared");
    EXPECT_EQ(DeviceIdUtils::getDeviceId(), "");
    // The order matters, as the answers build on each other. Fifty equal letters are no real id,
    // so the shared one stands in for it without being kept; "real" then replaces it and stays,
    // even when "other" is set later.
    for (const auto& [id, answer] : {std::pair{std::string(50, 'r'), "shared"}, {"real", "real"}, {"other", "real"}}) {
        GorvanFile::getInstance()->setDeviceId(id);
        EXPECT_EQ(DeviceIdUtils::getDeviceId(), answer);
    }
}

TEST_F(UserRecord, CountsUsesLevelsAndPlacementsOfTheDay) {
    // Play adds up to 10 + 5 + 40 + 55.5 seconds, stored as 110. Setup and the absences of 121 and
    // 500 seconds make three uses; those of 120 and 30 do not count.
    user.setup(4);
    user.addStartLevel(11);
    Clock::advance(10);
    leaveFor(120);
    leaveFor(121);
    Clock::advance(5);
    // Level 99 was never started, so the win is counted but the list of levels gets no entry for
    // it.
    user.addWinLevel(99, 1);
    user.addStartLevel(12);
    Clock::advance(40);
    leaveFor(30);
    Clock::advance(55.5);
    // Level 12 has run for 40 + 55.5 seconds without the pause of 30, which gives "12*2*95", where
    // 2 stands for failed.
    user.addFailLevel(12);
    leaveFor(500);

    // Commas, bars and stars separate the parts of the record, so they are taken out of the name,
    // and this call counts for "After".
    user.shouldDisplayPlacement("A,f|t*er");
    user.shouldDisplayPlacement("After");
    user.cancelDisplayPlacement("After");
    user.hasDisplayPlacement("After", true, "id");
    user.hasDisplayPlacement("After", false, "id");
    // Three displays are asked for in all, yet no value of the placement reaches 3: the request
    // without a network is not added to the two before it.
    phone.java.answer("isNetworkAvailable", false);
    user.shouldDisplayPlacement("After");
    user.cancelDisplayPlacement("After");
    user.clickPlacement("After");

    // The last list has an entry per use, with the level and its state when that use began: none
    // yet at setup, 11 still open after 121 seconds, 12 failed after 500.
    EXPECT_EQ(stored("0").asString(), "1,110,3,2,1,1,0,0,0.000,0,0,11*0*0|12*2*95,After*2*2*2*1*1,-1*0|11*0|12*2");
    EXPECT_EQ(stored("totalAdShow").asInt(), 2);
    EXPECT_EQ(GorvanFile::getInstance()->gASSN(), 3);
    EXPECT_THAT(user.getInterShouldShowCount({"After", "A,fter"}), Pair(2, 2));
    EXPECT_TRUE(user.isOneDayUserLoginAndPlay(0));

    // Packing a day later adds neither play time nor a used day by itself.
    Clock::advance(kSecondsPerDay);
    user.packToServer();
    EXPECT_EQ(user.getTotalGameTime(), 110);
    EXPECT_EQ(user.getSomeDayUseCount(0), 3);
    EXPECT_EQ(user.getUserTotalUseDays(), 1);
}

// The two shifts differ by 2 seconds so that they cannot cancel out. By the wall clock the level
// would last 58 seconds, or 38 without the 20 of absence, instead of the 40 really played.
TEST_F(UserRecord, ASetClockChangesNoUseNoPlayAndNoLevelsTime) {
    user.setup(1);
    user.addStartLevel(5);
    Clock::advance(20);
    Clock::shiftWall(600);
    leaveFor(10);
    Clock::shiftWall(-602);
    leaveFor(10);
    Clock::advance(20);
    user.addWinLevel(5, 1);
    EXPECT_EQ(stored("0").asString(), "1,40,1,1,1,0,0,0,0.000,0,0,5*1*40,N,-1*0");
}

TEST_F(UserRecord, AFirstLoginThatLiesAheadMovesToToday) {
    constexpr int kDaysAhead = 30;
    Clock::shiftWall(kDaysAhead * kSecondsPerDay);
    user.setup(1);
    leaveFor(500);
    EXPECT_EQ(user.getSomeDayUseCount(0), 2);

    // With the clock put back, the first login lies 30 days ahead. It moves to today and day 0
    // keeps its two uses, to which this absence adds the third.
    Clock::shiftWall(-kDaysAhead * kSecondsPerDay);
    leaveFor(500);
    EXPECT_EQ(user.getTodayIndex(), 0);
    EXPECT_EQ(user.getSomeDayUseCount(0), 3);
    for (int day = 1; day <= 4; ++day) {
        ServerSendController::getInstance()->resetAllOnPause();
        EXPECT_NE(uploadAfter(kSecondsPerDay), "none");
        EXPECT_EQ(user.getTodayIndex(), day);
    }
    // The first absence took 500 seconds, and the login was moved at the pause that followed the
    // correction. Had the resume moved it, this would be 1000.
    EXPECT_EQ(stored("firstLoginTime").asInt(), static_cast<int>(support::kSomeNoon) + 500);

    // A time this far in the past is not believed: nothing is sent and the first login stays put,
    // so day 5 is still day 5 once the clock is right.
    Clock::fix(1000); // A flat battery.
    EXPECT_EQ(uploadAfter(0), "none");
    Clock::fix(support::kSomeNoon + 5 * kSecondsPerDay);
    EXPECT_EQ(user.getTodayIndex(), 5);
}

TEST_F(UserRecord, ReadsBackWhatItStoredAndLeavesItAloneBeforeSetup) {
    user.setup(1);
    user.purchase(1, 2, 1.5f, 0, {{3, 1}, {5, 2}}, 0, 0);
    user.userGotGem(9);
    user.userAlterGem(-5);
    user.customInt(1, 11);
    user.setCustomInt(75, 12);
    // Custom numbers outside the accepted ranges are ignored; the comparison with the whole record
    // below would show a stray key.
    for (const int outside : {-1, 2, 76, 300, 301})
        user.setCustomInt(outside, 13);
    user.setCustomIntAndNoAtOnceSendToServer(6, 14);
    user.setMaxLv(3);
    EXPECT_EQ(stored("customInt6").asInt(), 14) << "a new highest level saves the record";
    user.customInt5add(2);
    user.updateCustomIntDic({{1, 7}, {2, 0}, {18, 99}});
    user.dbgInfo("it's");
    user.appendDbgInfo(" \"so\"");

    // A second setup() reads the record back and may change two things, the uses of the day and
    // their total. Both are set in the copy, and everything else must match to the letter.
    Json::Object before = Json::parse(kRecord.get()).asObject();
    user.setup(1);
    EXPECT_EQ(stored("0").asString(), "1,0,2,0,0,0,0,0,1.500,1,5,N,N,-1*0|-1*0");
    before["0"] = stored("0");
    before["totalUseCount"] = 2;
    EXPECT_EQ(kRecord.get(), Json(before).dump());
    for (const auto& [key, value] : Json::Object{{"customInt1", 11},
                                                 {"customInt2", 0},
                                                 {"customInt5", 2},
                                                 {"customInt75", 12},
                                                 {"gemCount", 4},
                                                 {"totalCostGem", 5},
                                                 {"totalPay", 1.5},
                                                 {"props", "3:1|5:2"},
                                                 {"dbg", "its \"so\""}})
        EXPECT_EQ(stored(key).dump(), value.dump()) << key;
    // Entries 18 to 41 hold the 24 ad figures, so the 99 given for 18 is overwritten with 0, as no
    // ad has been shown. Entry 2 was set to 0 and is left out.
    EXPECT_THAT(stored("customInts").asString(), AllOf(StartsWith("1:7|18:0|19:0|"), HasSubstr("|41:0")));
    EXPECT_EQ(gorvan::Setting<int>{"gtu2128919_r_6"}.get(), 9);

    const std::string text = kRecord.get();
    // A user that has not been set up must not save, or it would overwrite the stored record with
    // an empty one.
    GTUser early;
    early.addStartLevel(1);
    early.appendDbgInfo("lost");
    EXPECT_EQ(kRecord.get(), text);
}

TEST_F(UserRecord, CountsNothingOutsideItsDays) {
    user.setup(1);
    // Indexes run from 0 to 729. On day 730 the index is -1, and the purchase is neither counted
    // nor sent; one day earlier, counting works again.
    Clock::fix(support::kSomeNoon + 730 * kSecondsPerDay);
    user.addStartLevel(1);
    user.purchase(1, 2, 3, 4, {}, 5, 6);
    EXPECT_EQ(user.getTodayIndex(), -1);
    EXPECT_EQ(uploadAfter(0), "none");
    EXPECT_EQ(user.getUserTotalPayCount(), 0);
    Clock::shiftWall(-kSecondsPerDay);
    EXPECT_EQ(uploadAfter(0), "0729");

    // The days are visited out of order, and the name holds a quote, a letter beyond ASCII and a
    // line break. Parsing the record and writing it again must yield the same text.
    for (const int day : {2, 7, 100, 72, 10}) {
        Clock::fix(support::kSomeNoon + day * kSecondsPerDay);
        user.clickPlacement("\"é\n");
    }
    for (const char* day : {"2", "7", "100", "72", "10"})
        EXPECT_THAT(stored(day).asString(), HasSubstr("\"é\n*0*0*0*1*0")) << day;
    EXPECT_EQ(kRecord.get(), Json::parse(kRecord.get()).dump()) << "the days stand in the order of their keys";
}

TEST_F(UserRecord, TheAdsFiguresStandInTheGatewaysOrder) {
    using enum ad::AdShowType;
    const std::tuple<const char*, ad::AdShowType, int> kUnits[] = {
        {"gorvan", Interstitial, 1}, {"admob", Banner, 2}, {"admob", Interstitial, 3},
        {"admob", Interstitial, 4},  {"admob", Video, 5},  {"facebook", Interstitial, 6},
        {"facebook", Video, 8}};
    // The number of shows doubles as the id, and a show is worth 0.5. Distinct numbers make a
    // figure in the wrong place visible.
    for (const auto& [platform, type, shows] : kUnits) {
        const std::string id = std::to_string(shows);
        ad::AdWorthStatistic::getInstance()->insertValueToMap(id, {id, type, ad::AdType_Unknown, platform, shows});
        for (int show = 0; show < shows; ++show)
            ad::AdWorthDataUtils::getInstance()->addUserTotalAdWorthForAdType(id, 0.5f);
    }
    // Mostly pairs of shows and worth in thousandths. AdMob's two interstitials give 3 + 4 = 7
    // shows and 3500; all interstitials 1 + 3 + 4 + 6 = 14 and 7000; the last pair is the total,
    // 29 and 14500.
    EXPECT_THAT(gorvan::adFigures(), ElementsAre(1, 500, 4, 5, 6, 8, 6, 3000, 8, 4000, 2, 1000, 7, 3500, 5, 2500, 2,
                                                 1000, 14, 7000, 13, 6500, 29, 14500));
    user.setup(1);
    uploadAfter(0);
    EXPECT_THAT(last("user record")["dcl"].asString(), AllOf(StartsWith("18:1|19:500|"), HasSubstr("|11203:3|")));
    EXPECT_EQ(last("user record")["ci2"].asInt(), 14500);
}

// Later days confirm a day at most once each, and the third confirmation ends its uploads.
// "submit" keeps these counts by day index.
TEST_F(UserRecord, ADayIsUploadedUntilThreeLaterDaysHaveConfirmedIt) {
    user.setup(1);
    EXPECT_EQ(uploadAfter(10), "0");
    EXPECT_EQ(uploadAfter(10), "0");
    user.packToServer();
    settle();
    EXPECT_EQ(count("user record"), 1u) << "nothing has changed";

    // Applies to one request. A failed upload does not start the waiting time, so the next change
    // goes out at once.
    server.answerWith("user record", Reply::text(R"({"status":"1"})").gzipped(), 1);
    EXPECT_EQ(uploadAfter(kSecondsPerDay), "01");
    EXPECT_EQ(uploadAfter(0), "01") << "the last one has failed";
    EXPECT_EQ(uploadAfter(119), "none");
    // After a confirmed upload, 120 seconds must pass. Day 0 travels with six confirmed uploads of
    // day 1, the one before this loop and five in it; the seventh carries today alone.
    for (int upload = 2; upload <= 6; ++upload)
        EXPECT_EQ(uploadAfter(upload == 2 ? 1 : 120), "01");
    EXPECT_EQ(uploadAfter(120), "1");
    Clock::shiftWall(-3600);
    EXPECT_EQ(uploadAfter(119), "none");
    EXPECT_EQ(uploadAfter(1), "1") << "whatever the clock says";

    EXPECT_EQ(uploadAfter(kSecondsPerDay), "012");
    EXPECT_EQ(uploadAfter(kSecondsPerDay), "0123");
    // On day 3 the wait is 300 seconds. Day 0 has now been confirmed on days 1, 2 and 3 and drops
    // out.
    EXPECT_EQ(uploadAfter(299), "none");
    EXPECT_EQ(uploadAfter(1), "123");
    EXPECT_THAT(stored("submit").asString(), StartsWith("3,2,1,0,0,"));
}

TEST_F(UserRecord, AnUploadThatIsConfirmedOnTheNextDayCountsForNeither) {
    user.setup(1);
    // The reply is held back until the wall clock has moved to day 2. The upload belongs to day 1,
    // so its confirmation raises no count; the next upload confirms days 0 and 1.
    server.delay("user record", 3, 1);
    EXPECT_EQ(uploadAfter(kSecondsPerDay), "01");
    Clock::shiftWall(kSecondsPerDay);
    user.clickPlacement("After");
    giveUp();
    EXPECT_THAT(stored("submit").asString(), StartsWith("0,0,0,"));
    EXPECT_EQ(uploadAfter(120), "012");
    EXPECT_THAT(stored("submit").asString(), StartsWith("1,1,0,"));
}

TEST_F(UserRecord, ADayThatAnEarlierVersionHasSentIsNotSentAgain) {
    std::vector<int> submits(730);
    submits[0] = 1;
    const std::string day = "1,5,1,0,0,0,0,0,0.000,0,0,N,N,N";
    // A handmade record with just these keys, where the 1 for day 0 means that the day is done. In
    // a record that setup() began, the same 1 is the first of three confirmations.
    kRecord.set(Json(Json::Object{{"firstLoginTime", support::kSomeNoon - 2 * kSecondsPerDay},
                                  {"submit", gorvan::numberlist::join(submits)},
                                  {"props", "3:1|3:9||5:2"},
                                  {"0", day},
                                  {"1", day}})
                    .dump());
    user.setup(1);
    EXPECT_EQ(uploadAfter(0), "12");
    // Of two entries for prop 3 the first is kept, and the empty one is dropped.
    EXPECT_EQ(last("user record")["pps"].asString(), "3:1|5:2");
}

TEST_F(UserRecord, TimersShareAnUploadAndNoteTheUsesOfTheFirstDay) {
    support::Phone::configure("is_test_open", "log_custom_for_gt_use_count", "true");
    user.setup(1);
    // Two changes in quick succession must end in one upload that carries the later value too.
    user.setCustomInt3(1);
    user.setCustomInt4(2);
    support::runFor(1);
    EXPECT_EQ(count("user record"), 1u);
    EXPECT_EQ(last("user record")["ci4"].asInt(), 2);

    // Custom number 22 receives the uses of the first day. The absence of a day starts another
    // use, but on day 1, so the number stays 1.
    support::skip(61);
    EXPECT_EQ(user.getCustomInt(22), 1);
    leaveFor(kSecondsPerDay);
    support::skip(61);
    EXPECT_EQ(user.getCustomInt(22), 1);
}

// Blacklisting stops the requests, not the local counts.
TEST_F(UserRecord, ABlacklistedDeviceCountsButSendsNothing) {
    GorvanFile::getInstance()->setDeviceId("tester");
    user.addStatisticsBlacklist("tester");
    user.setup(1);
    user.purchase(1, 2, 3, 4, {{1, 1}}, 5, 6);
    settle();
    EXPECT_EQ(count("user record") + count("props") + count("purchases"), 0u);
    EXPECT_EQ(user.getUserTotalPayCount(), 1);
}

TEST_F(UserRecord, APurchaseNamesThePropsThatItGranted) {
    GorvanFile::getInstance()->setMaxLevel(8);
    user.setup(1);
    Clock::advance(119);
    user.purchase(21, 22, 0.5f, 23, {{7, 2}, {3, 5}}, 24, 25);
    settle();

    // "pt" is the first login plus 119 seconds, and "ptm" the full minutes in 119 seconds, 1.
    // "gais" lists the numbers of the granted props. randomUUID is removed because the expected
    // text cannot know it.
    Json::Object purchase = last("purchases")["props"][0].asObject();
    EXPECT_EQ(GTDataPurchase::create(Json(purchase).dump()).value().toJson(), Json(purchase));
    EXPECT_FALSE(GTDataPurchase::create("{"));
    purchase.erase("randomUUID");
    EXPECT_EQ(Json(purchase).dump(),
              R"({"ai":1,"cdi":0,"ci1":24,"ci2":25,"cml":8,"deviceId":"","flt":1750075200,"gais":[1,2],"lsl":23,)"
              R"("lth":0,"pid":22,"pltid":21,"pm":0.5,"pt":1750075319,"ptm":1})");
    // Props are numbered by ascending id, not in the order of the call, so prop 3 with its count
    // of 5 comes first.
    const GTDataProp first = GTDataProp::create(last("props")["props"][0].dump()).value();
    EXPECT_THAT((std::array{first.ai, first.pid, first.pc}), ElementsAre(1, 3, 5));

    GTDataPurchase other;
    EXPECT_FALSE(other.init("{"));
    EXPECT_TRUE(other.init(21, 22, 0.5f, std::vector{1, 2}, 24, 25, 23, 0, 119, first.flt));
    // init() takes the next purchase number; it is set back to 1 so that the records can be
    // compared.
    EXPECT_EQ(other.ai, 2);
    other.ai = 1;
    EXPECT_EQ(other.toJson(), last("purchases")["props"][0]) << "ten values in their order make the same record";
    EXPECT_EQ(last("user record")["fpl"].asInt(), 8);
}

TEST_F(UserRecord, OverlappingPropReportsLoseNothing) {
    const auto waiting = [] { return indexesIn(Json::parse(kWaitingProps.get())); };
    user.setup(1);
    server.refuse("props");
    // Makes two records, one for prop 1 and one for the prop in the map; the next call makes the
    // third.
    user.updatePropNum(0, 1, 1, 0, {{4, 1}}, 0, 0);
    user.updatePropNum(0, 2, 1, 0, {}, 0, 0);
    giveUp();
    EXPECT_EQ(waiting(), "1,2,3");

    server.behave();
    // The reply to records 1 to 4 is still on its way when the fifth is made. It must clear just
    // those four, while the "timeout" answer leaves 5 waiting.
    server.delay("props", 3, 1);
    user.updatePropNum(0, 3, 1, 0, {}, 0, 0);
    settle();
    EXPECT_EQ(indexesIn(last("props")["props"]), "1,2,3,4");
    server.answerWith("props", Reply::ok(Json::Object{{"info", "timeout"}}).gzipped(), 1);
    user.updatePropNum(0, 4, 1, 0, {}, 0, 0);
    giveUp();
    EXPECT_EQ(waiting(), "5");

    user.updatePropNum(0, 5, 1, 0, {}, 0, 0);
    settle();
    EXPECT_EQ(kWaitingProps.get(), "");

    // One record for prop 6 itself and 410 from the map, not merged although the map has a 6 as
    // well. Numbering goes on after 6, so they run from 7 to 417.
    GTUser::PropCounts many;
    for (int prop = 0; prop < 410; ++prop)
        many[prop] = 1;
    server.garble("props");
    user.updatePropNum(0, 6, 1, 0, many, 0, 0);
    giveUp();
    EXPECT_THAT(waiting(), AllOf(StartsWith("7,8,"), EndsWith(",417")));
}

TEST_F(UserRecord, TheProbeHandsOnWhatItHears) {
    // The callbacks write to this list later, so both have to run before the test ends; settle()
    // and giveUp() see to that.
    std::vector<std::string> heard;
    user.neworkIsOk([&](const std::string& reply) { heard.push_back(reply); });
    settle();
    server.refuse("statistics probe");
    user.neworkIsOk([&](const std::string& reply) { heard.push_back(reply); });
    giveUp();
    EXPECT_THAT(heard, ElementsAre(R"({"status":1})", "NETWORK_FAIL"));
}
