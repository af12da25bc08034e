/*
 * Decides by name which events may go out, and shapes their properties. The configuration is
 * turned into sets of names that do not change afterwards, and all three methods look things up in
 * them. An event's own properties are to be filtered first and the base properties added after
 * that, since the filter may remove base properties too.
 */
#include "gorvan_sdk/GorVanClass/Analytics/KivSdkEventConfig.h"

#include "engine/base/Clock.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <set>

using namespace engine;

namespace {

constexpr const char* kFileName = "sdk_event.json";

using Names = std::set<std::string>;

struct Switches {
    Names baseProperties; ///< None listed means all of them.
    Names activatedEvents;
    std::map<std::string, Names> activatedEventsProperties;
};

Names namesIn(const Json& list) {
    Names names;
    for (const Json& name : list.asArray())
        names.insert(name.asString());
    return names;
}

Switches readSwitches() {
    QZASSERT(FileUtils::getInstance()->fileExists(kFileName), "BigQuery事件配置文件sdk_event.json不存在",
             AssertLevel::Dialog);
    // A file that cannot be read counts as an empty one: no event is activated, and with no base
    // list every base property is added.
    const Json file = gorvan::readConfigFile(kFileName).value_or(Json());
    Switches switches{.baseProperties = namesIn(file["base_properties"])};
    for (const auto& [event, properties] : file["activated"].asObject()) {
        // Being named is enough to activate an event. With "A": ["x"] and "B": true both are sent,
        // but only A gets a list; B has none, so its properties pass unfiltered. An empty array is
        // a list as well and leaves only base properties.
        switches.activatedEvents.insert(event);
        if (properties.isArray())
            switches.activatedEventsProperties[event] = namesIn(properties);
    }
    return switches;
}

const Switches& switches() {
    static const Switches read = readSwitches();
    return read;
}

Json::Object _makeBaseEventProperties(int logIndex) {
    // Read once, so that "time" and "local_time" tell the same moment.
    const std::time_t now = Clock::now();
    return {
        {"idx", logIndex},
        {"mediation", ad::AdConfig::_mediation},
        {"user_id", GorvanFile::getInstance()->getRandomUUID()},
        {"time", now},
        {"local_time", Clock::formatTime("%Y-%m-%d %X", Clock::localTime(now))},
        {"ver", GorvanPlatform::getAppVersion()},
        {"group", GorvanSdk::getInstance()->getUserGroup()},
        {"adGroup", GorvanSdk::getInstance()->getAdTestValue()},
        {"group_dynamic", ad::AdConfig::_nowAdStrategyStr},
        {"use_special_bind", ad::AdConfig::_useSpecialBind},
    };
}

} // namespace

bool KivSdkEventConfig::isSendEvent(const std::string& name) {
    return switches().activatedEvents.contains(name);
}

void KivSdkEventConfig::checkBaseEventProperties(const std::string& name, Json::Object& properties) {
    const auto listed = switches().activatedEventsProperties.find(name);
    if (listed == switches().activatedEventsProperties.end())
        return;
    // With "x" on the event's list and "ver" on the base list, x, y and ver become x and ver. An
    // empty base list protects nothing here, although it means all in addBaseEventProperties.
    std::erase_if(properties, [&](const auto& property) {
        return !listed->second.contains(property.first) && !switches().baseProperties.contains(property.first);
    });
}

void KivSdkEventConfig::addBaseEventProperties(Json::Object& properties, int logIndex) {
    Json::Object base = _makeBaseEventProperties(logIndex);
    if (const Names& wanted = switches().baseProperties; !wanted.empty())
        std::erase_if(base, [&](const auto& property) { return !wanted.contains(property.first); });
    properties.merge(base);
}
