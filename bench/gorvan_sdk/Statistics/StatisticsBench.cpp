/*
 * Measures what the statistics part of the SDK costs the main thread, on a fresh installation and
 * on one with two years of history. The history is written straight into the database and the
 * saved records, and then the clock is moved to its last day. Each measurement runs as a life of
 * that installation; its figures are reported as pairs of name and time and become the counters.
 * The time that the benchmark itself prints also holds the launch of that life, so the counters
 * are the result.
 */
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LocalEventLogDB.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataUser.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "tests/support/gorvan_sdk/Gateways.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <benchmark/benchmark.h>

// Everything runs in processes of its own, since the SDK starts only once in each. Counters are microseconds of the
// main thread's processor time.

using namespace engine;
using gorvan::kSecondsPerDay;
using support::Installation;
using support::Phone;

namespace {

constexpr int kDays = 730;
constexpr int kAdShows = 100'000;
constexpr int kLevelPlays = 20'000;
/// From the first launch to the last day.
constexpr int kSeconds = (kDays - 1) * kSecondsPerDay;

// Takes the processor time of the calling thread, so waiting for the disk or for another thread
// does not count. Seconds and nanoseconds are joined into one number: 1 s and 500,000 ns give
// 1,000,500.
double microsecondsOf(const std::function<void()>& work) {
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
    };
    const double start = now();
    work();
    return now() - start;
}

// Both instances are fetched only for their effect, ahead of the inserts that need their tables.
void fillTables() {
    GorvanAdStatistics::getInstance();
    LevelActionStatistics::getInstance();
    // n counts from 0 to ?1 - 1, as the LIMIT ends the recursion, and times spreads the rows
    // evenly over ?3 seconds from ?2. Over 62,985,600 seconds, 100,000 rows lie about 630 seconds
    // apart and 20,000 rows about 3,149.
    const std::string rows = "WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n LIMIT ?1), "
                             "times(i, t) AS (SELECT i, ?2 + i * ?3 / ?1 FROM n) ";
    SQLiteManager::getInstance()->execute(
        rows + "INSERT INTO ad_show SELECT NULL, t, i % 3, 'network', i * 7 % 100 / 8.0, 1, 0 FROM times",
        {kAdShows, Clock::now(), kSeconds});
    // Neighbouring rows share the fourth value and differ in the fifth: rows 0 and 1 have 1 with 3
    // and then 2. So 20,000 rows hold 10,000 different fourth values.
    SQLiteManager::getInstance()->execute(
        rows + "INSERT INTO level_action SELECT t, t + 90, 3, i / 2 + 1, 3 - i % 2, 90 FROM times",
        {kLevelPlays, Clock::now(), kSeconds});
}

// Most figures here are numbered from the day of the first launch. The keys of byDate are UTC day
// numbers instead, counted up from today's.
void fillRecords() {
    gtuser2::GTDataUser user;
    user.init();
    Json::Object byDate;
    for (int day = 0; day < kDays; ++day) {
        auto& figures = user.days[day].loginGame();
        // In whole numbers, 20,000 plays over 730 days are 27 a day.
        figures.levels.resize(kLevelPlays / kDays, {day * 14, gtuser2::LevelEnd::Won, 90});
        figures.placements["After"] = {40, 40, 30, 1, 0};
        figures.interruptedLevels.resize(3, {day * 14});
        // The newest days have lower counts: the last day 0, the one before it 1, then 2, and
        // every earlier day 3.
        user.submitCounts[day] = std::min(kDays - 1 - day, 3);
        byDate[std::to_string(gorvan::UtcDay::today().number + day)] = 2500;
    }
    user.save();
    for (const char* key : {"GameLoginAndPlayTimeVector", "GameLoginAndPlayTimeVector_UTC", "GameLoginAndSessionNum",
                            "GameLoginAndSessionNumRealDate"})
        gorvan::Setting<std::string>{key}.set(Json(std::vector(kDays, 2500)).dump());
    for (const char* key : {"c1_nfd", "c2_sfd"})
        gorvan::PlatformValue<std::string>{key}.set(Json(byDate).dump());
}

void playForTwoYears(Installation& app) {
    app.run([](Phone& phone) {
        phone.startSdk();
        fillTables();
        fillRecords();
        SQLiteManager::getInstance()->_closeDB();
    });
    // The rows were dated ahead from the first launch, so this turns them into the past and makes
    // the 730th day today.
    app.pass(kSeconds);
}

void note(const std::string& name, double microseconds) {
    Installation::report(Json::Array{name, microseconds});
}

void measure(benchmark::State& state, bool hasHistory, const Installation::Life& life) {
    Installation app;
    if (hasHistory)
        playForTwoYears(app);
    for (auto _ : state)
        for (const Json& figure : app.run(life))
            state.counters[figure[0].asString()] = figure[1].asDouble();
}

/// In place of the stand-in server, whose reading of each report would count as the main thread's work.
void acknowledgeEverything() {
    // Both answers are made once and copied into the transport, which outlives this function.
    // Addresses with /statistics/ get the gzipped body, all others the plain one.
    const auto reply = standin::Reply::ok(support::kSomeNoon);
    Exchange::setTransport([plain = reply.body, gzipped = reply.gzipped().body](const HttpRequest& request) {
        return Exchange::Answer({true, 200, request.url.find("/statistics/") == std::string::npos ? plain : gzipped});
    });
}

/// With every report.
void StartAndLevels(benchmark::State& state, bool hasHistory) {
    measure(state, hasHistory, [](Phone& phone) {
        constexpr int kLevels = 30;
        support::connectReportGateways();
        // Set after the gateways, so that this transport is the one in force when the SDK starts.
        acknowledgeEverything();
        note("sdk_start", microsecondsOf([&] { phone.startSdk(); }));
        auto* levels = GorvanLevelStatistics::getInstance();
        const std::string record(2000, 's');
        double starts = 0;
        double ends = 0;
        for (int level = 1; level <= kLevels; ++level) {
            // The skipped time lies outside the measured calls, so what runs in between adds
            // nothing to either sum.
            support::skip(10, 5);
            starts += microsecondsOf([&] { levels->levelStart_statistics(3, level); });
            support::skip(90, 5);
            ends += microsecondsOf([&] { levels->levelFinish_statistics(3, level, 20, 9000, 3, 1, 2, record); });
        }
        note("level_start", starts / kLevels);
        note("level_end", ends / kLevels);
    });
}
BENCHMARK_CAPTURE(StartAndLevels, first_day, false)->Iterations(1);
BENCHMARK_CAPTURE(StartAndLevels, after_two_years, true)->Iterations(1);

void QueriesAfterTwoYears(benchmark::State& state) {
    measure(state, true, [](Phone&) {
        constexpr auto kType = ad::AdShowType::Interstitial;
        // Part of the SDK's start.
        note("opening", microsecondsOf(GorvanAdStatistics::getInstance));
        // The instance exists by now, which is why its opening had to be timed before this line.
        auto* shows = GorvanAdStatistics::getInstance();
        const auto* levels = LevelActionStatistics::getInstance();
        const auto* time = GameTimeDataMonitor::getInstance();
        const std::int64_t now = Clock::now();
        // The map sorts by name, so level_days runs first, whatever the order here. A later query
        // can profit from pages that an earlier one has read.
        const std::map<std::string, std::function<void()>> queries{
            {"shows", [&] { shows->queryAdShowCount(kType); }},
            {"shows_today", [&] { shows->queryAdShowCountInDay(kType); }},
            {"shows_in_30_days", [&] { shows->queryInterVideoShowCount(now - 30 * kSecondsPerDay, now); }},
            {"show_days", [&] { shows->queryAdShowDays(); }},
            {"price_latest", [&] { shows->getAvgPriceOfAdShow(kType, 100); }},
            {"price_earliest", [&] { shows->getMaxPriceOfBeginAdShow(kType, 100); }},
            {"price_today", [&] { shows->getAvgPriceOfTodayBeginAdSHow(kType, 100); }},
            {"price_first_days", [&] { shows->getAvgPriceOfAdShowAfterRegisterInDays(kType, 3, 30); }},
            {"price_highest", [&] { shows->getHistoryMaxPriceOfAdShow(kType); }},
            {"levels_today", [&] { levels->getLevelCountInDay(); }},
            {"levels_of_session", [&] { levels->getSessionLevelCount(); }},
            {"level_days", [&] { levels->getLevelFinishedDays(); }},
            {"levels_opened", [&] { levels->getTotalLevelOpenNum(0, now); }},
            {"levels_won", [&] { levels->getTotalLevelFinishDistinctNum(0, now); }},
            {"time_in_1000_levels", [&] { levels->getTotalLevelPlayTime(1, 1000); }},
            {"rank", [&] { time->getRankPercentForLastDay(true); }},
            {"uses", [&] { db::LocalEventLogDB::getInstance()->countGTLogin(now); }},
        };
        for (const auto& [name, query] : queries) {
            constexpr int kRepeats = 20;
            // The first run is kept apart, since it may have to read what the next 20 find in
            // memory. Only those 20 go into the mean.
            note(name + "_first", microsecondsOf(query));
            double sum = 0;
            for (int repeat = 0; repeat < kRepeats; ++repeat)
                sum += microsecondsOf(query);
            note(name, sum / kRepeats);
        }
    });
}
BENCHMARK(QueriesAfterTwoYears)->Iterations(1);

} // namespace
