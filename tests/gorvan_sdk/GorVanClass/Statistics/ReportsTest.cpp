/*
 * Checks the reports on levels, retention, the last day of use and behaviour by reading the
 * requests that reach a test server. A test sets answers for Java and the server, calls start(),
 * acts through the statistics singletons, and lets settle() finish the traffic before it looks at
 * last() or count(). Most values travel in arrays without names, so the expectations fix the
 * position of each value. Time passes only on the simulated clock, and leaveFor moves it while the
 * app is paused.
 */
#include "engine/input/EventDispatcher.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/UserBehaviorData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "tests/support/gorvan_sdk/Gateways.h"

using namespace engine;
using namespace testing;
using gorvan::kSecondsPerDay;
using standin::Reply;

namespace {

constexpr int kNoon = static_cast<int>(support::kSomeNoon);
// 1750075200 / 86400 is 20255 with the remainder cut off, the day number that also serves as a key
// in stored values.
constexpr int kFirstDay = kNoon / kSecondsPerDay;

// Both ends are included, so 0 to 5 gives six values. The result is text, which lets several
// slices be joined in one comparison.
std::string slice(const Json& array, std::size_t first, std::size_t last) {
    Json::Array items;
    for (std::size_t index = first; index <= last; ++index)
        items.push_back(array[index]);
    return Json(items).dump();
}

// The base is built first, then the references below fetch their singletons, and only then does
// the constructor's body set the app version. A singleton that asked for the version while being
// created would not get 77.
struct Reports : support::ReportTest {
    Reports() { phone.java.answer("getAppVersion", 77); }

    // Traffic is settled before the clock moves, so requests caused by the pause do not mix with
    // those of the return.
    void leaveFor(double seconds) {
        retained.applicationOnPause();
        settle();
        Clock::advance(seconds);
        retained.applicationOnResume();
        settle();
    }

    GorvanFile& file = *GorvanFile::getInstance();
    GorvanLevelStatistics& levels = *GorvanLevelStatistics::getInstance();
    GorvanRetained& retained = *GorvanRetained::getInstance();
    UserBehaviorData& behavior = *UserBehaviorData::getInstance();
};

} // namespace

TEST_F(Reports, ALevelsRecordRepeatsWhatWasNotAcknowledged) {
    start();
    EXPECT_EQ(slice(last("level")["f"], 0, 5), "[0,77,3,1,1,0]");
    EXPECT_THAT(last("level")["h"].asArray(), SizeIs(5));
    // The record sent at the start is for the server only and adds no play to the local history.
    EXPECT_EQ(LevelActionStatistics::getInstance()->getTotalLevelOpenNum(0, INT_MAX), 0);

    levels.levelFail_statistics(3, 4, 0, 0, "");
    levels.levelFail_statistics(3, 4, 0, 0, "");
    settle();
    EXPECT_EQ(last("level")["f"][5].asInt(), 0) << "an end without a start has no seconds";
    file.setLevelAdClick(4, 2);
    file.addTotalBannerAdClickNum();
    levels.setLevelGameSpareForIndex(9, 7);
    // The level's spares run from 0 to 9. Number 9 fills the last place of "f", and the 8 given
    // for number 10 appears nowhere in it.
    levels.setLevelGameSpareForIndex(10, 8);
    levels.setPlayerGameSpareForIndex(0, 9);
    // Status 2 is not an acknowledgement, so what these records carried has to be sent again.
    server.answerWith("level", Reply::text(R"({"status":2})"), 2);
    levels.levelStart_statistics(3, 5);
    Clock::advance(75);
    const auto win = [&] {
        levels.levelFinish_statistics(3, 5, 21, 9000, 2, 30, 40, "shots & more");
        settle();
        return last("level");
    };

    const Json first = win();
    // The record opens with level 5, version 77, type 3 and state 2 for a win. The clicks set
    // above, 2 and 1, stand at places 13 and 14.
    EXPECT_EQ(first["f"].dump(), "[5,77,3,2,1,75,75,21,9000,2,30,40,1,2,1,0,0,0,0,0,0,0,0,0,0,0,0,0,0,7]");
    EXPECT_EQ(slice(first["g"], 1, 23), "[6,0,0,40,77,75,0,1,0,0,0,0,9,0,0,0,0,0,1750032000,3,77,0,0]");
    EXPECT_EQ(gorvan::scrambler::unpack(first["r"].asString()), "shots & more");
    EXPECT_FALSE(first.contains("h"));
    // The clicks come again because the first win was not acknowledged. After the second win they
    // are settled, and the third record shows zeros.
    EXPECT_EQ(slice(win()["f"], 12, 14), "[1,2,1]");
    file.setSendScreenRecordFinished(5);
    const Json third = win();
    EXPECT_EQ(slice(third["f"], 4, 4) + slice(third["f"], 13, 14), "[0][0,0]");
    EXPECT_FALSE(third.contains("r"));
    EXPECT_EQ(last("user record")["lv"].asInt(), 6);

    Clock::advance(kSecondsPerDay);
    levels.statistics_uploadReplay(1, 2, REPLAY_STATE{3}, "", {11, 12, 13, 14, 15, 16, 17, 18});
    settle();
    // This is the midnight that began the first day, although the replay is sent a day later.
    EXPECT_EQ(last("replay")["p_i"][0].asInt(), 1750032000);
    // The first two numbers of the list change places on the way: 11, 12 arrives as 12, 11.
    EXPECT_EQ(slice(last("replay")["p_i"], 2, 13), "[77,1,2,3,12,11,13,14,15,16,17,18]");
}

TEST_F(Reports, EachKindOfClickHasItsPlaceInALevelsRecord) {
    const std::function<void(GorvanFile&)> kCounters[] = {&GorvanFile::addTotalInterstitialAdClickNum,
                                                          &GorvanFile::addTotalBannerAdClickNum,
                                                          &GorvanFile::addTotalInterstitialAdValidClickNum,
                                                          &GorvanFile::addTotalInterstitialAdValidClickNum_admob,
                                                          &GorvanFile::addTotalInterstitialAdValidClickNum_facebook,
                                                          &GorvanFile::addTotalInterstitialAdClickNum_admob,
                                                          &GorvanFile::addTotalInterstitialAdClickNum_facebook};
    // The first counter is raised once, the second twice and so on, so each number in the record
    // tells which counter filled that place.
    for (int clicks = 1; const auto& add : kCounters) {
        for (int click = 0; click < clicks; ++click)
            add(file);
        ++clicks;
    }
    start();
    const Json player = last("level")["g"];
    EXPECT_EQ(slice(player, 3, 3) + slice(player, 8, 12) + slice(player, 22, 22), "[1][2,3,4,5,6][7]");
}

TEST_F(Reports, AUserWhoIsNotSampledIsCountedAllTheSame) {
    file.setLevelStatisticsUser(false);
    start();
    const auto play = [&] {
        levels.levelStart_statistics(3, 2);
        Clock::advance(30);
    };
    play();
    levels.levelFail_statistics(3, 2, 0, 0, "");
    play();
    levels.levelQuit_statistics(3, 2, 0, 0, "");
    play();
    levels.levelReplay_statistics(3, 2, 0, 0, "");
    settle();
    EXPECT_EQ(count("level"), 0u);
    // Three plays of 30 seconds add only 60 to the total.
    EXPECT_THAT((std::array{file.getLevelFailNum(2), file.getLevelQuitNum(2), file.getLevelTotalTimeSec()}),
                ElementsAre(1, 1, 60));
    // Each entry is level, end and seconds. The user's record has its own codes for the end: 2 for
    // a failure, 4 for a quit and 3 for a replay, unlike LEVEL_STATE.
    EXPECT_THAT(last("user record")["days"]["0"].asString(), HasSubstr(",0*0*0|2*2*30|2*4*30|2*3*30,"));
    EXPECT_EQ(LevelActionStatistics::getInstance()->getLastLevelAction(1).at(0).end_state, LEVEL_STATE::Replay);
}

TEST_F(Reports, RetentionWaitsForTheServersDateAndTellsOfTheDeviceOnce) {
    phone.java.answer("getCountryCode", "");
    phone.java.answer("getDeviceCountryCode", "NZ");
    phone.java.answer("getTotalMemory", 4321);
    // This reply is accepted but carries no date, and without the server's date no retention
    // report may go out.
    server.answerWith("retention date", Reply::ok());
    start();
    settle();
    const std::size_t questions = count("retention date");
    giveUp();
    EXPECT_EQ(count("retention date"), questions) << "a reply without a date ends the asking";
    EXPECT_EQ(count("retention"), 0u);

    server.behave();
    gtuser2::GTUser::getInstance()->userCostGem(6);
    settle();
    // The test must stop here on failure, since the first request is read below by its index.
    ASSERT_EQ(count("retention"), 1u);
    const Json values = last("retention")["i"];
    EXPECT_THAT(server.requests("retention")[0].payload, StartsWith(R"([{"i": [")" + file.getRandomUUID() + "\", "));
    EXPECT_EQ(slice(values, 1, 14), R"([1750075225,0,0,0,0,0,0,0,0,0,0,77,77,"Desktop"])");
    // The empty country code makes the report fall back on the device's country.
    EXPECT_EQ(values[17].asString(), "NZ");
    EXPECT_NE(values[20].asString(), "");
    EXPECT_EQ(slice(values, 61, 75), "[1,1,0,0,6,0,1,0,0,0,4321,0,0,0,2]");

    leaveFor(10);
    EXPECT_EQ(count("retention"), 1u) << "it is due once a day";
    leaveFor(kSecondsPerDay);
    // Details of the device go out once; later reports keep the places, so the positions of other
    // values hold, but leave them empty.
    EXPECT_EQ(slice(last("retention")["i"], 14, 18), R"(["","","","",""])");
    EXPECT_EQ(last("retention")["i"][20], Json(""));
}

TEST_F(Reports, RetentionTellsOfANewInstallSourceAtOnce) {
    start();
    adsource::AdSourceUtils::getInstance()->receiveAdSource(
        "s2s",
        create<adsource::AdSource>(adsource::ServerToServer, "push", "campaign", "creative", "NZ", 1.5f, "", ""));
    settle();
    const Json values = last("retention")["i"];
    EXPECT_EQ(slice(values, 19, 19) + slice(values, 21, 24), R"(["push"]["campaign","creative","NZ",1.5])");
}

TEST_F(Reports, TheReturnBitsReachToDay320) {
    start();
    int today = 0;
    // std::exchange returns the previous day while storing the new one, so each step is the
    // difference. From 33 to 20 it is negative and sets the clock back 13 days.
    for (const int day : {1, 32, 33, 20, 320, 500})
        leaveFor((day - std::exchange(today, day)) * kSecondsPerDay);
    // Ten numbers of 32 bits hold days 1 to 320, with day n at bit n - 1. Days 1 and 32 set the
    // lowest and highest bit of the first, day 33 the lowest of the second and day 320 the highest
    // of the tenth. Day 20, reached by setting the clock back, and day 500 leave no bit.
    EXPECT_EQ(slice(last("retention")["i"], 2, 11), "[-2147483647,1,0,0,0,0,0,0,0,-2147483648]");
}

TEST_F(Reports, TheLastDayOfUseIsReportedUntilAcknowledged) {
    start();
    Clock::advance(100);
    leaveFor(120);
    Clock::advance(50);
    leaveFor(121);
    // Two refusals keep the first day waiting until the third request, which is sent two days
    // after it.
    server.refuse("last day", 2);
    leaveFor(kSecondsPerDay);
    giveUp();
    leaveFor(kSecondsPerDay);
    // The use is 100 + 50 = 150 seconds; the 120 and 121 seconds away are not part of it.
    EXPECT_EQ(last("last day")["i"], Json(Json::Array{kFirstDay + 2, kNoon, 150, 2, 2}));
    leaveFor(1);
    EXPECT_EQ(count("last day"), 3u);
    leaveFor(kSecondsPerDay);
    // The second value is noon of the day reported, not the moment of use, which was more than six
    // minutes past noon.
    EXPECT_EQ(last("last day")["i"][1].asInt(), kNoon + 2 * kSecondsPerDay);
}

TEST_F(Reports, JavasMessagesAndNewSparesMakeRetentionDue) {
    GorvanPlatform::setStringForKey("KIVIntSpare", "1,2,3,4,5");
    GorvanPlatform::setReturnIntSpareListForIndex(0, 2);
    // The int spares have places 0 to 4, so this call changes nothing.
    retained.setIntSpare(5, 9);
    start();
    EXPECT_EQ(GorvanPlatform::getStringForKey("KIVIntSpare"), "2,2,3,4,5");

    // Returns how many retention reports one message causes. The listener receives a pointer to
    // this lambda's own copy of the text, which lives until the call returns.
    const auto reportsAfter = [&](const char* message, std::string text = {}) {
        const std::size_t before = count("retention");
        EventDispatcher::getInstance()->dispatchCustomEvent(message, &text);
        settle();
        return count("retention") - before;
    };
    // The spare already holds 2, and setting an equal value does not make a report due.
    retained.setIntSpare(0, 2);
    retained.setLevelType(3);
    EXPECT_EQ(reportsAfter("handSendRequest"), 0u);
    EXPECT_EQ(reportsAfter("resetSendDayAndhandSendRequest"), 1u);
    // The first message only makes a report due, and the second tells of a lost network. Neither
    // sends, so the order in which the two operands run does not matter.
    EXPECT_EQ(reportsAfter("resetSendDay") + reportsAfter("NetworkOnChange", "0"), 0u);
    EXPECT_EQ(reportsAfter("NetworkOnChange", "1"), 1u);
    EXPECT_EQ(reportsAfter("handSendRequest"), 1u) << "the network's report leaves it due";
    retained.setStringSpare(1, "b");
    EXPECT_EQ(reportsAfter("handSendRequest"), 1u);
    EXPECT_EQ(GorvanPlatform::getStringForKey("KIVStringSpare"), R"(["", "b", "", ""])");
}

TEST_F(Reports, RetentionTakesOverWhatEarlierVersionsCounted) {
    GorvanPlatform::setIntForKey("ReturnFirstVersionCode", 5);
    GorvanPlatform::setLongForKey("ReturnClientLoginDay2", kFirstDay - 3);
    GorvanPlatform::setIntForKey("ReturnLoginDay_" + std::to_string(kFirstDay), 4);
    for (const int age : {399, 400})
        GorvanPlatform::setIntForKey("ReturnUseTime_" + std::to_string(kFirstDay - age), 60);
    start();
    // The old first login was three days ago, so today sets bit 3 - 1 = 2, which is the value 4.
    // The old version code 5 wins over the current 77.
    EXPECT_EQ(slice(last("retention")["i"], 2, 12), "[4,0,0,0,0,0,0,0,0,0,5]");
    // The four logins already counted for today and this start make five.
    EXPECT_EQ(GorvanPlatform::getStringForKey("c1_nfd"), R"({"20255": 5})");
    // Seconds of use are taken over for days less than 400 days back.
    EXPECT_EQ(retained.getUseSecForDay(kFirstDay - 399), 60);
    EXPECT_EQ(retained.getUseSecForDay(kFirstDay - 400), 0);
}

TEST_F(Reports, BehaviourIsReportedForTheFirstLevelsWhileSwitchedOn) {
    start();
    EXPECT_EQ(count("user info") + count("game out") + count("level play"), 0u);

    GorvanSdk::getInstance()->setIsUserBehaviorData(true);
    behavior.addClickNumBeforeStartButton();
    behavior.setStartButtonTimeMsec(800);
    // The first time given for the start button stands, and clicks after it no longer count: the
    // report says 800 and 1.
    behavior.setStartButtonTimeMsec(900);
    behavior.addClickNumBeforeStartButton();
    behavior.sendGameOutInfo(false);
    behavior.sendGameOutInfo(true);
    levels.levelStart_statistics(3, 10);
    Clock::advance(35);
    behavior.setCurLevelStar(3);
    behavior.setCurShootBubbleNum(20);
    behavior.setCurRemainShootBubbleNum(5);
    levels.levelFail_statistics(3, 10, 0, 0, "");
    settle();
    EXPECT_EQ(count("game out"), 2u);
    EXPECT_EQ(last("game out")["loginInfo"].asString(), "800,1,0,0,35");
    EXPECT_EQ(last("level play")["lvInfo"].asString(), "@2,35,3,20,5");
    EXPECT_EQ(last("user info")["usInfo"].asString(), "1750075235,1,35,35,35,10,0");
    EXPECT_THAT(last("user info")["deviceInfo"].asString(), StartsWith("Desktop,"));

    // Level 10 was the last one reported on. The old requests are dropped so that the counts below
    // cover level 11 alone.
    server.forgetRequests();
    levels.levelStart_statistics(3, 11);
    behavior.sendGameOutInfo(true);
    for (int day = 1; day <= 2; ++day) {
        Clock::advance(kSecondsPerDay);
        behavior.sendUserInfo();
        settle();
        // The last value is 0 on the first day and 1 on both later days; it does not count them.
        EXPECT_THAT(last("user info")["usInfo"].asString(), EndsWith(",11,1"));
    }
    EXPECT_FALSE(last("user info").contains("deviceInfo"));
    EXPECT_EQ(count("level play") + count("game out"), 0u);
}

TEST(ReportGateways, ComplainOfWhatBreaksTheirForms) {
    standin::Server& server = *standin::Server::getInstance();
    server.answer({standin::Method::Get,
                   R"(/remain/www/wwwroot/gateway.php?act=305&data=[{"i":[1,2,3,4],"q":1}]&test=1)",
                   {},
                   {}});
    // Tests the test server itself: one request with three faults must give exactly three
    // complaints, so a malformed report in another test cannot pass unnoticed.
    EXPECT_THAT(server.complaints(), UnorderedElementsAre(HasSubstr("\"p\" is missing"), HasSubstr("\"i\" has not"),
                                                          HasSubstr("\"q\" is not expected")));
}
