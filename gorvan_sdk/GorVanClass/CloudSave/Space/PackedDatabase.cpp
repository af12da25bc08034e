/*
 * Copies a SQLite database into memory, shrinks the copy and hands out its bytes. The constructor
 * copies and does the first shrinking; `forgetOldest` can then be repeated until `bytes` is small
 * enough. A failure in the constructor leaves `_isWhole` false, after which `bytes` is empty and
 * `forgetOldest` refuses.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Space/PackedDatabase.h"

#include <sqlite3.h>

#include <memory>

namespace {

bool copyDatabase(const std::string& path, sqlite3* target) {
    sqlite3* source = nullptr;
    bool done = false;
    // Without the create flag, a path with no file is a failure instead of a new, empty database.
    if (sqlite3_open_v2(path.c_str(), &source, SQLITE_OPEN_READWRITE, nullptr) == SQLITE_OK)
        if (sqlite3_backup* copying = sqlite3_backup_init(target, "main", source, "main")) {
            done = sqlite3_backup_step(copying, -1) == SQLITE_DONE;
            sqlite3_backup_finish(copying);
        }
    // A failed open can leave a handle too, and null is ignored.
    sqlite3_close(source);
    return done;
}

} // namespace

PackedDatabase::PackedDatabase(const std::string& path) {
    _isWhole = sqlite3_open(":memory:", &_copy) == SQLITE_OK && copyDatabase(path, _copy);
    run("PRAGMA temp_store = MEMORY"); // For VACUUM: a phone may have no folder for temporary files.
    // Those without a statement of their own belong to their tables.
    for (const std::string& index : namesOf("type = 'index' AND sql IS NOT NULL"))
        _isWhole &= run("DROP INDEX " + index);
    // Dropped indexes only turn into free pages; VACUUM is what takes those out of `bytes`.
    _isWhole = _isWhole && run("VACUUM");
}

PackedDatabase::~PackedDatabase() {
    sqlite3_close(_copy);
}

std::string PackedDatabase::bytes() const {
    sqlite3_int64 size = 0;
    const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> file(
        _isWhole ? sqlite3_serialize(_copy, "main", &size, 0) : nullptr, sqlite3_free);
    return file ? std::string(reinterpret_cast<const char*>(file.get()), size) : std::string();
}

bool PackedDatabase::forgetOldest() {
    constexpr int kShortHistory = 1000;
    std::string longest;
    // Of tables with 5000, 3000 and 800 rows, the first loses the 2500 with the lowest rowids. A
    // table of exactly 1000 rows does not exceed this start value, so it is not chosen.
    int mostRows = kShortHistory;
    for (const std::string& table : namesOf("type = 'table' AND name NOT LIKE 'sqlite_%'"))
        for (const std::string& count : ask("SELECT COUNT(*) FROM " + table))
            if (const int rows = std::atoi(count.c_str()); rows > mostRows) {
                mostRows = rows;
                longest = table;
            }
    // Every history adds its rows at the end.
    const std::string older =
        " WHERE rowid IN (SELECT rowid FROM " + longest + " ORDER BY rowid LIMIT " + std::to_string(mostRows / 2) + ')';
    return _isWhole && !longest.empty() && run("DELETE FROM " + longest + older) && run("VACUUM");
}

/// Quoted: the database may have come from the cloud.
std::vector<std::string> PackedDatabase::namesOf(const std::string& objects) {
    // A table named a"b comes back as "a""b", ready to be put into a statement.
    return ask("SELECT '\"' || replace(name, '\"', '\"\"') || '\"' FROM sqlite_master WHERE " + objects);
}

bool PackedDatabase::run(const std::string& statement) {
    return sqlite3_exec(_copy, statement.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
}

// The list is complete before the caller gets it, so no SELECT is still open when an index is
// dropped or rows are deleted.
std::vector<std::string> PackedDatabase::ask(const std::string& query) {
    std::vector<std::string> values;
    const auto add = [](void* list, int, char** columns, char**) {
        static_cast<std::vector<std::string>*>(list)->push_back(columns[0] ? columns[0] : "");
        return 0;
    };
    sqlite3_exec(_copy, query.c_str(), add, &values, nullptr);
    return values;
}
