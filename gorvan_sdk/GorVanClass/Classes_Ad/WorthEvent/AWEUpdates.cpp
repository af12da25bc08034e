#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEUpdates.h"

#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"

using gorvan::NameTable;

namespace ad::event {
namespace {

using enum AWEWorthSendType;

const NameTable<AWEWorthSendType> kSendTypeNames{
    {"noSend", noSend},         {"interval", interval}, {"normal", normal}, {"x100", x100},
    {"sumPortion", sumPortion}, {"multiple", multiple}, {"fixed", fixed},
};

int registeredKey(const Items& items, std::set<int>& registry) {
    const int key = _initInt("key", -1, items);
    _checkKeyisExist(registry, key);
    return key;
}

/// Nothing switches the update off.
template <class Type>
std::optional<Type> updateType(const Items& items, const NameTable<Type>& names) {
    const auto type = names.find(_initString("update", "", items));
    QZASSERT(type.has_value(), "【AWE】update设置错误！");
    return type;
}

} // namespace

AWEWorthSendType _initSendType(const Items& items) {
    const auto type = kSendTypeNames.find(items["send"].asString());
    QZASSERT(type || !items.contains("send"), "【AWE】字段拼写有误！");
    return type.value_or(noSend);
}

AWEWorthUpdate::AWEWorthUpdate(const Items& items) : _key(registeredKey(items, kSendPlatformWorthKey)) {
    using enum AWEWorthUpdateType;
    _type = updateType<AWEWorthUpdateType>(items, {{"minusInterval", minusInterval}, {"zero", zero}, {"none", none}});
    _value = _initFloat("value", 0, items, _type == minusInterval);
}

float AWEWorthUpdate::getBeSentWorth(AWEWorthSendType send, float configured) const {
    if (_key < 0 || !_type)
        return 0;
    const auto* counters = AdWorthEventDataUtils::getInstance();
    switch (send) {
    case interval: return _value;
    case normal: return counters->getUnsendWorthUSD(_key);
    case x100: return counters->getUnsendWorthUSD(_key) * 100;
    case sumPortion: return counters->getSumOfTheDailyValueComponentsUSD();
    case multiple: return counters->getUnsendWorthUSD(_key) * configured;
    case fixed: return configured;
    default: return 0;
    }
}

void AWEWorthUpdate::updateData() const {
    if (_type == AWEWorthUpdateType::minusInterval)
        AdWorthEventDataUtils::getInstance()->updataWorthMinusIntervalUSD(_key, _value);
    else if (_type == AWEWorthUpdateType::zero)
        AdWorthEventDataUtils::getInstance()->updataWorthClear(_key);
}

AWETimeUpdate::AWETimeUpdate(const Items& items) : _key(registeredKey(items, kSendPlatformTimeKey)) {
    using enum AWETimeUpdateType;
    _type = updateType<AWETimeUpdateType>(items, {{"addInterval", addInterval}, {"totalPlayTime", totalPlayTime}});
    _minutes = _initInt("value", 0, items, _type == addInterval);
}

void AWETimeUpdate::updateData() const {
    auto* counters = AdWorthEventDataUtils::getInstance();
    if (_type == AWETimeUpdateType::addInterval)
        counters->updateTimeStampSec(_key, gorvan::truncated(counters->getLastTimeStampSec(_key) + _minutes * 60.0));
    else if (_type == AWETimeUpdateType::totalPlayTime)
        counters->updateTimeStampSec(_key, counters->gameTotalTimeSec);
}

} // namespace ad::event
