#pragma once

#include <string>
#include <vector>

struct sqlite3;

/// A copy of a database for the way to the cloud, which lacks the indexes: they are half of its size, and every start
/// builds those that are missing.
class PackedDatabase {
public:
    /// With what is still in the database's log, also while the game goes on writing.
    explicit PackedDatabase(const std::string& path);
    PackedDatabase(const PackedDatabase&) = delete;
    ~PackedDatabase();

    /// The database's file; empty when there was none that could be read.
    std::string bytes() const;
    /// Gives up the older half of the longest history; false once even that is short.
    bool forgetOldest();

private:
    bool run(const std::string& statement);
    std::vector<std::string> namesOf(const std::string& objects);
    /// The first column of all rows.
    std::vector<std::string> ask(const std::string& query);

    sqlite3* _copy = nullptr;
    bool _isWhole = false;
};
