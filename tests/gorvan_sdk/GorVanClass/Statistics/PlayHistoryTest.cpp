/*
 * Runs the play history, the play-time monitor and the use log on a simulated clock and checks
 * what they store and answer. Clock::advance lets time pass, while Clock::shiftWall moves only the
 * wall clock, so a jump of the clock can be told from seconds really played. A Phone serves a test
 * that needs a single run; an Installation keeps settings and database from one run to the next.
 * The history and the monitor take in stored data when they are created, so a test that needs old
 * data prepares it before the first levels() or getInstance().
 */
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LocalEventLogDB.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "tests/support/gorvan_sdk/Gateways.h"
#include "tests/support/gorvan_sdk/Installation.h"

using namespace engine;
using namespace testing;
using enum LEVEL_STATE;
using gorvan::kSecondsPerDay;
using support::Phone;

namespace {

constexpr int kNoon = static_cast<int>(support::kSomeNoon);
// Plays that the database refused wait here as a JSON array, which reads [] once all are written.
const gorvan::Setting<std::string> kUnsaved{"LevelActionStatistics_Temp_LevelAction_Data"};

LevelActionStatistics& levels() {
    return *LevelActionStatistics::getInstance();
}

SQLiteManager& database() {
    return *SQLiteManager::getInstance();
}

// The wall clock changes after the seconds have passed and before the end is handled, so
// clockChange moves the recorded end but must not alter play_time.
void play(int level, int seconds, LEVEL_STATE end, int clockChange = 0) {
    levels().levelActionHandle(2, level, Start);
    Clock::advance(seconds);
    Clock::shiftWall(clockChange);
    levels().levelActionHandle(2, level, end);
}

/// Type, level, state and seconds of each play.
std::string table() {
    // The subquery puts the rows in order of their start before they are joined. When the query
    // yields nothing, as with a missing or locked table, the fallback text is returned.
    return database()
        .queryValue<std::string>("SELECT group_concat(printf('%d_%d:%d/%d', level_type, level_id, end_state, "
                                 "play_time), ' ') FROM (SELECT * FROM level_action ORDER BY start_time)")
        .value_or("no table");
}

/// A monitor that starts on the day after those given.
GameTimeDataMonitor& monitorAfter(const std::vector<int>& seconds) {
    // Both getters are called for their effect: they fix the first launch before the clock moves
    // on. Later, the day of the monitor's creation would count as day 0.
    GorvanFile::getInstance()->getFirstLaunchSec();
    GorvanFile::getInstance()->getFirstLaunchMin();
    gorvan::Setting<std::string>{"GameLoginAndPlayTimeVector"}.set(Json(seconds).dump());
    // Seven entries fill days 0 to 6, so the monitor then starts on day 7.
    Clock::advance(static_cast<double>(seconds.size()) * kSecondsPerDay);
    return *GameTimeDataMonitor::getInstance();
}

} // namespace

TEST(LevelHistory, KeepsEachPlayAndCountsThem) {
    support::useTimeZone("WEST+11"); // It is one in the morning.
    Phone phone;
    GameTimeDataMonitor::getInstance();
    Clock::shiftWall(-2 * 3600);
    // This play begins at 23:00 local time on the day before, and 75 + 7125 = 7200 seconds later
    // on the wall clock it ends at noon UTC. It shares the UTC day with the others but not the
    // local day, and still lasts 75 seconds.
    play(1, 75, Won, 2 * 3600 - 75);
    // Neither a play of level 0 nor the end of level 9, which was never started, leaves a row.
    play(0, 30, Won);
    levels().levelActionHandle(2, 9, Won);
    play(1, 20, Won);
    play(2, 30, Failed);
    play(2, 40, Quit);
    // A start without an end keeps its own row, with state 1 and 0 seconds, when the level is
    // started again.
    levels().levelActionHandle(2, 3, Start);
    Clock::advance(1);
    play(3, 50, Replay);

    EXPECT_EQ(table(), "2_1:2/75 2_1:2/20 2_2:3/30 2_2:4/40 2_3:1/0 2_3:5/50");
    EXPECT_EQ(levels().getLevelCountInDay(), 2);
    EXPECT_EQ(levels().getLevelCountInDayUTC(), 3);
    EXPECT_EQ(levels().getSessionLevelCount(), 2);
    EXPECT_EQ(levels().getTotalLevelPlayTime(2, 3), 120);
    EXPECT_EQ(levels().getTotalLevelPlayTime(), 215);
    // Both bounds are included: one play starts at 30 and the next at 50.
    EXPECT_EQ(levels().getTotalLevelOpenNum(kNoon + 30, kNoon + 50), 2);
    // Wins are placed by their start. The second one ends at 50 but started at 30, so it still
    // counts.
    EXPECT_EQ(levels().getTotalLevelFinishNum(0, kNoon + 30), 2);
    EXPECT_EQ(levels().getTotalLevelFinishDistinctNum(0, kNoon + 30), 1);
    EXPECT_EQ(levels().getTotalLevelFinishDistinctNum(kNoon + 31, INT_MAX), 0);
    // The newest come first; the open start and the win of 20 seconds are not among them.
    EXPECT_THAT(levels().getLastLevelAction(4),
                ElementsAre(LevelAction{3, 2, kNoon + 121, kNoon + 171, Replay, 50}, Field(&LevelAction::play_time, 40),
                            Field(&LevelAction::play_time, 30), Field(&LevelAction::play_time, 75)));

    // Days with only a quit or a failure do not count as finished: the plays fall on four local
    // days, but the answer is two.
    for (const LEVEL_STATE end : {Quit, Failed}) {
        Clock::advance(kSecondsPerDay);
        play(4, 10, end);
    }
    EXPECT_EQ(levels().getLevelFinishedDays(), 2);
}

TEST(LevelHistory, PlaysThatCouldNotBeWrittenWaitUntilTheyCan) {
    support::Installation app;
    app.run([](Phone&) {
        levels().levelActionHandle(2, 1, Start);
        Clock::advance(5);
        levels().onPause();
        Clock::advance(5);
        // The trigger makes each insert fail. It stops the win too, so the end of a play is
        // written by an insert that takes the place of its start row.
        database().execute("CREATE TRIGGER full BEFORE INSERT ON level_action BEGIN SELECT RAISE(FAIL, 'full'); END");
        levels().levelActionHandle(2, 1, Won);
        play(2, 30, Failed);
        EXPECT_EQ(table(), "2_1:1/0");
    });
    app.run([](Phone&) {
        levels();
        // The win, the second start and the failure are three writes that failed. Creating the
        // history tries them again, and they stay in the list because the trigger is still there.
        EXPECT_THAT(Json::parse(kUnsaved.get()).asArray(), SizeIs(3));
        database().execute("DROP TRIGGER full");
    });
    app.run([](Phone&) {
        levels();
        // The pause did not cut the first play short: 5 seconds before it and 5 after make 10.
        EXPECT_EQ(table(), "2_1:2/10 2_2:3/30");
        EXPECT_EQ(kUnsaved.get(), "[]");
    });
}

TEST(LevelHistory, ADatabaseThatIsLockedAtTheStartGetsItsTablesLater) {
    Phone phone;
    SQLiteManager another;
    // A second connection holds the lock, so the history can neither create its table nor write
    // the first play.
    another.execute("BEGIN EXCLUSIVE");
    play(1, 30, Won);
    EXPECT_EQ(table(), "no table");
    another._closeDB();
    play(2, 30, Won);
    // The table is created by a later write, not only at the start. The first play is not in it
    // yet.
    EXPECT_EQ(table(), "2_2:2/30");
}

TEST(LevelHistory, TakesOverTheOldForms) {
    Phone phone;
    // A table of this name that is already there must not stop the change to the new form.
    database().execute("CREATE TABLE level_actionNew (left_over)");
    database().execute("CREATE TABLE level_action (start_time, end_time, level_id, end_state, play_time)");
    // The old form has no type column and keeps type and level together in a text such as 2_5. Row
    // 12 has a text that cannot be split, and row 14 has state 0.
    for (int play = 1; play <= 14; ++play)
        database().execute("INSERT INTO level_action VALUES (?1, ?1 + 7, ?2, ?3, 7)",
                           {play, play == 12 ? "broken" : "2_" + std::to_string(play), play > 13 ? 0 : 2});
    kUnsaved.set(
        R"([{"start_time":20,"end_time":23,"level_id":"3_35","end_state":0,"play_time":3},{"level_id":"x"},7])");

    levels();
    // Rows 1 to 3, the oldest, are left behind along with 12 and 14. Of the waiting list only the
    // complete entry is taken, even with state 0, and the unusable ones do not block the emptying
    // of the list.
    EXPECT_EQ(table(), "2_4:2/7 2_5:2/7 2_6:2/7 2_7:2/7 2_8:2/7 2_9:2/7 2_10:2/7 2_11:2/7 2_13:2/7 3_35:0/3");
    EXPECT_TRUE(database().indexIsExist("level_action_end_state"));
    EXPECT_EQ(kUnsaved.get(), "[]");
}

TEST(PlayTime, AnswersQuestionsAboutTheDays) {
    Phone phone;
    const GameTimeDataMonitor& monitor = monitorAfter({5, 0, 700, 600, 900, 0, 650});
    EXPECT_EQ(monitor.getCurrentDayIndex(), 7);
    // Five earlier days have seconds, and today counts as the sixth. The argument true asks for
    // the UTC series, which was not prepared and so holds today alone.
    EXPECT_EQ(monitor.getTotalLoginDays(false), 6);
    EXPECT_EQ(monitor.getTotalLoginDays(true), 1);
    EXPECT_EQ(monitor.getActiveLoginDays(false), 4);
    // The limit is strict: 700, 900 and 650 seconds exceed ten minutes, 600 does not.
    EXPECT_EQ(monitor.getDaysOverMinutes(10, false), 3);
    // Of the three other active days, two (700 and 900) beat the last day's 650, hence 2 / 3 of
    // 100. A low figure is a good rank.
    EXPECT_DOUBLE_EQ(monitor.getRankPercentForLastDay(false), 200.0 / 3);
    EXPECT_EQ(monitor.getRankPercentForLastDay(true), 100);
    EXPECT_EQ(monitor.continuousLoginDayBetween(0, 6), 3);
    // Eleven minutes are 660 seconds, so day 3 with 600 breaks the run between days 2 and 4.
    EXPECT_EQ(monitor.continuousLoginDayOverTimeBetween(0, 7, 11), 1);
    EXPECT_EQ(monitor.continuousLoginDayBetween(0, 8), -1);
    EXPECT_EQ(monitor.loginDaysBetween(1, 5, false), 3);
    EXPECT_EQ(monitor.loginDaysBetween(5, 1, false), 0);
    EXPECT_EQ(monitor.getPlayTimeInDaySec(8, false), -1);
    EXPECT_TRUE(monitor.isLoginDay(0));
    EXPECT_FALSE(monitor.isLoginDay(1) || monitor.isLoginDay(-1) || monitor.isLoginDayUTC(0));
    // The seconds sit in the upper 32 bits and the day index in the lower. With no earlier day of
    // play, as in UTC, the answer is today's index with 0 seconds.
    EXPECT_EQ(monitor.getTheDayAndTimeBeforeToday(), (650LL << 32) + 6);
    EXPECT_EQ(monitor.getTheDayAndTimeBeforeTodayUTC(), 7);
    EXPECT_EQ(monitor.getCurrentSessionId(), "7_1");
}

TEST(PlayTime, UnsavedSecondsOfNoKnownDayGoToTheLastOneWithPlay) {
    Phone phone;
    gorvan::Setting<int>{"GameDataTimeMonitorTodayPlayTime"}.set(600);
    const GameTimeDataMonitor& monitor = monitorAfter({5, 120});
    // The 600 seconds take the place of the stored 120 and are not added to them.
    EXPECT_EQ(monitor.getPlayTimeInDaySec(1, false), 600);
    EXPECT_EQ(monitor.getRankPercentForLastDay(false), 0) << "the only active day is the best";
}

TEST(PlayTime, UnsavedSecondsThatAnEarlierVersionLeftTodayAreTodays) {
    Phone phone;
    const int thirdDay = kNoon + 2 * kSecondsPerDay;
    gorvan::Setting<int>{"GameDataTimeMonitorTodayPlayTime"}.set(600);
    // The last game time falls on the day the monitor starts, so the seconds belong to day 2 and
    // day 1 keeps its own.
    gorvan::Setting<int>{"GDTM_LastGameTime"}.set(thirdDay);
    const GameTimeDataMonitor& monitor = monitorAfter({5, 120});
    EXPECT_EQ(monitor.getPlayTimeInDaySec(1, false), 120);
    EXPECT_EQ(monitor.getPlayTimeInDaySec(2, false), 600);
}

TEST(PlayTime, OneStartInTheYear9999FillsNoSettings) {
    support::Installation app;
    const auto start = [](Phone& phone) {
        phone.startSdk();
        support::skip(5);
        GameTimeDataMonitor::getInstance()->onApplicationPause();
        for (const char* series : {"GameLoginAndPlayTimeVector", "GameLoginAndPlayTimeVector_UTC",
                                   "GameLoginAndSessionNum", "GameLoginAndSessionNumRealDate"})
            EXPECT_LT(gorvan::Setting<std::string>{series}.get().size(), 20'000u) << series;
    };
    app.run(start);
    // The clock lands about 2.9 million days after the first launch, where a series with one entry
    // for each day would take megabytes.
    app.pass(253'400'000'000 - app.wallSeconds());
    app.run(start);
    app.pass(kNoon + 2 * kSecondsPerDay - app.wallSeconds());
    app.run([&](Phone& phone) {
        start(phone);
        const auto* monitor = GameTimeDataMonitor::getInstance();
        EXPECT_EQ(monitor->getCurrentDayIndex(), 2);
        EXPECT_EQ(monitor->getPlayTimeInDaySec(2, false), 5);
        // 100,000 zeros are far over the limit, so the next start has to shorten the series to
        // pass the size check.
        gorvan::Setting<std::string>{"GameLoginAndSessionNumRealDate"}.set(Json(std::vector(100'000, 0)).dump());
    });
    app.run(start); // After one that an earlier version has filled.
}

TEST(PlayTime, ASessionEndsAfterAnHourAwayOrWithItsDay) {
    Phone phone;
    GameTimeDataMonitor& monitor = monitorAfter({});
    const auto leaveFor = [&](int seconds) {
        monitor.onApplicationPause();
        Clock::advance(seconds);
        monitor.onApplicationResume();
    };
    // An hour away exactly keeps the session and one second more ends it: 3600 + 3601 = 7201.
    leaveFor(3600);
    EXPECT_EQ(monitor.getCurrentSessionStartTime(), kNoon);
    leaveFor(3601);
    EXPECT_EQ(monitor.getCurrentSessionStartTime(), kNoon + 7201);
    EXPECT_EQ(monitor.getLastForegroundSeconds(), 3601);
    EXPECT_EQ(monitor.getCurrentSessionId(), "0_2");

    monitor.onApplicationPause();
    Clock::shiftWall(-2);
    monitor.onApplicationResume();
    EXPECT_EQ(monitor.getLastForegroundSeconds(), 0) << "the clock was set back meanwhile";
    EXPECT_EQ(monitor.getCurrentSessionId(), "0_2");

    Clock::shiftWall(2 * kSecondsPerDay);
    support::skip(5);
    // The five seconds before the tick that notices the new date still belong to day 0.
    EXPECT_EQ(monitor.getPlayTimeInDaySec(0, false), 5);
    EXPECT_EQ(monitor.getCurrentSessionId(), "2_1");
    EXPECT_EQ(monitor.getIntervalDayForLastSession(), 2);

    Clock::shiftWall(-kSecondsPerDay);
    support::skip(5);
    EXPECT_EQ(monitor.getCurrentSessionStartTime(), Clock::now()) << "it had begun in the future";
}

TEST(PlayTime, TheSecondsOfAKilledRunGoToTheDayThatHadThem) {
    support::Installation app;
    const auto playAndDie = [&](int seconds, const std::vector<int>& daysAtStart) {
        app.run([&](Phone& phone) {
            phone.startSdk();
            for (int day = 0; day < std::ssize(daysAtStart); ++day)
                EXPECT_EQ(GameTimeDataMonitor::getInstance()->getPlayTimeInDaySec(day, true), daysAtStart[day]);
            // The run ends with no pause, so only what was saved along the way can reach the next
            // run. There it must be added to the day's total: 60 + 15 = 75.
            support::skip(seconds, 5);
        });
    };
    playAndDie(20, {0});
    app.pass(kSecondsPerDay);
    playAndDie(60, {20, 0});
    playAndDie(15, {20, 60});
    app.pass(kSecondsPerDay);
    playAndDie(0, {20, 75, 0});
}

TEST(PlayTime, TheSecondsOfAKilledRunCountOnceAfterTheClockWasAhead) {
    support::Installation app;
    app.run([](Phone& phone) {
        phone.startSdk();
        // Of the 25 seconds played, the first five go to day 0. Day 2 gets the other 15 and the
        // five that pass before the return to day 0 is noticed, 20 in all.
        Clock::shiftWall(2 * kSecondsPerDay);
        support::skip(20, 5);
        GameTimeDataMonitor::getInstance()->onLeverStartOrEnd();
        Clock::shiftWall(-2 * kSecondsPerDay);
        support::skip(5, 5);
    });
    app.run([](Phone&) {
        const auto* monitor = GameTimeDataMonitor::getInstance();
        EXPECT_EQ(monitor->getPlayTimeInDaySec(0, true), 5) << "the tick that met the new day";
        EXPECT_EQ(monitor->getPlayTimeInDaySec(2, true), 20);
    });
}

TEST(UseLog, StopsGrowingInTheRunAfterItsLimits) {
    const auto recordsTwo = [](support::Installation& app, bool expected) {
        app.run([=](Phone&) {
            const auto* log = db::LocalEventLogDB::getInstance();
            const int before = log->countGTLogin(Clock::now());
            for (int use = 0; use < 2; ++use)
                log->recordEventLog(db::LOG_EVENT_TYPE::GTLogin);
            EXPECT_EQ(log->countGTLogin(Clock::now()) - before, expected ? 2 : 0);
            EXPECT_EQ(log->countGTLogin(kNoon - 1), 0);
            // The length pins the text of the table's definition, so any edit that changes it
            // shows up here.
            EXPECT_EQ(database().getOneLineOneInt("SELECT length(sql) FROM sqlite_master WHERE name = 'event_log'"),
                      729);
        });
    };
    support::Installation old;
    recordsTwo(old, true);
    // The age limit lies at exactly 90 days: one second earlier both uses are still recorded.
    old.pass(90.0 * kSecondsPerDay - 1);
    recordsTwo(old, true);
    old.pass(1);
    recordsTwo(old, false);

    support::Installation busy;
    recordsTwo(busy, true);
    busy.run([](Phone&) {
        // With the two recorded before, this makes 1999 rows. The next run may still write both of
        // its uses, passing 2000, because the limit is applied from one run to the next. Rows of
        // type 7 are not logins, so the count up to noon stays 0.
        database().execute("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n LIMIT 1997) "
                           "INSERT INTO event_log (time_stamp, type) SELECT 0, 7 FROM n");
    });
    recordsTwo(busy, true);
    recordsTwo(busy, false);
}
