/*
 * Opens the app's database, replaces it when it is damaged, and runs the SQL of its callers.
 * Statements with values go through forEachRow, which takes a compiled statement from those at
 * rest or compiles one, binds, steps and puts it back. Plain statements go through getDataInfo,
 * which binds nothing. Both leave their outcome in the shared error code and, after a failure, the
 * message, so ask for these before the next call.
 */
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"

#include <sqlite3.h>

using namespace engine;
using namespace gorvan;

namespace {

/// Of the log's name, which SQLite looks for beside the database.
constexpr char kLogEnding[] = "-wal";

/// Takes over a text that SQLite has allocated.
std::string adopt(char* text) {
    // SQLite gives null when it has no message or no memory, and a string cannot be built from
    // null.
    std::string copy = text ? text : "";
    sqlite3_free(text);
    return copy;
}

std::string identifier(const std::string& name) {
    // Doubles the quotes inside the name, so that it stays one identifier: a"b becomes "a""b".
    return adopt(sqlite3_mprintf("\"%w\"", name.c_str()));
}

int bindAndStep(sqlite3_stmt* statement, const SqlValues& values, const SQLiteManager::RowHandler& onRow) {
    int status = SQLITE_OK;
    // SQLite counts the places from 1, the vector from 0. With more values than "?"s a bind fails
    // and the statement does not run; a "?" without a value is NULL.
    for (int place = 1; status == SQLITE_OK && place <= std::ssize(values); ++place) {
        const SqlValue& value = values[place - 1];
        // SQLITE_STATIC makes SQLite read the caller's text in place, so `values` must stay
        // unchanged until the bindings are cleared below.
        if (const auto* text = std::get_if<std::string>(&value))
            status = sqlite3_bind_text64(statement, place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
        else if (const auto* real = std::get_if<double>(&value))
            status = sqlite3_bind_double(statement, place, *real);
        else
            status = sqlite3_bind_int64(statement, place, std::get<std::int64_t>(value));
    }
    if (status == SQLITE_OK)
        while ((status = sqlite3_step(statement)) == SQLITE_ROW)
            if (onRow)
                onRow(SqlRow(statement));
    // A statement that was not reset could keep its read open while at rest.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    return status == SQLITE_DONE ? SQLITE_OK : status;
}

/// Out of the writable folder, all of which goes into the cloud save.
void setAside(const std::string& path) {
    const auto* files = FileUtils::getInstance();
    const std::string folder = Settings::getInstance()->folder();
    const std::string place = folder.empty() ? path : folder + "/database.db";
    const std::string copy = place + ".damaged-" + std::to_string(Clock::now());
    if (!files->rename(path, copy))
        return log::error("%s is damaged and cannot become %s; no history is written", path.c_str(), copy.c_str());
    // The log goes along because it may hold changes not yet in the database, and because SQLite
    // would take one left behind for the new database's own. There may be none, so the result is
    // not looked at.
    files->rename(path + kLogEnding, copy + kLogEnding);
    log::error("%s is damaged. It is kept as %s, and the histories begin anew", path.c_str(), copy.c_str());
}

} // namespace

int SQLiteManager::initDefaultDB() {
    const std::string path = FileUtils::getInstance()->getWritablePath() + "database.db";
    if (open(path) == SQLITE_OK && isDamaged()) {
        // Closed before the renaming, so that no connection still works on the moved file.
        _closeDB();
        setAside(path);
        open(path);
    }
    if (!_db)
        return _errorCode;
    run("PRAGMA temp_store = MEMORY;"); // For CREATE INDEX: a phone may have no folder for temporary files.
    // With the write-ahead log, a power cut may then cost the last commits, in exchange for fewer
    // waits on the disk.
    run("PRAGMA synchronous = NORMAL;");
    return run("PRAGMA journal_mode=WAL;");
}

int SQLiteManager::open(const std::string& path) {
    _closeDB();
    // Counted before the outcome is known, so a failed opening also tells callers to look at their
    // tables again.
    ++_opening;
    const int status = _errorCode = sqlite3_open(path.c_str(), &_db);
    if (status != SQLITE_OK) {
        // SQLite hands over a connection even when opening fails; the message has to be read from
        // it before it is closed.
        _errorMsg = sqlite3_errmsg(_db);
        _closeDB();
    }
    return status;
}

bool SQLiteManager::isDamaged() {
    const auto verdict = queryValue<std::string>("PRAGMA quick_check(1)");
    // If the check itself fails, just these two codes count as damage. A database that is merely
    // busy must not be set aside.
    return verdict ? verdict != "ok" : _errorCode == SQLITE_CORRUPT || _errorCode == SQLITE_NOTADB;
}

void SQLiteManager::_closeDB() {
    // The statements belong to this connection and are finalized before it is closed.
    _atRest.clear();
    sqlite3_close_v2(_db);
    _db = nullptr;
}

int SQLiteManager::getDataInfo(const std::string& query, RowCallback callback, void* context) {
    char* message = nullptr;
    // Runs several statements in one text, one after the other. A callback that stops early makes
    // the result SQLITE_ABORT, not success.
    _errorCode = _db ? sqlite3_exec(_db, query.c_str(), callback, context, &message) : SQLITE_MISUSE;
    if (_errorCode != SQLITE_OK)
        _errorMsg = adopt(message);
    return _errorCode;
}

SQLiteManager::Statement SQLiteManager::take(const std::string& text) {
    if (auto rested = _atRest.extract(text))
        return std::move(rested.mapped());
    sqlite3_stmt* compiled = nullptr;
    // Compiles the first statement of the text and ignores what follows it.
    _errorCode = _db ? sqlite3_prepare_v2(_db, text.c_str(), -1, &compiled, nullptr) : SQLITE_MISUSE;
    return compiled ? Statement(compiled, sqlite3_finalize) : nullptr;
}

bool SQLiteManager::forEachRow(const std::string& query, const SqlValues& values, const RowHandler& onRow) {
    constexpr std::size_t kMostAtRest = 100;
    const Statement statement = take(query);
    if (statement) {
        // Assigned after the handlers have run, so a query that fails inside a handler does not
        // make this one fail.
        _errorCode = bindAndStep(statement.get(), values, onRow);
        // Beyond the limit a statement is finalized on return. The same happens to the outer of
        // two nested runs of one text, since the inner one has already taken its place.
        if (_atRest.size() < kMostAtRest)
            _atRest.emplace(query, statement);
    }
    if (_errorCode != SQLITE_OK)
        _errorMsg = _db ? sqlite3_errmsg(_db) : "the database is not open";
    return _errorCode == SQLITE_OK;
}

bool SQLiteManager::transaction(const std::function<bool()>& steps) {
    // SQLite refuses a BEGIN inside a transaction, so a nested call answers false without running
    // its steps.
    if (!execute("BEGIN"))
        return false;
    if (steps() && execute("COMMIT"))
        return true;
    sqlite3_exec(_db, "ROLLBACK", nullptr, nullptr, nullptr); // The error to be asked for stays that of the steps.
    return false;
}

int SQLiteManager::getDataCount(const std::string& query, const SqlValues& values) {
    int rows = 0;
    // Counts the rows of the result, so a "select count(*)" gives 1 here; getOneLineOneInt reads
    // its number.
    return forEachRow(query, values, [&](const SqlRow&) { ++rows; }) ? rows : -1;
}

bool SQLiteManager::isInSchema(const std::string& type, const std::string& name) {
    // A failed query counts as 0, so false can also mean that the schema could not be read.
    return getOneLineOneInt("select count(type) from sqlite_master where type = ? and name = ?", {type, name}) > 0;
}

bool SQLiteManager::tableColumnIsExist(const std::string& table, const std::string& column) {
    return getOneLineOneInt("select count(1) from pragma_table_info(?) where name = ?", {table, column}) > 0;
}

int SQLiteManager::createIndex(const std::string& indexName, const std::string& tableName, const std::string& columns) {
    // The columns are inserted as they are, since they may hold several names and directions. An
    // index that already exists makes this fail.
    return run("CREATE INDEX " + identifier(indexName) + " ON " + identifier(tableName) + "(" + columns + ");");
}

int SQLiteManager::alterTableName(const std::string& oldName, const std::string& newName) {
    return run("ALTER TABLE " + identifier(oldName) + " RENAME TO " + identifier(newName));
}
