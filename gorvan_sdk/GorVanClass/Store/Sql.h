#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <variant>
#include <vector>

struct sqlite3_stmt;

namespace gorvan {

/// What takes the place of a "?" in a statement.
struct SqlValue : std::variant<std::int64_t, double, std::string> {
    SqlValue(std::integral auto number) : variant(static_cast<std::int64_t>(number)) {}
    SqlValue(std::floating_point auto number) : variant(static_cast<double>(number)) {}
    SqlValue(std::string text) : variant(std::move(text)) {}
    SqlValue(const char* text) : variant(std::string(text)) {}
};
using SqlValues = std::vector<SqlValue>;

/// The row that a query stands on. Columns count from 0; NULL reads as 0 or the empty text.
class SqlRow {
public:
    explicit SqlRow(sqlite3_stmt* statement) : _statement(statement) {}

    template <class T>
    T get(int column) const {
        if constexpr (std::integral<T>)
            return static_cast<T>(integer(column));
        else if constexpr (std::floating_point<T>)
            return static_cast<T>(real(column));
        else
            return text(column);
    }
    bool isNull(int column) const;

private:
    std::int64_t integer(int column) const;
    double real(int column) const;
    std::string text(int column) const;

    sqlite3_stmt* _statement;
};

} // namespace gorvan
