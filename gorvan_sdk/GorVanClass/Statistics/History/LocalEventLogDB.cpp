/*
 * Logs events as rows of time and type, and counts those of type GTLogin. _init prepares the table
 * before it sets _isFull, which depends on the number of rows. The flag is not refreshed later, so
 * a run that begins below the limits goes on recording until it ends, even past them.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/LocalEventLogDB.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/HistoryTable.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace db {
namespace {

constexpr int kLastDay = 90;
constexpr int kMostRows = 2000;

/// With the blanks that the statement has in every installed database.
std::string columns() {
    std::string text(40, ' ');
    for (const char* column :
         {"id INTEGER PRIMARY KEY AUTOINCREMENT", "time_stamp INTEGER NOT NULL", "type INTEGER NOT NULL", "i_1 INTEGER",
          "i_2 INTEGER", "i_3 INTEGER", "f_1 REAL", "f_2 REAL", "f_3 REAL", "s_1 TEXT", "s_2 TEXT"})
        text += column + (',' + std::string(41, ' '));
    return text + "s_3 TEXT" + std::string(37, ' ');
}

const gorvan::HistoryTable kTable{"event_log", columns(), {}};

} // namespace

void LocalEventLogDB::_init() {
    kTable.prepare();
    _checkIsFull();
}

void LocalEventLogDB::_checkIsFull() {
    // Day 90 and 1999 rows still leave the log open; day 91 or 2000 rows close it.
    _isFull = GorvanTool::getIntervalDayForFirstLaunch() > kLastDay ||
              SQLiteManager::getInstance()->getOneLineOneInt("SELECT COUNT(*) FROM event_log") >= kMostRows;
}

void LocalEventLogDB::recordEventLog(LOG_EVENT_TYPE type) const {
    // The flag is tested first, so a closed log is neither written nor logged as a failure.
    if (!_isFull &&
        !kTable.write("INSERT INTO event_log (time_stamp, type) VALUES (?, ?)", {getTime(), static_cast<int>(type)}))
        kTable.logFailure("write to");
}

int LocalEventLogDB::countGTLogin(std::int64_t second) const {
    return SQLiteManager::getInstance()->getOneLineOneInt(
        "SELECT COUNT(*) FROM event_log WHERE type = ? AND time_stamp <= ?",
        {static_cast<int>(LOG_EVENT_TYPE::GTLogin), second});
}

} // namespace db
