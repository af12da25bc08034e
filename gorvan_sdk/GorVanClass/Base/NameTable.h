#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>
#include <vector>

namespace gorvan {

/// The names by which files and peers know some values, in both directions. Names match exactly.
template <class Value>
class NameTable {
public:
    struct Row {
        std::string_view name;
        Value value;
    };

    NameTable(std::initializer_list<Row> rows) : _rows(rows) {}

    std::optional<Value> find(std::string_view name) const {
        for (const Row& row : _rows)
            if (row.name == name)
                return row.value;
        return std::nullopt;
    }

    /// Empty for a value without a name.
    std::string_view nameOf(const Value& value) const {
        for (const Row& row : _rows)
            if (row.value == value)
                return row.name;
        return {};
    }

    auto begin() const { return _rows.begin(); }
    auto end() const { return _rows.end(); }

private:
    std::vector<Row> _rows;
};

} // namespace gorvan
