/*
 * Holds the whole user record and converts it to and from the JSON text kept under one setting.
 * init clears everything, fills in the device's values and then lets loadAllLocalData put the
 * stored ones on top; save writes the text of toJsonString back. The text of all days but today is
 * cached, so a save rewrites only today's line and the totals. That cache stays right only while
 * changes are limited to the day chosen with turnTo.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataUser.h"

#include "engine/base/Log.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/AdFigures.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/NumberList.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <utility>

using engine::Json;
namespace numberlist = gorvan::numberlist;

namespace gtuser2 {
namespace {

const gorvan::Setting<std::string> kRecord{"user_data_gt_214_201"};

// Loading and saving both walk this table, so an integer added here is stored and restored without
// further code. The keys are the stored format: "totalMin" holds totalSeconds.
constexpr std::pair<const char*, int GTDataUser::*> kIntegers[] = {
    {"firstLoginTime", &GTDataUser::firstLoginTime}, {"totalMin", &GTDataUser::totalSeconds},
    {"totalUseCount", &GTDataUser::totalUseCount},   {"totalAdShow", &GTDataUser::totalAdShow},
    {"firstPayLv", &GTDataUser::firstPayLv},         {"totalPayCount", &GTDataUser::totalPayCount},
    {"totalCostGem", &GTDataUser::totalCostGem},     {"gemCount", &GTDataUser::gemCount},
};

std::string slotKey(int slot) {
    return "customInt" + std::to_string(slot);
}

/// Of two pairs with one key the first counts.
std::map<int, int> readPairs(const std::string& text) {
    // An item with fewer than two parts is skipped; "3:7|5:1" gives 7 for key 3 and 1 for key 5.
    std::map<int, int> pairs;
    for (const std::string& item : split1(text, "|"))
        if (const std::vector<std::string> parts = split1(item, ":"); parts.size() >= 2)
            pairs.emplace(string2Int(parts[0]), string2Int(parts[1]));
    return pairs;
}

std::string writePairs(const std::map<int, int>& pairs) {
    std::string text;
    for (const auto& [key, value] : pairs)
        text += (text.empty() ? "" : "|") + numberlist::join({key, value}, ':');
    return text;
}

/// A member of the record's object, and the comma behind it.
std::string writeDay(const std::string& key, const GTDataDay& day) {
    return '"' + key + "\":" + Json(day.toJsonString()).dump() + ',';
}

} // namespace

void GTDataUser::init() {
    const auto* user = GorvanUserData::getInstance();
    *this = {};
    languageCode = user->getCurrentLanguageCode();
    packageName = GorvanPlatform::getPackageName();
    deviceName = user->getDeviceName();
    deviceResolution = user->getDeviceResolution();
    androidVersion = user->getAndroidVersion();
    firstAppVersion = user->getFirstAppVersion();
    appVersion = user->getAppVersion();
    maxLevel = user->getMaxLevel();
    deviceId = DeviceIdUtils::getDeviceId();
    randomUUID = user->getRandomUUID();
    // Has to come before the load: a new user keeps this second, while a stored record replaces it
    // with its own first login.
    firstLoginTime = getTime();
    loadAllLocalData();
}

void GTDataUser::loadAllLocalData() {
    const std::string text = kRecord.get();
    const Json stored = Json::parse(text);
    if (!stored.isObject()) {
        if (!text.empty())
            engine::log::warn("The stored record %s is damaged and starts anew", kRecord.key.c_str());
        return;
    }
    _otherDays.reset();
    // A day saved without a login has an empty line and is not restored, so turnTo reports it as
    // new again.
    for (int day = 0; day < kDays; ++day)
        if (const std::string& line = stored[std::to_string(day)].asString(); !line.empty())
            days.insert_or_assign(day, GTDataDay(line));
    submitCounts = numberlist::parse<kDays>(stored["submit"].asString());
    for (const auto& [key, member] : kIntegers)
        this->*member = stored[key].asInt();
    for (int slot = 1; slot <= kCustomInts; ++slot)
        customInts[slot] = stored[slotKey(slot)].asInt();
    debugText = stored["dbg"].asString();
    totalPay = stored["totalPay"].asFloat();
    props = readPairs(stored["props"].asString());
    dictionary = readPairs(stored["customInts"].asString());
}

void GTDataUser::save() {
    kRecord.set(toJsonString());
}

std::string GTDataUser::toJsonString() {
    // The device id and the UUID are written but not read back; init takes them afresh each time.
    Json::Object record{{"submit", numberlist::join(submitCounts)},
                        {"deviceId", deviceId},
                        {"randomUUID", randomUUID},
                        {"dbg", debugText},
                        {"totalPay", totalPay},
                        {"props", getPropsString()},
                        {"customInts", getCustomIntsString()}};
    for (const auto& [key, member] : kIntegers)
        record.emplace(key, this->*member);
    for (int slot = 1; slot <= kCustomInts; ++slot)
        record.emplace(slotKey(slot), customInts[slot]);
    return withDays(Json(std::move(record)).dump());
}

bool GTDataUser::turnTo(int day) {
    // The cached text leaves out the old today and may include the new one, so it is dropped when
    // the day changes.
    if (std::exchange(todayIndex, day) != day)
        _otherDays.reset();
    return days.try_emplace(day).second;
}

GTDataUser::OtherDays GTDataUser::writeOtherDays() const {
    const std::string today = std::to_string(todayIndex);
    // Sorted as text, not as numbers: with today 10, day 1 goes before it and day 2 after it.
    std::map<std::string, const GTDataDay*> byKey;
    for (const auto& [index, day] : days)
        if (index != todayIndex)
            byKey.emplace(std::to_string(index), &day);
    OtherDays text;
    for (const auto& [key, day] : byKey)
        (key < today ? text.before : text.after) += writeDay(key, *day);
    return text;
}

// Members stand in the order of their keys, and digits come before letters.
std::string GTDataUser::withDays(const std::string& object) {
    if (!_otherDays)
        _otherDays = writeOtherDays();
    // The check keeps operator[] from adding an empty day for an index that is not in the record.
    const std::string today = days.contains(todayIndex) ? writeDay(std::to_string(todayIndex), days[todayIndex]) : "";
    std::string text = "{";
    text.reserve(_otherDays->before.size() + today.size() + _otherDays->after.size() + object.size());
    // Skips the object's opening brace, since the text has its own. Each day ends in a comma,
    // which is valid because "submit" and the other members follow.
    text.append(_otherDays->before).append(today).append(_otherDays->after).append(object, 1);
    return text;
}

std::string GTDataUser::getPropsString() const {
    return writePairs(props);
}

std::string GTDataUser::getCustomIntsString() {
    _fillCustomIntDicWithAdWorthDatas();
    return writePairs(dictionary);
}

void GTDataUser::_fillCustomIntDicWithAdWorthDatas() {
    constexpr int kFirstAdKey = 18;
    // The 24 figures take keys 18 to 41, whatever the dictionary held there.
    for (int key = kFirstAdKey; const int figure : gorvan::adFigures())
        dictionary[key++] = figure;
    // Runs second, so on a shared key the statistic's figure stays.
    for (const auto& [key, figure] : ad::AdWorthStatistic::getInstance()->statisticMap())
        dictionary[key] = figure;
}

} // namespace gtuser2
