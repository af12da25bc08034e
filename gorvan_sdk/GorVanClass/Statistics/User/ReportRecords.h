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
    ReportRecord() = default;
    ReportRecord(const Occasion& occasion, int item, std::vector<int> related, int autoIndex);
    explicit ReportRecord(const engine::Json& record);

    engine::Json toJsonWith(const std::string& key, const engine::Json& value) const;
};

/// The ways to make a record of either kind. Most are for callers outside this repository.
template <class Record, class Amount>
struct CreatedRecord : ReportRecord {
    using ReportRecord::ReportRecord;

    /// The reverse of `toJson`; nothing for a text that is no JSON.
    static std::optional<Record> create(const std::string& jsonText) {
        std::string error;
        const engine::Json record = engine::Json::parse(jsonText, &error);
        return error.empty() ? std::optional(Record(record)) : std::nullopt;
    }
    static std::optional<Record> create(int pltid, int pid, Amount amount, std::vector<int> gais, int ci1, int ci2,
                                        int lsl, int dayIndex, int playSeconds, int firstLoginTime) {
        return Record({pltid, lsl, ci1, ci2, dayIndex, playSeconds, firstLoginTime}, pid, amount, std::move(gais));
    }
    /// Takes the values of `create`; false, and nothing changed, where that gives nothing.
    template <class... Values>
    bool init(Values&&... values) {
        std::optional<Record> made = create(std::forward<Values>(values)...);
        if (made)
            static_cast<Record&>(*this) = *std::move(made);
        return made.has_value();
    }
};

/// A change in the number of a prop.
struct GTDataProp : CreatedRecord<GTDataProp, int> {
    GTDataProp() = default;
    GTDataProp(const Occasion& occasion, int item, int count, std::vector<int> related = {});
    explicit GTDataProp(const engine::Json& record) : CreatedRecord(record), pc(record["pc"].asInt()) {}

    engine::Json toJson() const { return toJsonWith("pc", pc); }

    int pc = 0;
};

struct GTDataPurchase : CreatedRecord<GTDataPurchase, float> {
    GTDataPurchase() = default;
    GTDataPurchase(const Occasion& occasion, int item, float price, std::vector<int> related);
    explicit GTDataPurchase(const engine::Json& record) : CreatedRecord(record), pm(record["pm"].asFloat()) {}

    engine::Json toJson() const { return toJsonWith("pm", pm); }

    float pm = 0;
};

} // namespace gtuser2
