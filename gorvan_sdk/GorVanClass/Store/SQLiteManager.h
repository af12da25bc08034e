#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Store/Sql.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

struct sqlite3;

/// The app's one connection to "database.db" in the writable folder. The tables belong to the callers. Results of type
/// int are SQLite's codes, 0 for success, unless said otherwise.
class SQLiteManager : public gorvan::Singleton<SQLiteManager> {
public:
    using RowCallback = int (*)(void* context, int columnCount, char** values, char** names);

    SQLiteManager() { initDefaultDB(); }

    /// Opens the database, or opens it anew after a failure. A damaged one is kept beside the settings, and an empty
    /// one takes its place.
    int initDefaultDB();
    void _closeDB();
    /// Changes with each opening, after which the tables may be others, or missing.
    int getOpening() const { return _opening; }

    // One statement whose values are bound to its "?"s; they reach SQL in no other way. It is compiled once.
    using RowHandler = std::function<void(const gorvan::SqlRow&)>;
    bool execute(const std::string& statement, const gorvan::SqlValues& values = {}) {
        return forEachRow(statement, values, {});
    }
    bool forEachRow(const std::string& query, const gorvan::SqlValues& values, const RowHandler& onRow);
    /// The first column of the last row, 0 or empty without one; nothing when the query fails.
    template <class T>
    std::optional<T> queryValue(const std::string& query, const gorvan::SqlValues& values = {}) {
        T value{};
        const bool done = forEachRow(query, values, [&](const gorvan::SqlRow& row) { value = row.get<T>(0); });
        return done ? std::optional(value) : std::nullopt;
    }
    /// Keeps what the steps wrote only when they answer true.
    bool transaction(const std::function<bool()>& steps);

    bool tableIsExist(const std::string& name) { return isInSchema("table", name); }
    bool indexIsExist(const std::string& name) { return isInSchema("index", name); }
    bool tableColumnIsExist(const std::string& table, const std::string& column);

    int createTable(const std::string& statement, const std::string& /*tableName*/) { return run(statement); }
    /// `columns` is SQL, such as "day, kind DESC".
    int createIndex(const std::string& indexName, const std::string& tableName, const std::string& columns);
    int alterTableName(const std::string& oldName, const std::string& newName);

    /// Hands every row to the callback, until that answers other than 0.
    int getDataInfo(const std::string& query, RowCallback callback, void* context);
    /// The number of rows; -1 when the query fails.
    int getDataCount(const std::string& query, const gorvan::SqlValues& values = {});
    /// The first column of the last row; 0 without one.
    int getOneLineOneInt(const std::string& query, const gorvan::SqlValues& values = {}) {
        return queryValue<int>(query, values).value_or(0);
    }
    float getOneLineOneFloat(const std::string& query, const gorvan::SqlValues& values = {}) {
        return queryValue<float>(query, values).value_or(0);
    }

    /// Of the last statement that failed.
    std::string getErrorMsg() const { return _errorMsg; }

    // For callers outside this repository.
    int deleteTable(const std::string& statement, const std::string& /*tableName*/) { return run(statement); }
    int insertData(const std::string& statement) { return run(statement); }
    int updateData(const std::string& statement) { return run(statement); }
    int deleteData(const std::string& statement) { return run(statement); }
    /// Of the last statement.
    int getErrorCode() const { return _errorCode; }

private:
    using Statement = std::shared_ptr<sqlite3_stmt>;

    int open(const std::string& path);
    bool isDamaged();
    int run(const std::string& statement) { return getDataInfo(statement, nullptr, nullptr); }
    /// Takes the statement out of those at rest, so that a row's handler may run the same one.
    Statement take(const std::string& text);
    bool isInSchema(const std::string& type, const std::string& name);

    sqlite3* _db = nullptr;
    std::map<std::string, Statement> _atRest;
    std::string _errorMsg;
    int _errorCode = 0;
    int _opening = 0;
};
