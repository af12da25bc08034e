#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <functional>
#include <string>

struct sqlite3;

/// The app's one connection to "database.db" in the writable folder. The tables belong to the callers. Results of type
/// int are SQLite's codes, 0 for success, unless said otherwise.
class SQLiteManager : public gorvan::Singleton<SQLiteManager> {
public:
    using RowCallback = int (*)(void* context, int columnCount, char** values, char** names);

    SQLiteManager() { initDefaultDB(); }

    /// Opens the database, or opens it anew after a failure.
    int initDefaultDB();
    void _closeDB();

    /// The text as an SQL literal. Whatever comes from outside goes into a statement only this way.
    static std::string quote(const std::string& text);

    bool tableIsExist(const std::string& name) { return isInSchema("table", name); }
    bool indexIsExist(const std::string& name) { return isInSchema("index", name); }
    bool tableColumnIsExist(const std::string& table, const std::string& column);

    int createTable(const std::string& statement, const std::string& /*tableName*/) { return run(statement); }
    int deleteTable(const std::string& statement, const std::string& /*tableName*/) { return run(statement); }
    /// `columns` is SQL, such as "day, kind DESC".
    int createIndex(const std::string& indexName, const std::string& tableName, const std::string& columns);
    int alterTableName(const std::string& oldName, const std::string& newName);

    int insertData(const std::string& statement) { return run(statement); }
    int updateData(const std::string& statement) { return run(statement); }
    int deleteData(const std::string& statement) { return run(statement); }

    /// Hands every row to the callback, until that answers other than 0.
    int getDataInfo(const std::string& query, RowCallback callback, void* context);
    /// The number of rows; -1 when the query fails.
    int getDataCount(const std::string& query);
    /// The first column of the last row; 0 without one.
    int getOneLineOneInt(const std::string& query);
    float getOneLineOneFloat(const std::string& query);

    /// Of the last statement.
    int getErrorCode() const { return _errorCode; }
    /// Of the last statement that failed.
    std::string getErrorMsg() const { return _errorMsg; }

private:
    using RowHandler = std::function<void(char** values)>;

    int run(const std::string& statement) { return getDataInfo(statement, nullptr, nullptr); }
    bool forEachRow(const std::string& query, RowHandler handler);
    std::string lastValue(const std::string& query);
    bool isInSchema(const std::string& type, const std::string& name);

    sqlite3* _db = nullptr;
    std::string _errorMsg;
    int _errorCode = 0;
};
