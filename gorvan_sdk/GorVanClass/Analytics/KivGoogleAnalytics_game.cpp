// The events of levels and of the game's economy, and those that their callers name.

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

using engine::Json;

namespace kivAnalytics {
namespace {

// The prefix keeps the callers' keys apart from the base properties, which are added later under
// bare names such as "time" or "ver". An event "Shop" with "step" 3 gets "kivctm_step" 3 and
// "kivctm_event_name" "ANA_kce_Shop".
Json::Object _perprocessCustomEventProperties(const std::string& name, const Json::Object& properties) {
    Json::Object prefixed{
        {"kivctm_firstver", std::to_string(GorvanUserData::getInstance()->getFirstAppVersion())},
        {"kivctm_event_name", "ANA_kce_" + name},
    };
    // These go in last, so a caller's own "event_name" or "firstver" replaces the value set above.
    for (const auto& [key, value] : properties)
        prefixed["kivctm_" + key] = value;
    return prefixed;
}

/// The analytics service takes no nested objects, so the items travel as a text.
Json::Object withItems(Json::Object properties, const KivGoogleAnalytics::Items& items) {
    // JSON keys are texts, so two of item 7 become "7": 2. Without items the property is left out
    // altogether, rather than sent as an empty object.
    Json::Object counts;
    for (const auto& [id, count] : items)
        counts[std::to_string(id)] = count;
    if (!counts.empty())
        properties["items"] = Json(counts).dump();
    return properties;
}

} // namespace

void KivGoogleAnalytics::onLevelStart(int level) {
    send(ANA_kLevelStart, {{"level_id", level}});
}

void KivGoogleAnalytics::onLevelEnd(int level, ANA_LEVEL_END_TYPE endType, int levelSeconds, int moves,
                                    const Properties& extra) {
    Properties properties{{"level_id", level}, {"end_type", static_cast<int>(endType)}, {"level_time", levelSeconds}};
    // The number of moves is reported only for a win; for the other endings the argument is
    // ignored.
    if (endType == kLevelWin)
        properties["moves"] = moves;
    // The extra properties must not repeat a key set above. "moves" is thus free after a failed
    // level but taken after a won one. Where the assertion does not stop the program, the extra
    // value wins.
    for (const auto& [key, value] : extra) {
        QZASSERT(!properties.contains(key), "错误： 存在重复的key");
        properties[key] = value;
    }
    addOtherEventInfoAndSend(ANA_kLevelEnd, properties);
}

// The event keeps the caller's bare name, and it is this name that "sdk_event.json" has to list;
// only the property keys are prefixed. All custom events share one type.
void KivGoogleAnalytics::sendCustom(const std::string& name, const Properties& properties, bool useSwitch) {
    Properties prefixed = _perprocessCustomEventProperties(name, properties);
    addOtherEventInfoAndSend(name, ANA_kCustomEvent, prefixed, useSwitch);
}

void KivGoogleAnalytics::_onKivANACustomEvent(const std::string& name, const Properties& properties) {
    sendCustom(name, properties, kSwitched);
}

void KivGoogleAnalytics::_onKivANACustomEvent(const std::string& name, const TextProperties& properties) {
    // The values stay texts on this way: "3" is sent as a text and not as a number.
    sendCustom(name, Json(properties).asObject(), kSwitched);
}

void KivGoogleAnalytics::onKivANACustomEvent(const std::string& name, const Properties& properties) {
    sendCustom(name, properties, kAlways);
}

void KivGoogleAnalytics::onKivANACustomEvent(const std::string& name, const TextProperties& properties) {
    sendCustom(name, Json(properties).asObject(), kAlways);
}

void KivGoogleAnalytics::getReward(int timing, int levelId, const Items& items) {
    send(ANA_GetRvReward, withItems({{"timing", timing}, {"level_id", levelId}}, items));
}

void KivGoogleAnalytics::initPurchase(int sku, int timing, int levelId) {
    send(ANA_InitPurchase, {{"sku", sku}, {"timing", timing}, {"level_id", levelId}});
}

// Level and timing stand the other way round in getReward and initPurchase. All are int, so the
// compiler accepts swapped arguments and the event reports them under the wrong keys.
void KivGoogleAnalytics::inAppPurchased(int sku, int levelId, int timing, const Items& items) {
    send(ANA_InAppPurchase, withItems({{"sku", sku}, {"level_id", levelId}, {"timing", timing}}, items));
}

void KivGoogleAnalytics::consume(int sku, int count, int levelId, const Items& items) {
    send(ANA_Consume, withItems({{"sku", sku}, {"count", count}, {"level_id", levelId}}, items));
}

void KivGoogleAnalytics::PaymentAction(int shopId, int timing, int action, int error) {
    send(ANA_PaymentAction, {{"shop_id", shopId}, {"timing", timing}, {"action", action}, {"error", error}});
}

} // namespace kivAnalytics
