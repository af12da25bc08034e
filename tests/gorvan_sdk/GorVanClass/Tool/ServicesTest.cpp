/*
 * Runs the thread pool, the SQLite store and the log manager with real threads, files and log
 * lines. The store and the log manager are singletons, so what one call changes in them is what
 * later calls find. Two of the tests put a folder or file where the service wants to make its own,
 * then take it away to see the service recover.
 */
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "gorvan_sdk/GorVanClass/Tool/LogManager.h"
#include "gorvan_sdk/GorVanClass/Tool/ThreadPool.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>
#include <spdlog/logger.h>

#include <latch>

using namespace testing;

TEST(ThreadPool, RunsEverythingQueuedHighestFirstAndSurvivesWhatThrows) {
    const support::LogCapture log;
    // The one worker is held in the first task until the rest is queued. Without the wait on busy
    // it could still be idle and take a later task of higher priority first.
    std::latch busy(1), released(1);
    std::vector<int> order;
    std::future<int> failed;
    {
        // Leaving this block destroys the pool, which has to run the whole queue first, because
        // order is read right afterwards.
        GorvanSDK::ThreadPool pool(1);
        pool.enqueue(0, [&] {
            busy.count_down();
            released.wait();
        });
        busy.wait();
        for (const int priority : {0, 2, 1})
            pool.enqueue(
                priority, [&](int value) { order.push_back(value); }, priority);
        // An exception from submit goes into the future and is not logged; the one pushed below
        // has no future and ends up as the single log line.
        failed = pool.submit(3, []() -> int { throw std::runtime_error("kept"); });
        pool.push(4, [] { throw std::runtime_error("x"); });
        released.count_down();
    }
    EXPECT_THAT(order, ElementsAre(2, 1, 0));
    EXPECT_THROW(failed.get(), std::runtime_error);
    EXPECT_THAT(log.lines(), ElementsAre("Task threw an exception: x"));
}

TEST(Database, KeepsItsRowsAndTheLastError) {
    auto& db = *SQLiteManager::getInstance();
    EXPECT_EQ(db.getDataCount("select * from shows"), -1);
    EXPECT_FALSE(db.tableColumnIsExist("shows", "price"));
    ASSERT_EQ(db.createTable("create table old (id text, price real)", "old"), 0);
    // The message is still that of the earlier failed query, although createTable has succeeded
    // since.
    EXPECT_THAT(db.getErrorMsg(), HasSubstr("no such table"));
    // The average over no rows is NULL, which reads as 0.
    EXPECT_EQ(db.getOneLineOneInt("select avg(price) from old"), 0);

    db.alterTableName("old", "shows");
    db.createIndex("by_price", "shows", "price, id");
    db.execute("insert into shows values ('a', 1), (?, 2.5)", {"'); drop table shows; --"});
    ASSERT_EQ(db.initDefaultDB(), 0);
    EXPECT_EQ(db.getDataCount("select * from shows"), 2);
    // Sorted, the prices are 1 and 2.5, so the getter gives the last row and not the first.
    EXPECT_EQ(db.getOneLineOneFloat("select price from shows order by price"), 2.5f);
    EXPECT_EQ(db.getDataCount("select * from pragma_journal_mode where journal_mode = 'wal'"), 1);
    EXPECT_TRUE(db.indexIsExist("by_price"));
    EXPECT_TRUE(db.tableColumnIsExist("shows", "price"));
    EXPECT_FALSE(db.tableColumnIsExist("shows", "Price"));
    EXPECT_FALSE(db.tableIsExist("x' or '1'='1"));
}

TEST(Database, OneThatCannotBeOpenedFailsEveryStatementUntilItCan) {
    auto* files = engine::FileUtils::getInstance();
    const std::string inTheWay = files->getWritablePath() + "database.db";
    files->createFolder(inTheWay);
    auto& db = *SQLiteManager::getInstance();
    EXPECT_NE(db.getErrorCode(), 0);
    EXPECT_EQ(db.getDataCount("select 1"), -1);
    files->removeFolder(inTheWay);
    EXPECT_EQ(db.initDefaultDB(), 0);
    EXPECT_EQ(db.getDataCount("select 1"), 1);
}

TEST(Loggers, WriteAsConfiguredUntilTheLevelIsRaised) {
    const support::AssetFolder assets;
    const support::LogCapture log;
    // The name ad comes twice and the first entry counts: its format is used and the later off is
    // ignored.
    assets.write("log.json", R"({"loggers":[{"name":"ad","format":"[%n] %v","level":"warn","multi-thread":true},
        {"name":"ad","level":"off"}, {"name":"loud","level":"WARN"}, {"level":"warn"}]})");
    auto& loggers = *gorvan::LogManager::getInstance();
    for (const char* name : {"ad", "loud", ""})
        loggers.getLogger(name)->warn("one");
    loggers.setAllLogMode(gorvan::kLogError);
    loggers.getLogger("ad")->warn("two");
    EXPECT_THAT(log.lines(), ElementsAre("[ad] one", "one"));

    // A logger made after the change starts at debug and not at the raised error level, whereas
    // off does carry over to new ones.
    EXPECT_EQ(loggers.getLogger("new")->level(), spdlog::level::debug);
    loggers.setAllLogMode(gorvan::kLogOff);
    EXPECT_EQ(loggers.getLogger("newer")->level(), spdlog::level::off);
}

TEST(Loggers, ALogFileThatCannotBeMadeIsReportedAndMayBeTriedAgain) {
    const support::LogCapture log;
    auto* files = engine::FileUtils::getInstance();
    const std::string folder = files->getWritablePath() + "logs";
    files->writeFile(folder, "in the way");
    gorvan::LogManager::getInstance()->_createSharedFileSink();
    EXPECT_EQ(log.countOf("No log file"), 1);
    files->removeFile(folder);
    gorvan::LogManager::getInstance()->_createSharedFileSink();
    EXPECT_TRUE(files->fileExists(folder + "/logfile.txt"));
}
