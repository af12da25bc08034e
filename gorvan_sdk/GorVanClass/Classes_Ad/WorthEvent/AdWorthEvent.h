#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWECondition.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWESendPlatform.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWESendingTime.h"

namespace ad::event {

/// One entry of the event file: a conversion that goes to some platforms when its conditions hold at one of its
/// moments. Once its trigger holds, it turns into what its member "changed" says.
class AdWorthEvent {
public:
    /// Null when the number is taken, or the entry's "init" does not hold.
    static std::unique_ptr<AdWorthEvent> create(const Items& entry, int number);

    bool isSendAtThisTime(AWESendingTime point) const { return _sendingTimes.contains(point); }
    /// An event that is asked again by one that it asks does not pass.
    bool checkEventSend(bool ignoreInterval) const;
    void sendMsgToPlatform();

    int getNumber() const { return _number; }
    int getSentCount() const { return _sentCount; }
    int getLastSendTime() const { return _lastSendTime; }
    bool isEventHasBeenSent() const { return !_name.empty() && _sentCount > 0; }
    const std::set<std::string>& getSendPlatformNames() const { return _platformNames; }

private:
    bool _init(const Items& entry, int number);
    void _checkEventChange(const Items& entry);
    void changeWhenTriggered();
    void _setSendingTime(const Items& items);

    std::string _name;
    int _sentCount = -1;
    int _number = -1;
    int _lastSendTime = -1;
    int _minInterval = 0;
    std::optional<AWECondition> _conditions;
    std::set<std::string> _platformNames;
    std::optional<AWESendPlatform> _platform;
    std::set<AWESendingTime> _sendingTimes;
    std::optional<AWECondition> _trigger;
    Items _pendingChange;
    mutable bool _isBeingChecked = false;
};

} // namespace ad::event
