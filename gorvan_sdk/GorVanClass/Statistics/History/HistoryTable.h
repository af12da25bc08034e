#pragma once

#include "gorvan_sdk/GorVanClass/Store/Sql.h"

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
    bool prepare() const;
    /// A statement that fails is tried once more, on the database opened anew and with what that lacks: it may have
    /// been locked at the start, or damaged since.
    bool write(const std::string& statement, const SqlValues& values) const;
    bool createAs(const std::string& otherName) const;
    /// Tells the log of the database's last error. Always false.
    bool logFailure(const char* attempt) const;
};

} // namespace gorvan
