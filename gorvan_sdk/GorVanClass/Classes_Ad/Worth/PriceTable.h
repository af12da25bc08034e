#pragma once

#include "engine/base/Json.h"

#include <cmath>
#include <optional>

namespace ad {

/// eCPMs, or sums of them, by name. Files, servers and the settings all hold one as a flat JSON object.
using PriceTable = std::map<std::string, float>;

/// Whether anybody can have paid that: up to a thousand dollars for one impression. Beyond it a network or a server is
/// mistaken; its ad would win every auction, and once in the user's totals it would set off conversions for good.
inline bool isPrice(float ecpm) {
    constexpr float kHighest = 1'000'000;
    return std::abs(ecpm) <= kHighest;
}

inline PriceTable toPriceTable(const engine::Json& object) {
    PriceTable table;
    for (const auto& [name, price] : object.asObject())
        table[name] = isPrice(price.asFloat()) ? price.asFloat() : 0;
    return table;
}

inline PriceTable parsePriceTable(const std::string& text) {
    return toPriceTable(engine::Json::parse(text));
}

inline std::string toText(const PriceTable& table) {
    return engine::Json(table).dump(engine::Json::Layout::Spaced);
}

inline std::optional<float> priceIn(const PriceTable& table, const std::string& name) {
    const auto entry = table.find(name);
    return entry == table.end() ? std::nullopt : std::optional(entry->second);
}

/// What a unit is listed at: its eCPM, or nothing once its network has withdrawn it, and sells it here no more.
using ListedPrice = std::optional<float>;
using Listing = std::map<std::string, ListedPrice>;

/// How the stored table, and callers outside this repository, know a withdrawn unit.
inline constexpr float kWithdrawn = -999;

inline ListedPrice toListedPrice(float ecpm) {
    return ecpm < 0 ? std::nullopt : ListedPrice(ecpm);
}

inline Listing toListing(const PriceTable& table) {
    Listing listing;
    for (const auto& [name, ecpm] : table)
        listing[name] = toListedPrice(ecpm);
    return listing;
}

inline std::string toText(const Listing& listing) {
    PriceTable table;
    for (const auto& [name, price] : listing)
        table[name] = price.value_or(kWithdrawn);
    return toText(table);
}

} // namespace ad
