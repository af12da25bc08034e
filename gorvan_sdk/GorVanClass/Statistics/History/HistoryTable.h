#pragma once

#include <string>
#include <vector>

namespace gorvan {

/// The shape of one table of the app's database.
struct HistoryTable {
    struct Index {
        std::string name;
        std::string columns;
    };

    std::string name;
    std::string columns;
    std::vector<Index> indexes;

    /// Creates the table and each index that is missing, or tells the log why it cannot.
    void prepare() const;
    bool createAs(const std::string& otherName) const;
    /// Tells the log of the database's last error.
    void logFailure(const char* attempt) const;
};

} // namespace gorvan
