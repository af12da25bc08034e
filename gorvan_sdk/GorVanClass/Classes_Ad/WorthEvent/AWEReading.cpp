/*
 * Turns members of a configuration object into the numbers, day types, operators and text matchers
 * of which conditions are made. A reader gives its fallback for a missing member and reports the
 * lack unless the caller marks the member optional. Faulty values are reported too, and reading
 * goes on with a default. The sets of keys and event numbers filled while conditions are built are
 * emptied together at the end.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEReading.h"

#include <regex>
#include <sstream>

using engine::Json;

namespace ad::event {
namespace {

/// The library's matcher and compiler recurse once a character.
constexpr std::size_t kLongestMatched = 1024;

const gorvan::NameTable<TimeType> kTimeTypeNames{
    {"UTC", TimeType::UTC}, {"LOCAL", TimeType::LOCAL}, {"UTC_INSTALL", TimeType::UTC_INSTALL}};

bool has(const Items& items, const std::string& key, bool report) {
    return report ? hasNeeded(items, key) : items.contains(key);
}

template <class Value>
std::map<int, Value> byNumber(const Items& items, Value (Json::*read)() const) {
    // Names without a leading number are skipped without a report, and of two names with the same
    // number the later one wins.
    std::map<int, Value> table;
    for (const auto& [name, value] : items.asObject())
        if (const auto number = leadingNumber(name))
            table[*number] = (value.*read)();
    return table;
}

} // namespace

bool hasNeeded(const Items& items, const std::string& key) {
    QZASSERT(items.contains(key), "【AWE】 配置文件缺少字段");
    return items.contains(key);
}

int _initInt(const std::string& key, int fallback, const Items& items, bool report) {
    return has(items, key, report) ? items[key].asInt() : fallback;
}

float _initFloat(const std::string& key, float fallback, const Items& items, bool report) {
    return has(items, key, report) ? items[key].asFloat() : fallback;
}

std::string _initString(const std::string& key, const std::string& fallback, const Items& items, bool report) {
    return has(items, key, report) ? items[key].asString() : fallback;
}

bool _initBool(const std::string& key, bool fallback, const Items& items, bool report) {
    return has(items, key, report) ? items[key].asBool() : fallback;
}

TimeType _initTimeType(const std::string& name) {
    const auto type = kTimeTypeNames.find(name);
    QZASSERT(type.has_value(), "【AWE】timeType设置错误！");
    return type.value_or(TimeType::UTC);
}

// A "timeType" takes precedence; "isUTC" is read when there is none, and UTC applies when both are
// missing.
TimeType timeTypeOf(const Items& items) {
    if (const std::string& name = items["timeType"].asString(); !name.empty())
        return _initTimeType(name);
    return _initBool("isUTC", true, items, kOptional) ? TimeType::UTC : TimeType::LOCAL;
}

std::optional<int> leadingNumber(const std::string& name) {
    int number = 0;
    // Reading stops at the first character that is no digit: "7d" gives 7, "d7" gives nothing. A
    // number too large for an int fails as well.
    return std::istringstream(name) >> number ? std::optional(number) : std::nullopt;
}

std::map<int, float> _jsonObject2IntFloatMap(const Items& items) {
    return byNumber(items, &Json::asFloat);
}

std::map<int, int> _jsonObject2IntMap(const Items& items) {
    return byNumber(items, &Json::asInt);
}

// After a missing or unknown operator, _type keeps its initial value.
AWERelationalOperator::AWERelationalOperator(const Items& items) {
    if (!hasNeeded(items, "relp"))
        return;
    const auto type = GorvanSDK::kOperatorNames.find(items["relp"].asString());
    if (type && GorvanSDK::comparesNumbers(*type))
        _type = *type;
    else
        QZASSERT(false, "【AWE】无法识别的关系操作符类型！");
}

struct WholeMatch::Compiled {
    std::regex expression;
};

WholeMatch::WholeMatch(const std::string& pattern) {
    try {
        // A pattern over the limit is not compiled and, unlike a malformed one, not reported;
        // either way the matcher then matches nothing.
        if (pattern.size() <= kLongestMatched)
            _compiled = std::make_shared<Compiled>(Compiled{std::regex(pattern)});
    } catch (const std::regex_error& error) {
        QZASSERT(false, "【AWE】" + pattern + ": " + error.what());
    }
}

bool WholeMatch::operator()(const std::string& text) const {
    return _compiled && text.size() <= kLongestMatched && std::regex_match(text, _compiled->expression);
}

// Conditions fill some of these sets as they are built, so this belongs before a rebuild.
void _dropInitIndexSet() {
    for (auto* keys : {&kEventNumSet, &kFacebookEvents, &kConditionTimeKey, &kConditionWorthKey, &kSendPlatformTimeKey,
                       &kSendPlatformWorthKey})
        keys->clear();
    kFirebaseEvents.clear();
}

} // namespace ad::event
