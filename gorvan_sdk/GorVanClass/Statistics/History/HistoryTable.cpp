/*
 * Creates a table with its indexes and writes rows to it, all through the shared `SQLiteManager`.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/HistoryTable.h"

#include "engine/base/Log.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

namespace gorvan {

bool HistoryTable::prepare() const {
    auto* database = SQLiteManager::getInstance();
    if (!database->tableIsExist(name) && !createAs(name))
        return logFailure("create");
    // Indexes come after the table they refer to. The first failure ends the work, and a later
    // call resumes with whatever is still missing.
    for (const Index& index : indexes)
        if (!database->indexIsExist(index.name) && database->createIndex(index.name, name, index.columns) != 0)
            return logFailure("index");
    return true;
}

bool HistoryTable::write(const std::string& statement, const SqlValues& values) const {
    auto* database = SQLiteManager::getInstance();
    // Each step of the second attempt needs the one before: an open database, then the table, then
    // the statement.
    return database->execute(statement, values) ||
           (database->initDefaultDB() == 0 && prepare() && database->execute(statement, values));
}

// Takes the name separately, so the same columns can also serve a table called something else.
bool HistoryTable::createAs(const std::string& otherName) const {
    return SQLiteManager::getInstance()->createTable("CREATE TABLE " + otherName + " (" + columns + ");", otherName) ==
           0;
}

bool HistoryTable::logFailure(const char* attempt) const {
    engine::log::warn("Cannot %s the table %s of database.db (%s); the game goes on without that history", attempt,
                      name.c_str(), SQLiteManager::getInstance()->getErrorMsg().c_str());
    return false;
}

} // namespace gorvan
