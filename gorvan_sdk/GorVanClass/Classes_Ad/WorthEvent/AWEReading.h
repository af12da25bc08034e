#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Comparison.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/TimeType.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <set>

/// What all that is built from the event file reads it with. A fault is reported, and reading goes on with a default.
namespace ad::event {

using Items = engine::Json;

inline constexpr bool kOptional = false;
inline constexpr const char* kRepeatedKey = "【AWE】key值重复！";

/// Reports a member that is missing.
bool hasNeeded(const Items& items, const std::string& key);
int _initInt(const std::string& key, int fallback, const Items& items, bool report = true);
float _initFloat(const std::string& key, float fallback, const Items& items, bool report = true);
std::string _initString(const std::string& key, const std::string& fallback, const Items& items, bool report = true);
bool _initBool(const std::string& key, bool fallback, const Items& items, bool report = true);
TimeType _initTimeType(const std::string& name);
/// The member "timeType"; without it, what "isUTC" says.
TimeType timeTypeOf(const Items& items);

/// The number that a member's name begins with.
std::optional<int> leadingNumber(const std::string& name);
/// Leaves out the members whose names begin with no number.
std::map<int, float> _jsonObject2IntFloatMap(const Items& items);
std::map<int, int> _jsonObject2IntMap(const Items& items);

/// The member "relp", to be called with the measured value and the threshold.
class AWERelationalOperator {
public:
    explicit AWERelationalOperator(const Items& items);

    template <class Measured, class Threshold>
    bool operator()(Measured measured, Threshold threshold) const {
        return GorvanSDK::compare<std::common_type_t<Measured, Threshold>>(_type, measured, threshold);
    }

private:
    GorvanSDK::OperatorType _type = GorvanSDK::OperatorType::EQ;
};

/// Whether a whole text fits a regular expression. Nothing fits a faulty one, and no text that is too long to match
/// safely.
class WholeMatch {
public:
    explicit WholeMatch(const std::string& pattern);
    bool operator()(const std::string& text) const;

private:
    struct Compiled;

    std::shared_ptr<const Compiled> _compiled;
};

// What the file has named so far in this reading.
inline std::set<int> kEventNumSet, kFacebookEvents;
inline std::set<int> kConditionTimeKey, kConditionWorthKey, kSendPlatformTimeKey, kSendPlatformWorthKey;
inline std::set<std::string> kFirebaseEvents;
void _dropInitIndexSet();

/// By worth key; it lasts until the file is read again.
inline std::map<int, TimeType> weightedWorthTimeType;

/// Registers the key; true, and reported, when it was there already.
template <class Key>
bool _checkKeyisExist(std::set<Key>& keys, const Key& key) {
    const bool isNew = keys.insert(key).second;
    QZASSERT(isNew, kRepeatedKey);
    return !isNew;
}

} // namespace ad::event
