/*
 * Stores one row for each ad show and answers questions about counts and prices in SQL. Prices are
 * computed from the table at each call, through a `Selection` that picks the shows and then
 * aggregates them. The total count per type and the set of dates are remembered and only brought
 * up to date when asked for; `recordAdShow` does not add to them, it merely moves the bound for
 * dates back. Both are dropped when the database has been opened anew, and the dates also when the
 * time zone changes.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/HistoryTable.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTime.h"

#include <cmath>
#include <utility>

using namespace gorvan;
using ad::AdShowType;

namespace {

constexpr int kFailed = -1;

// The last two indexes hold the shows of each type in the orders that the questions walk along.
const HistoryTable kTable{
    "ad_show",
    "id INTEGER PRIMARY KEY AUTOINCREMENT, time_stamp INTEGER NOT NULL, type INTEGER NOT NULL, "
    "platform TEXT NOT NULL, worth REAL NOT NULL, priority INTEGER NOT NULL, bid INTEGER NOT NULL",
    {{"ad_show_time_stamp", "time_stamp"},
     {"ad_show_type", "type"},
     {"ad_show_type_time_stamp", "type, time_stamp"},
     {"ad_show_type_worth", "type, worth"}}};

SQLiteManager& database() {
    return *SQLiteManager::getInstance();
}

/// From UTC, today and in the other half of the year.
std::pair<long, long> offsetsOfZone() {
    // Two offsets tell apart zones that agree today: one with summer time may give 3600 and 7200,
    // one without it 3600 and 3600. The pair also changes when the clocks do, which costs no more
    // than a recount of the dates.
    constexpr int kHalfYear = 182 * kSecondsPerDay;
    const std::time_t now = engine::Clock::now();
    return {engine::Clock::localTime(now).tm_gmtoff, engine::Clock::localTime(now - kHalfYear).tm_gmtoff};
}

/// The worths of some shows.
struct Selection {
    std::string query;
    SqlValues values;

    float average() const { return aggregate("AVG"); }
    float highest() const { return aggregate("MAX"); }
    // The limit has to act inside the subquery; beside the aggregate it would limit the single
    // result row and not the shows. `function` becomes part of the SQL text, so it must be the
    // name of an SQL function.
    float aggregate(const std::string& function) const {
        return database().getOneLineOneFloat("SELECT " + function + "(worth) FROM (" + query + ")", values);
    }
};

Selection latest(AdShowType type, int shows) {
    return {"SELECT worth FROM ad_show WHERE type = ? ORDER BY time_stamp DESC LIMIT ?",
            {static_cast<int>(type), shows}};
}

Selection earliest(AdShowType type, int shows) {
    return {"SELECT worth FROM ad_show WHERE type = ? ORDER BY time_stamp LIMIT ?", {static_cast<int>(type), shows}};
}

Selection earliestPaidToday(AdShowType type, int shows) {
    const UtcDay today = UtcDay::today();
    // Shows worth nothing are dropped before the limit applies, so they do not use up places. The
    // end of the day is excluded, since it is the first second of tomorrow.
    return {"SELECT worth FROM ad_show WHERE type = ? AND worth > 0 AND time_stamp >= ? AND time_stamp < ? "
            "ORDER BY time_stamp LIMIT ?",
            {static_cast<int>(type), today.firstSecond(), (today + 1).firstSecond(), shows}};
}

// Leaps from the first show of a day to the next day's, and so never meets the days beyond those asked for.
Selection earliestOfFirstDays(AdShowType type, int showsPerDay, int dayCount) {
    // With shows on days 3, 3 and 7 and a `dayCount` of 2, `days` holds 3 and then 7. With a
    // `dayCount` of 5 the next search gives NULL, which matches no show and ends the recursion.
    // `CROSS JOIN` makes SQLite take `days` as the outer loop. A negative limit means no limit in
    // SQLite, hence the floor of 0 for the shows per day.
    return {"WITH RECURSIVE days(day) AS (SELECT MIN(time_stamp) / 86400 FROM ad_show WHERE type = ?1 UNION ALL "
            "SELECT (SELECT MIN(time_stamp) / 86400 FROM ad_show WHERE type = ?1 AND time_stamp >= (day + 1) * 86400) "
            "FROM days WHERE day IS NOT NULL LIMIT ?3) "
            "SELECT worth FROM days CROSS JOIN ad_show WHERE id IN (SELECT id FROM ad_show WHERE type = ?1 "
            "AND time_stamp >= day * 86400 AND time_stamp < (day + 1) * 86400 ORDER BY time_stamp LIMIT ?2)",
            {static_cast<int>(type), std::max(showsPerDay, 0), dayCount}};
}

} // namespace

// The first counting takes some milliseconds in a long history: better now than in the frame of the first ad.
void GorvanAdStatistics::_init() {
    // The table has to exist before the first counts read it.
    kTable.prepare();
    for (const AdShowType type : ad::kAdShowTypes)
        queryAdShowCount(type);
    queryAdShowDays();
}

void GorvanAdStatistics::recordAdShow(const std::string& adId, bool bid, float worth) {
    const ad::AdIdInfo* info = ad::AdWorthStatistic::getInstance()->getAdIdInfo(adId);
    QZASSERT(info, "AdID未记录,检查配置文件");
    if (!info)
        return;
    const std::int64_t now = GorvanTime::getClientTimestamp();
    // A clock set back can put a show before the bound, where `queryAdShowDays` would not look
    // again. If the bound is 1000 and the show comes at 900, the next search starts at 900. Should
    // the insert fail, the lower bound costs just a repeated search.
    _datesKnownBefore = std::min(_datesKnownBefore, now);
    // The worth is kept to three decimals: 0.12345 becomes 123.45, then 123, then 0.123.
    const bool done =
        kTable.write("INSERT INTO ad_show (time_stamp, type, platform, worth, priority, bid) VALUES (?, ?, ?, ?, ?, ?)",
                     {now, static_cast<int>(info->showType), info->platformName, std::nearbyint(worth * 1000.0) / 1000,
                      info->priority, bid});
    QZASSERT(done, "[GorvanAdStatistics]插入失败!");
    if (!done)
        kTable.logFailure("write to");
}

void GorvanAdStatistics::forgetOtherDatabase() {
    // `exchange` stores the present opening and returns the one before. Another database may
    // number its rows differently, so an old `lastId` could skip shows.
    if (std::exchange(_countedOpening, database().getOpening()) == database().getOpening())
        return;
    _counts.clear();
    forgetDates();
}

void GorvanAdStatistics::forgetOtherZone() {
    const auto zone = offsetsOfZone();
    // Only the dates depend on the zone; the counts stay valid.
    if (std::exchange(_datedZone, zone) != zone)
        forgetDates();
}

void GorvanAdStatistics::forgetDates() {
    _dates.clear();
    _datesKnownBefore = INT64_MIN;
}

int GorvanAdStatistics::queryAdShowCount(AdShowType type) {
    forgetOtherDatabase();
    Count& count = _counts[type];
    // Adds just the rows after `lastId`. With 12 shows up to row 40, and two more of this type
    // among rows 41 to 45, the count becomes 14 up to row 45. The highest id is taken over all
    // types, so rows of other types are not searched again either, and it comes from the same
    // statement as the count, so no row can fall between the two.
    const auto add = [&](const SqlRow& row) { count = {count.shows + row.get<int>(0), row.get<std::int64_t>(1)}; };
    const bool done =
        database().forEachRow("SELECT COUNT(*), (SELECT MAX(id) FROM ad_show) FROM ad_show WHERE type = ? AND id > ?",
                              {static_cast<int>(type), count.lastId}, add);
    return done ? count.shows : kFailed;
}

// Leaps from the first show of a date to the next date's, so that it costs by the day and not by the show.
int GorvanAdStatistics::queryAdShowDays() {
    forgetOtherDatabase();
    forgetOtherZone();
    std::int64_t asked = 0;
    const auto add = [&](const SqlRow& row) {
        const LocalDay date = LocalDay::at(row.get<int>(0));
        _dates.insert(date.number);
        // The bound goes to the start of the next date, but at least one second past the show, so
        // that each row found moves the loop forward.
        _datesKnownBefore = std::max((date + 1).firstSecond(), row.get<int>(0) + std::int64_t{1});
    };
    // Shows on Monday morning, Monday evening and Thursday take three queries: the first leaps to
    // Tuesday, the second to Friday, and the third finds nothing, leaves the bound alone and ends
    // the loop. After a failure the dates found so far remain, and the next call continues from
    // them.
    do {
        asked = _datesKnownBefore;
        if (!database().forEachRow("SELECT time_stamp FROM ad_show WHERE time_stamp >= ? ORDER BY time_stamp LIMIT 1",
                                   {asked}, add))
            return kFailed;
    } while (_datesKnownBefore > asked);
    return static_cast<int>(_dates.size());
}

float GorvanAdStatistics::getHistoryMaxPriceOfAdShow(AdShowType type) const {
    return database().getOneLineOneFloat("SELECT MAX(worth) FROM ad_show WHERE type = ?", {static_cast<int>(type)});
}

int GorvanAdStatistics::queryAdShowCountInDay(AdShowType type) const {
    const UtcDay today = UtcDay::today();
    // Read from the table at each call, because the remembered counts are not split by day.
    return database()
        .queryValue<int>("SELECT COUNT(*) FROM ad_show WHERE type = ? AND time_stamp >= ? AND time_stamp < ?",
                         {static_cast<int>(type), today.firstSecond(), (today + 1).firstSecond()})
        .value_or(kFailed);
}

int GorvanAdStatistics::queryInterVideoShowCount(std::int64_t from, std::int64_t to) const {
    return database()
        .queryValue<int>("SELECT COUNT(*) FROM ad_show WHERE type IN (1, 2) AND time_stamp BETWEEN ? AND ?", {from, to})
        .value_or(kFailed);
}

float GorvanAdStatistics::getAvgPriceOfAdShow(AdShowType type, int shows) const {
    return latest(type, shows).average();
}

float GorvanAdStatistics::getMaxPriceOfAdShow(AdShowType type, int shows) const {
    return latest(type, shows).highest();
}

float GorvanAdStatistics::getAvgPriceOfAdShowAfterRegister(AdShowType type, int shows) const {
    return earliest(type, shows).average();
}

float GorvanAdStatistics::getMaxPriceOfBeginAdShow(AdShowType type, int shows) const {
    return earliest(type, shows).highest();
}

float GorvanAdStatistics::getAvgPriceOfTodayBeginAdSHow(AdShowType type, int shows) const {
    return earliestPaidToday(type, shows).average();
}

float GorvanAdStatistics::getMaxPriceOfTodayBeginAdShow(AdShowType type, int shows) const {
    return earliestPaidToday(type, shows).highest();
}

float GorvanAdStatistics::getAvgPriceOfAdShowAfterRegisterInDays(AdShowType type, int showsPerDay, int dayCount) const {
    // All chosen shows weigh the same, whatever their day: three shows worth 1 on one day and a
    // single show worth 5 on the next average 8 / 4 = 2, not 3.
    return earliestOfFirstDays(type, showsPerDay, dayCount).average();
}
