#include "gorvan_sdk/GorVanClass/Store/Sql.h"

#include <sqlite3.h>

namespace gorvan {

bool SqlRow::isNull(int column) const {
    return sqlite3_column_type(_statement, column) == SQLITE_NULL;
}

std::int64_t SqlRow::integer(int column) const {
    return sqlite3_column_int64(_statement, column);
}

double SqlRow::real(int column) const {
    return sqlite3_column_double(_statement, column);
}

std::string SqlRow::text(int column) const {
    const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
    return bytes ? std::string(bytes, sqlite3_column_bytes(_statement, column)) : "";
}

} // namespace gorvan
