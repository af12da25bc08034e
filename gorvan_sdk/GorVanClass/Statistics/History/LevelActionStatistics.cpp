/*
 * Keeps a history of level plays in a database table and answers counts, sums and lists from it.
 * levelActionHandle writes a start as a row at once and holds the play in _running; the matching
 * end writes that play again, and the insert replaces a row with the same start_time. Writes that
 * fail, and snapshots taken by onPause, go to kUnsaved, which _init works through once the table
 * is in place. The queries read the table alone, so what still waits in kUnsaved is missing from
 * their results.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/HistoryTable.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

using namespace gorvan;
using engine::Json;

namespace {

const HistoryTable kTable{"level_action",
                          "start_time INTEGER PRIMARY KEY UNIQUE ON CONFLICT ROLLBACK NOT NULL ON CONFLICT ROLLBACK, "
                          "end_time INTEGER NOT NULL, level_type INTEGER NOT NULL, level_id INTEGER NOT NULL, "
                          "end_state INTEGER NOT NULL, play_time INTEGER NOT NULL",
                          {{"level_action_end_state", "end_state"},
                           {"level_action_level_id", "level_id, play_time"},
                           {"level_action_end_state_level_id", "end_state, level_id"}}};

/// Plays that may be missing from the table; limited, since a database that cannot be opened never takes them.
const StoredList<> kUnsaved{
    .key = "LevelActionStatistics_Temp_LevelAction_Data", .limit = 400, .layout = Json::Layout::Compact};

SQLiteManager& database() {
    return *SQLiteManager::getInstance();
}

// The values go in by position, so valuesOf must list them in the table's column order. OR REPLACE
// overrides the ROLLBACK conflict rule of the key: a second row with the same start_time takes the
// place of the first.
std::string insertInto(const std::string& table) {
    return "INSERT OR REPLACE INTO " + table + " VALUES (?, ?, ?, ?, ?, ?)";
}

SqlValues valuesOf(const LevelAction& play) {
    return {play.start_time, play.end_time, play.level_type, play.level_id, static_cast<int>(play.end_state),
            play.play_time};
}

bool write(const LevelAction& play) {
    return kTable.write(insertInto(kTable.name), valuesOf(play));
}

/// A play that the table does not take waits for the next start.
void _insertRecord(const LevelAction& play) {
    if (write(play))
        return;
    kTable.logFailure("write to");
    kUnsaved.append(play.toJson());
}

/// Only the ten newest plays are taken along.
bool _changeTableToNewStucture() {
    const std::string newTable = kTable.name + "New";
    if (!database().execute("DROP TABLE IF EXISTS " + newTable) || !kTable.createAs(newTable))
        return false;
    bool copied = true;
    const auto copy = [&](const SqlRow& row) {
        const auto play = LevelAction::from(LevelActionOld{row.get<std::string>(2), row.get<int>(0), row.get<int>(1),
                                                           row.get<int>(3), row.get<int>(4)});
        // An old row that does not convert is passed over, while one failed insert clears copied
        // for good.
        copied &= !play || database().execute(insertInto(newTable), valuesOf(*play));
    };
    // The && chain sets the order: the old table is dropped only after the query and the inserts
    // have succeeded, and the rename needs its name to be free. A 0 from alterTableName counts as
    // success.
    return database().forEachRow("SELECT * FROM level_action WHERE end_state != 0 ORDER BY start_time DESC LIMIT 10",
                                 {}, copy) &&
           copied && database().execute("DROP TABLE level_action") &&
           database().alterTableName(newTable, kTable.name) == 0;
}

/// Whether the entry is done with. A play that the table knows is left as it is, unless the entry tells of its end.
bool restore(const Json& entry) {
    const auto play = LevelAction::from(entry);
    if (!play)
        return true;
    const bool tellsEnd = play->end_state > LEVEL_STATE::Start;
    // An entry that tells the end looks only for a row that has ended too, so a row still at Start
    // does not count as known and the write replaces it. For other entries a row in a state from
    // None up is enough.
    const int rows =
        database().getDataCount("SELECT 1 FROM level_action WHERE start_time = ? AND end_state >= ?",
                                {play->start_time, static_cast<int>(tellsEnd ? LEVEL_STATE::Won : LEVEL_STATE::None)});
    QZASSERT(rows == 0 || rows == 1, "Database Record is wrong");
    // A count other than 0 or 1 gives false, and the entry stays in the list for a later start, as
    // it does when the write fails.
    return rows == 1 || (rows == 0 && write(*play));
}

void _saveLastGameNoSaveData() {
    Json::Array entries = kUnsaved.get();
    // The predicate itself writes to the table; the settings are written back only when at least
    // one entry was removed.
    if (std::erase_if(entries, restore) > 0)
        kUnsaved.set(std::move(entries));
}

// The range is half open: from counts, until does not. With days as bounds, a play that starts
// exactly at midnight falls in the new day alone.
int countFinished(std::int64_t from, std::int64_t until) {
    return database().getOneLineOneInt(
        "SELECT COUNT(1) FROM level_action WHERE end_state IN (2, 3) AND start_time >= ? AND start_time < ?",
        {from, until});
}

int countBetween(const std::string& query, std::int64_t from, std::int64_t to) {
    QZASSERT(to >= from, "【LevelActionStatistics】: 查询时间范围不正确");
    return database().getOneLineOneInt(query, {from, to});
}

} // namespace

void LevelActionStatistics::_init() {
    // Only a table that exists without the column level_type is converted; a new installation has
    // no table and goes straight to prepare.
    const bool isOld =
        database().tableIsExist(kTable.name) && !database().tableColumnIsExist(kTable.name, "level_type");
    if (isOld && !database().transaction(_changeTableToNewStucture))
        kTable.logFailure("convert");
    kTable.prepare();
    _saveLastGameNoSaveData();
}

void LevelActionStatistics::testRecreateTable() {
    database().execute("DROP TABLE level_action");
    kTable.prepare();
}

void LevelActionStatistics::levelActionHandle(int levelType, int level, LEVEL_STATE state) {
    if (level < 1)
        return;
    if (state == LEVEL_STATE::Start)
        _levelStartHandle(levelType, level);
    else
        _levelEndHandle(level, state);
}

void LevelActionStatistics::_levelStartHandle(int levelType, int level) {
    QZASSERT(!_running, "Cant' t start level with not end last level");
    // The start is stored before the end is known, so a play that never ends can still have a row.
    // getTime names the play, while secondOfRun measures it: a start at second 100 of the run and
    // an end at 160 give 60.
    _running = LevelAction{
        .level_id = level, .level_type = levelType, .start_time = getTime(), .end_state = LEVEL_STATE::Start};
    _runningSince = secondOfRun();
    _insertRecord(*_running);
}

void LevelActionStatistics::_levelEndHandle(int level, LEVEL_STATE state) {
    QZASSERT(_running.has_value(), "Cant' t end level with not start level");
    if (!_running)
        return;
    QZASSERT(level == _running->level_id, "levelID is not same!");
    // The record is built from _running; the level argument is only compared. The reset below
    // makes a second end for the same play return early.
    _insertRecord(_running->endedAfter(secondOfRun() - _runningSince, state));
    _running.reset();
}

// The play stays in _running and can still end normally. If the app is killed instead, the
// snapshot is there for the next _init.
void LevelActionStatistics::onPause() {
    if (_running)
        kUnsaved.append(_running->endedAfter(secondOfRun() - _runningSince, LEVEL_STATE::Paused).toJson());
}

std::vector<LevelAction> LevelActionStatistics::getLastLevelAction(int count) const {
    QZASSERT(count >= 0, "【LevelActionStatistics】: 记录条数不可以小于1");
    std::vector<LevelAction> plays;
    // NOT INDEXED still leaves SQLite the primary key, which it can walk from the newest start and
    // leave at the limit. The columns must keep the order of LevelAction's fields, which are
    // filled by position. A play of exactly 20 seconds is left out.
    const bool done = database().forEachRow(
        "SELECT level_id, level_type, start_time, end_time, end_state, play_time FROM level_action NOT INDEXED "
        "WHERE end_state != 0 AND level_id > 0 AND level_id < 10000 AND play_time > 20 "
        "ORDER BY start_time DESC LIMIT ?",
        {count}, [&](const SqlRow& row) {
            plays.push_back({row.get<int>(0), row.get<int>(1), row.get<int>(2), row.get<int>(3),
                             LEVEL_STATE{row.get<int>(4)}, row.get<int>(5)});
        });
    // A query that breaks off midway gives an empty list and not the rows read so far.
    return done ? plays : std::vector<LevelAction>();
}

int LevelActionStatistics::getTotalLevelPlayTime(int firstLevel, int lastLevel) const {
    QZASSERT(lastLevel >= firstLevel, "【LevelActionStatistics】: 查询关卡数据的起始关卡数不正确");
    return database().getOneLineOneInt("SELECT SUM(play_time) FROM level_action WHERE level_id BETWEEN ? AND ?",
                                       {firstLevel, lastLevel});
}

int LevelActionStatistics::getTotalLevelPlayTime() const {
    return database().getOneLineOneInt("SELECT SUM(play_time) FROM level_action");
}

int LevelActionStatistics::getLevelCountInDay() const {
    const LocalDay today = LocalDay::today();
    return countFinished(today.firstSecond(), (today + 1).firstSecond());
}

int LevelActionStatistics::getLevelCountInDayUTC() const {
    const UtcDay today = UtcDay::today();
    return countFinished(today.firstSecond(), (today + 1).firstSecond());
}

int LevelActionStatistics::getSessionLevelCount() const {
    return countFinished(GameTimeDataMonitor::getInstance()->getCurrentSessionStartTime(), INT64_MAX);
}

// Leaps from the first such play of a day to the next day's, so that it costs by the day and not by the play.
int LevelActionStatistics::getLevelFinishedDays() const {
    // The seed -1 makes the first search begin at second 0. Plays on days 19000, 19000 and 19002
    // give the rows -1, 19000, 19002 and NULL; the NULL, from a search without result, ends the
    // recursion, COUNT skips it, and taking off the seed leaves 2.
    return database().getOneLineOneInt(
        "WITH RECURSIVE days(day) AS (SELECT -1 UNION ALL "
        "SELECT (SELECT start_time / 86400 FROM level_action NOT INDEXED "
        "WHERE start_time >= (day + 1) * 86400 AND (end_state = 2 OR end_state = 3) ORDER BY start_time LIMIT 1) "
        "FROM days WHERE day IS NOT NULL) SELECT COUNT(day) - 1 FROM days");
}

int LevelActionStatistics::getTotalLevelOpenNum(std::int64_t from, std::int64_t to) const {
    return countBetween("SELECT COUNT(1) FROM level_action WHERE start_time BETWEEN ? AND ?", from, to);
}

int LevelActionStatistics::getTotalLevelFinishNum(std::int64_t from, std::int64_t to) const {
    return countBetween("SELECT COUNT(1) FROM level_action WHERE start_time BETWEEN ? AND ? AND end_state = 2", from,
                        to);
}

// The "+" makes SQLite walk the wins in the order of their levels, where equal ones are neighbours.
int LevelActionStatistics::getTotalLevelFinishDistinctNum(std::int64_t from, std::int64_t to) const {
    // A level won three times in the range adds 1 here and 3 in getTotalLevelFinishNum.
    return countBetween(
        "SELECT COUNT(DISTINCT level_id) FROM level_action WHERE +start_time BETWEEN ? AND ? AND end_state = 2", from,
        to);
}
