#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEvent.h"

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <utility>

using namespace gorvan;

namespace ad::event {
namespace {

const Family<PlatformValue<int>, int> kLastSendTime{"qz_awe_lastsendtime_%d"};

const NameTable<AWESendingTime> kSendingTimeNames{
    {"update", AWESendingTime::update},
    {"dayFirstLogin", AWESendingTime::dayFirstLogin},
    {"gameStart", AWESendingTime::gameStart},
    {"interShow", AWESendingTime::interShow},
    {"interShouldShow", AWESendingTime::interShouldShow},
    {"adShow", AWESendingTime::adShow},
};

AWECondition allOf(const Items& members) {
    return AWECombinedCondition::create("and", members);
}

} // namespace

std::unique_ptr<AdWorthEvent> AdWorthEvent::create(const Items& entry, int number) {
    auto event = std::make_unique<AdWorthEvent>();
    if (_checkKeyisExist(kEventNumSet, number) || !event->_init(entry, number))
        return nullptr;
    return event;
}

bool AdWorthEvent::_init(const Items& entry, int number) {
    _number = number;
    _name = _initString("eventName", std::to_string(number), entry, kOptional);
    _sentCount = Setting<int>{_name}.get();
    if (!allOf(entry["init"]).getResult(*this))
        return false;

    // A change that holds already takes the place of the entry's own members.
    _checkEventChange(entry);
    if (!_conditions && entry.contains("conditions"))
        _conditions = allOf(entry["conditions"]);
    QZASSERT(_conditions.has_value(), "【AWE】没有条件！");
    if (!_platform && entry.contains("sendPlatform")) {
        _platform.emplace(entry["sendPlatform"]);
        for (const auto& [name, settings] : entry["sendPlatform"].asObject())
            _platformNames.insert(name);
    }
    QZASSERT(_platform.has_value(), "【AWE】没有发送平台！");
    if (_sendingTimes.empty())
        _setSendingTime(entry);

    _lastSendTime = kLastSendTime(number).get();
    _minInterval = entry["minContinuousSendingInterval"].asInt();
    return true;
}

void AdWorthEvent::_checkEventChange(const Items& entry) {
    if (!entry.contains("changed") || !entry.contains("trigger"))
        return;
    _trigger = allOf(entry["trigger"]);
    _pendingChange = entry["changed"];
    changeWhenTriggered();
}

void AdWorthEvent::changeWhenTriggered() {
    if (!_trigger->getResult(*this))
        return;
    const Items change = std::exchange(_pendingChange, {});
    _trigger.reset();
    if (change.contains("conditions"))
        _conditions = allOf(change["conditions"]);
    if (change.contains("sendPlatform"))
        _platform.emplace(change["sendPlatform"]);
    _setSendingTime(change);
}

void AdWorthEvent::_setSendingTime(const Items& items) {
    if (!items.contains("sendingTime")) {
        _sendingTimes.insert(AWESendingTime::update);
        return;
    }
    _sendingTimes.clear();
    for (const engine::Json& name : items["sendingTime"].asArray()) {
        const auto point = kSendingTimeNames.find(name.asString());
        QZASSERT(point.has_value(), "【AWE】字段拼写有误！");
        if (point)
            _sendingTimes.insert(*point);
    }
}

bool AdWorthEvent::checkEventSend(bool ignoreInterval) const {
    if (!ignoreInterval && !isDueAgain(_lastSendTime, _minInterval))
        return false;
    if (!_conditions || std::exchange(_isBeingChecked, true))
        return false;
    const bool passes = _conditions->getResult(*this);
    _isBeingChecked = false;
    return passes;
}

void AdWorthEvent::sendMsgToPlatform() {
    if (!_platform)
        return;
    _platform->sendMsgToPlatform();
    if (!_name.empty())
        Setting<int>{_name}.set(increase(_sentCount));
    kLastSendTime(_number).set(_lastSendTime = getTime());
    if (!_pendingChange.asObject().empty())
        changeWhenTriggered();
}

} // namespace ad::event
