#pragma once

#include "engine/base/Json.h"

#include <optional>

namespace gtuser2 {

/// What the records of props and of purchases share; the members are named as the gateway knows them.
struct ReportRecord {
    /// What all records of one report have in common. The first four are passed through for the game.
    struct Occasion {
        int pltid = 0;
        int lsl = 0;
        int ci1 = 0;
        int ci2 = 0;
        int dayIndex = 0;
        int playSeconds = 0;
        int firstLoginTime = 0;
    };

    int pltid = 0;
    int pid = 0; ///< The item.
    int ci1 = 0;
    int ci2 = 0;
    int flt = 0; ///< The second of the first login.
    int lsl = 0;
    int cml = 0; ///< The highest level reached.
    int cdi = 0; ///< Today's index.
    int ptm = 0; ///< Minutes played.
    int lth = 0; ///< The time zone's hour.
    int pt = 0;  ///< The second of making.
    int ai = 0;  ///< Counts the records of one kind.
    /// The `ai` of the prop records that belong to this one.
    std::vector<int> gais;

protected:
    ReportRecord(const Occasion& occasion, int item, std::vector<int> related, int autoIndex);
    explicit ReportRecord(const engine::Json& record);

    engine::Json toJsonWith(const std::string& key, const engine::Json& value) const;
};

/// A change in the number of a prop.
struct GTDataProp : ReportRecord {
    GTDataProp(const Occasion& occasion, int item, int count, std::vector<int> related = {});
    /// The reverse of `toJson`; nothing for a text that is no JSON.
    static std::optional<GTDataProp> create(const std::string& jsonText);

    engine::Json toJson() const { return toJsonWith("pc", pc); }

    int pc;

private:
    explicit GTDataProp(const engine::Json& record) : ReportRecord(record), pc(record["pc"].asInt()) {}
};

struct GTDataPurchase : ReportRecord {
    GTDataPurchase(const Occasion& occasion, int item, float price, std::vector<int> related);
    static std::optional<GTDataPurchase> create(const std::string& jsonText);

    engine::Json toJson() const { return toJsonWith("pm", pm); }

    float pm;

private:
    explicit GTDataPurchase(const engine::Json& record) : ReportRecord(record), pm(record["pm"].asFloat()) {}
};

} // namespace gtuser2
