#pragma once

#include "engine/base/Json.h"

#include <compare>
#include <cstdlib>
#include <list>
#include <set>

namespace kivlog {

/// One entry of the event log: an id that is unique on this device, and a JSON object of texts. It never changes, and
/// any thread may make one.
class KivLogEvent {
public:
    using Id = std::uint32_t;
    using Shared = std::shared_ptr<const KivLogEvent>;

    /// Reads what all records say of user and app, and the last id given.
    static void initInSingleThread();

    /// Says by itself when and by whom it was made.
    static Shared makeEvent(const std::string& name, const std::map<std::string, std::string>& properties = {});
    /// Of an analytics event, whose properties say that already.
    static Shared makeEventFromFirebase(const std::string& name, const engine::Json::Object& properties);
    /// The reverse of `toString`. What is no JSON becomes null.
    static Shared makeEventFromString(const std::string& text);
    /// At the first "|"; without one both sides are the whole text.
    static void splitString(const std::string& text, std::string& left, std::string& right);
    static Id idOf(const std::string& text) { return static_cast<Id>(std::strtoull(text.c_str(), nullptr, 10)); }

    KivLogEvent(Id id, std::string json) : _idx(id), _json(std::move(json)) {}

    Id id() const { return _idx; }
    /// Compact. Members are in the order of their making, and a name may stand twice.
    const std::string& json() const { return _json; }
    /// The stored form: id, "|", JSON.
    std::string toString() const { return std::to_string(_idx) + '|' + _json; }
    /// By their ids, which is the order of their making.
    std::weak_ordering operator<=>(const KivLogEvent& other) const { return _idx <=> other._idx; }

private:
    Id _idx;
    std::string _json;
};

using EventList = std::list<KivLogEvent::Shared>;
using EventIds = std::set<KivLogEvent::Id>;

// Values for the properties "timestamp" and "insertId", by which the logging service dates an entry and knows a copy.
std::string generateZuluTimeStamp();
std::string generateEventId();

} // namespace kivlog
