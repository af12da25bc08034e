#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

#include <sqlite3.h>

namespace {

/// Takes over a text that SQLite has allocated.
std::string adopt(char* text) {
    std::string copy = text ? text : "";
    sqlite3_free(text);
    return copy;
}

std::string identifier(const std::string& name) {
    return adopt(sqlite3_mprintf("\"%w\"", name.c_str()));
}

} // namespace

int SQLiteManager::initDefaultDB() {
    _closeDB();
    const std::string path = engine::FileUtils::getInstance()->getWritablePath() + "database.db";
    _errorCode = sqlite3_open(path.c_str(), &_db);
    if (_errorCode != SQLITE_OK) {
        _errorMsg = sqlite3_errmsg(_db);
        _closeDB();
        return _errorCode;
    }
    run("PRAGMA synchronous = NORMAL;");
    return run("PRAGMA journal_mode=WAL;");
}

void SQLiteManager::_closeDB() {
    sqlite3_close(_db);
    _db = nullptr;
}

std::string SQLiteManager::quote(const std::string& text) {
    return adopt(sqlite3_mprintf("%Q", text.c_str()));
}

int SQLiteManager::getDataInfo(const std::string& query, RowCallback callback, void* context) {
    char* message = nullptr;
    _errorCode = _db ? sqlite3_exec(_db, query.c_str(), callback, context, &message) : SQLITE_MISUSE;
    if (_errorCode != SQLITE_OK)
        _errorMsg = adopt(message);
    return _errorCode;
}

bool SQLiteManager::forEachRow(const std::string& query, RowHandler handler) {
    const auto onRow = [](void* context, int, char** values, char**) {
        (*static_cast<RowHandler*>(context))(values);
        return 0;
    };
    return getDataInfo(query, onRow, &handler) == SQLITE_OK;
}

int SQLiteManager::getDataCount(const std::string& query) {
    int rows = 0;
    return forEachRow(query, [&](char**) { ++rows; }) ? rows : -1;
}

std::string SQLiteManager::lastValue(const std::string& query) {
    std::string value;
    return forEachRow(query, [&](char** values) { value = values[0] ? values[0] : ""; }) ? value : "";
}

int SQLiteManager::getOneLineOneInt(const std::string& query) {
    return string2Int(lastValue(query));
}

float SQLiteManager::getOneLineOneFloat(const std::string& query) {
    return string2Float(lastValue(query));
}

bool SQLiteManager::isInSchema(const std::string& type, const std::string& name) {
    return getOneLineOneInt("select count(type) from sqlite_master where type=" + quote(type) +
                            " and name =" + quote(name)) > 0;
}

bool SQLiteManager::tableColumnIsExist(const std::string& table, const std::string& column) {
    constexpr int kColumnName = 1;
    bool found = false;
    if (tableIsExist(table))
        forEachRow("PRAGMA table_info(" + identifier(table) + ")",
                   [&](char** values) { found |= column == values[kColumnName]; });
    return found;
}

int SQLiteManager::createIndex(const std::string& indexName, const std::string& tableName, const std::string& columns) {
    return run("CREATE INDEX " + identifier(indexName) + " ON " + identifier(tableName) + "(" + columns + ");");
}

int SQLiteManager::alterTableName(const std::string& oldName, const std::string& newName) {
    return run("ALTER TABLE " + identifier(oldName) + " RENAME TO " + identifier(newName));
}
