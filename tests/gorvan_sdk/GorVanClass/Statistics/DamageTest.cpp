/*
 * Plays the game on broken ground: a database that cannot be opened or is damaged, stored records
 * with spoiled text or numbers, replies that make no sense, and no hosts at all. playAWhile feeds
 * all the histories and reports, and the tests then look at what the statistics answer, log, send
 * and keep waiting. Where damage has to be met by a fresh start, it is done at the end of one run
 * of an Installation and judged in the next.
 */
#include "tests/support/engine/Damage.h"

#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LocalEventLogDB.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/Gateways.h"
#include "tests/support/gorvan_sdk/Installation.h"

using namespace engine;
using gtuser2::GTUser;
using support::Phone;

namespace {

const gorvan::Setting<std::string> kRecord{"user_data_gt_214_201"};
const gorvan::Setting<std::string> kWaitingProps{"user_data_gt_unsendList_prop_202"};

/// Meets every history and causes every report that the game can.
void playAWhile(Phone& phone) {
    auto* levels = GorvanLevelStatistics::getInstance();
    levels->levelStart_statistics(3, 1);
    GTUser::getInstance()->shouldDisplayPlacement("After");
    GTUser::getInstance()->purchase(1, 2, 0.5f, 3, {{4, 5}}, 6, 7);
    support::skip(20, 5);
    phone.leaveFor(4000);
    levels->levelFinish_statistics(3, 1, 9, 100, 1, 0, 0, "record");
    support::skip(30, 5);
}

std::string databasePath() {
    return FileUtils::getInstance()->getWritablePath() + "database.db";
}

struct StatisticsDamage : support::ReportTest {};

} // namespace

TEST_F(StatisticsDamage, TheGamePlaysWithoutADatabaseAndOnABrokenRecord) {
    // A folder in the place of the file keeps the database from being opened at all. Like the
    // cut-off record below, it has to be there before the start.
    FileUtils::getInstance()->createFolder(databasePath());
    kRecord.set("{\"0\":\"1,5,");
    const support::LogCapture log;
    start();
    playAWhile(phone);

    auto* shows = GorvanAdStatistics::getInstance();
    // Without a database the counts of shows are -1, while prices, finished days and logins fall
    // back to 0.
    EXPECT_EQ(shows->queryAdShowDays(), -1);
    EXPECT_EQ(shows->queryAdShowCountInDay(ad::AdShowType::Video), -1);
    EXPECT_EQ(shows->queryInterVideoShowCount(0, INT_MAX), -1);
    EXPECT_EQ(shows->getAvgPriceOfAdShow(ad::AdShowType::Video, 3), 0);
    EXPECT_EQ(LevelActionStatistics::getInstance()->getLevelFinishedDays(), 0);
    EXPECT_EQ(db::LocalEventLogDB::getInstance()->countGTLogin(INT_MAX), 0);
    EXPECT_EQ(GTUser::getInstance()->getTodayIndex(), 0);
    EXPECT_EQ(last("level")["f"][3].asInt(), 2);
    // Playing on must not mean silence: each table and the broken record has to be named in the
    // log.
    for (const char* name : {"ad_show", "level_action", "event_log", "user_data_gt_214_201"})
        EXPECT_GE(log.countOf(name), 1) << name;
}

TEST(DamagedDatabase, IsKeptOnceAndBegunAnew) {
    const auto play = [] {
        for (const LEVEL_STATE state : {LEVEL_STATE::Start, LEVEL_STATE::Won})
            LevelActionStatistics::getInstance()->levelActionHandle(3, 1, state);
        db::LocalEventLogDB::getInstance()->recordEventLog(db::LOG_EVENT_TYPE::GTLogin);
        Clock::advance(1);
    };
    const auto copies = [] {
        const auto files = FileUtils::getInstance()->listFolder(Settings::getInstance()->folder());
        // The dot at the end keeps the database itself out of the count.
        return std::ranges::count_if(files,
                                     [](const std::string& path) { return path.find("database.db.") != path.npos; });
    };
    // Three kinds of damage: no trace of a database, a file cut in half, and one whose first 4096
    // bytes are intact, so that it still begins as it should.
    const std::function<void(std::string&)> damages[] = {
        [](std::string& file) { file.assign(9000, 'x'); },
        [](std::string& file) { file.resize(file.size() / 2); },
        [](std::string& file) { std::fill(file.begin() + 4096, file.end(), '\0'); },
    };
    for (const auto& damage : damages) {
        // A new installation for each damage, so that copies kept for an earlier one are not
        // counted.
        support::Installation app;
        app.run([&](Phone&) {
            play();
            // The file is closed first, so that the rewriting below does not happen beneath an
            // open connection.
            SQLiteManager::getInstance()->_closeDB();
            std::string file = FileUtils::getInstance()->readText(databasePath());
            damage(file);
            FileUtils::getInstance()->writeFile(databasePath(), file);
        });
        // In the first run the old rows are gone, the damage is logged and one copy is kept. The
        // second run finds 2 of everything, which shows that the new database lasts, with no
        // further complaint or copy.
        for (int plays = 1; plays <= 2; ++plays) {
            app.run([&](Phone&) {
                const support::LogCapture log;
                play();
                EXPECT_EQ(LevelActionStatistics::getInstance()->getTotalLevelOpenNum(0, INT_MAX), plays);
                EXPECT_EQ(db::LocalEventLogDB::getInstance()->countGTLogin(INT_MAX), plays);
                EXPECT_EQ(log.countOf("is damaged"), plays == 1);
                EXPECT_EQ(copies(), 1);
            });
        }
    }
}

TEST_F(StatisticsDamage, NoHostileReplyPassesForAnAcknowledgement) {
    // Among these are a number too large for a double, a UTF-8 character that lacks its last byte,
    // and brackets nested deeply enough to exhaust a parser that recurses without a limit.
    const std::string kReplies[] = {"",
                                    "1",
                                    "[1]",
                                    R"({"status":"1","data":"';DROP TABLE level_action;--"})",
                                    R"({"status":1e999,"data":[]})",
                                    "{\"status\":1,\"data\":\"\xE4\xB8",
                                    std::string(100'000, '['),
                                    '"' + std::string(1'000'000, '&') + '"'};
    std::size_t replies = 0;
    server.answerWith(standin::Server::kEveryRoute, [&](const standin::Request& request) {
        // One counter serves all routes, so the replies go round in turn and a repeated report
        // meets a different one.
        const auto reply = standin::Reply::text(kReplies[replies++ % std::size(kReplies)]);
        return request.path.starts_with("/statistics") ? reply.gzipped() : reply;
    });
    start();
    playAWhile(phone);
    EXPECT_EQ(count("retention"), 0u);
    GorvanPlatform::setLongForKey("ReturnServerLoginDate2", INT_MAX);
    playAWhile(phone);

    EXPECT_GE(count("retention"), 4u);
    EXPECT_TRUE(GorvanRetained::getInstance()->isIntervalSendDayFinished());
    EXPECT_TRUE(last("level").contains("h"));
    // After two plays two entries are still waiting, and the counter of those sent is still 0.
    EXPECT_EQ(Json::parse(kWaitingProps.get()).asArray().size(), 2u);
    EXPECT_EQ(gorvan::Setting<int>{"user_date_gt_today_send_to_server_count"}.get(), 0);
}

TEST(StatisticsWithoutHosts, NothingIsSentOrQueued) {
    Phone phone;
    // Taken over before the start, so that even the earliest request would be seen. Both kinds of
    // statistics are switched on below, so the silence can only come from the lack of hosts.
    standin::Server::getInstance()->takeOverNetwork();
    GorvanFile::getInstance()->setLevelStatisticsUser(true);
    GorvanFile::getInstance()->setGTStatisticsUser(true);
    phone.startSdk();
    playAWhile(phone);
    EXPECT_THAT(standin::Server::getInstance()->requests(), testing::IsEmpty());
    EXPECT_FALSE(kWaitingProps.exists());
}

TEST(StatisticsRecords, MayBeDamagedInAnyWay) {
    support::Installation app;
    for (int round = 0; round < support::longRun(6, 100); ++round) {
        app.run([&](Phone& phone) {
            // Refused props stay in the waiting list, which gives the damage below something to
            // work on.
            support::connectReportGateways().refuse("props");
            phone.startSdk();
            playAWhile(phone);
            EXPECT_GT(GameTimeDataMonitor::getInstance()->getTotalLoginDays(true), 0);

            // Seeded with the round, so that a failing round can be repeated with the same damage.
            Random random(round);
            // Two rounds of three change numbers and the third damages the text itself. This
            // happens after the play, so the next run is the one that has to start on it.
            const auto spoil = [&](const auto& value) {
                value.set(round % 3 == 2 ? support::damaged(value.get(), random)
                                         : support::withWildNumbers(value.get(), random));
            };
            for (const char* key : {"user_data_gt_214_201", "user_data_gt_unsendList_prop_202",
                                    "GameLoginAndPlayTimeVector", "GameLoginAndPlayTimeVector_UTC",
                                    "GameLoginAndSessionNum", "LevelActionStatistics_Temp_LevelAction_Data"})
                spoil(gorvan::Setting<std::string>{key});
            for (const char* key : {"c1_nfd", "c2_sfd", "KIVReturnArray"})
                spoil(gorvan::PlatformValue<std::string>{key});
        });
        // Three such steps make 90000 seconds, a little over a day, so the damaged records are
        // also met on new days.
        app.pass(30'000);
    }
}
