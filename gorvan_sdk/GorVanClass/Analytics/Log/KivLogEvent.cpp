/*
 * Makes the records of the event log and gives each new one a number that goes on across runs.
 * initInSingleThread gathers the shared members and reads the last number, and must run before the
 * first record, since origin is read without a lock afterwards. Each maker of a new record draws
 * an id, writes one JSON object and wraps both in a shared, unchanging event. makeEventFromString
 * instead rebuilds a stored record under its old id.
 */
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogEvent.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/JsonWriter.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventStorage.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "runtimes/store/MMKV.h"

using namespace engine;

namespace kivlog {
namespace {

constexpr const char* kCounterKey = "kiv_google_log_count";

/// The last members of every named record; set before the first one is made. Never destroyed, as any thread may make
/// one while the process ends.
auto& origin = *new std::vector<std::pair<std::string, std::string>>;

std::mutex counterMutex;
KivLogEvent::Id counter = 0;

// Storing under the lock keeps an older number from being saved over a newer one of another
// thread. The increment comes first: a counter of 41 saves and returns 42, and the next run goes
// on from there.
KivLogEvent::Id nextId() {
    const std::lock_guard lock(counterMutex);
    KivEventStorage::store().set(kCounterKey, ++counter);
    return counter;
}

std::string textOf(const Json& value) {
    if (value.isBool())
        return value.asBool() ? "1" : "0";
    if (!value.isNumber())
        return value.asString();
    // A whole number loses its fraction, so 3.0 becomes "3"; 2.5 becomes "2.500000", as
    // std::to_string writes six decimals.
    return value.asDouble() == value.asInt() ? std::to_string(value.asInt()) : std::to_string(value.asDouble());
}

} // namespace

void KivLogEvent::initInSingleThread() {
    origin = {
        {"user_id", GorvanFile::getInstance()->getRandomUUID()},
        {"ver", std::to_string(GorvanPlatform::getAppVersion())},
        {"pkg_n", GorvanPlatform::getPackageName()},
        {"group", std::to_string(GorvanSdk::getInstance()->getUserGroup())},
        {"plt", "Android"},
    };
    counter = KivEventStorage::store().getUInt32(kCounterKey);
}

KivLogEvent::Shared KivLogEvent::makeEvent(const std::string& name,
                                           const std::map<std::string, std::string>& properties) {
    const Id id = nextId();
    // Read once, so that local_time and time name the same second.
    const std::time_t now = Clock::now();
    JsonWriter json;
    json.StartObject();
    json.member("event_name", name);
    for (const auto& [key, text] : properties)
        json.member(key, text);
    json.member("local_time", Clock::formatTime("%Y-%m-%d %X", Clock::localTime(now)));
    json.member("kiv_idx", std::to_string(id));
    json.member("time", std::to_string(now));
    for (const auto& [key, text] : origin)
        json.member(key, text);
    json.EndObject();
    return std::make_shared<KivLogEvent>(id, json.text());
}

KivLogEvent::Shared KivLogEvent::makeEventFromFirebase(const std::string& name, const Json::Object& properties) {
    const Id id = nextId();
    JsonWriter json;
    json.StartObject();
    json.member("event_name", name);
    json.member("kiv_idx", std::to_string(id));
    for (const auto& [key, value] : properties)
        json.member(key, textOf(value));
    json.EndObject();
    return std::make_shared<KivLogEvent>(id, json.text());
}

KivLogEvent::Shared KivLogEvent::makeEventFromString(const std::string& text) {
    std::string id;
    std::string body;
    splitString(text, id, body);
    JsonWriter json;
    rapidjson::StringStream stored(body.c_str());
    // The reader replays the stored text into the writer, which may hold half an object when
    // parsing fails; hence the fixed text in that case.
    const bool isJson = rapidjson::Reader().Parse(stored, json);
    return std::make_shared<KivLogEvent>(idOf(id), isJson ? json.text() : "null");
}

void KivLogEvent::splitString(const std::string& text, std::string& left, std::string& right) {
    const std::size_t bar = text.find('|');
    left = text.substr(0, bar);
    right = bar == text.npos ? text : text.substr(bar + 1);
}

std::string generateZuluTimeStamp() {
    return Clock::formatTime("%Y-%m-%dT%H:%M:%SZ", Clock::utcTime(Clock::now()));
}

std::string generateEventId() {
    // The number helps to tell apart ids made within the same second, and its range keeps it at
    // five digits.
    return Clock::formatTime("%Y%m%dT%H%M%S-", Clock::utcTime(Clock::now())) +
           std::to_string(Random(Random::freshSeed()).between(10000, 99999));
}

} // namespace kivlog
