#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEReading.h"

/// What an event does to its counters once it is sent, so that its conditions begin to wait anew.
namespace ad::event {

/// How the value of a send comes about, named as in the event file.
enum class AWEWorthSendType { noSend, interval, normal, x100, sumPortion, multiple, fixed };

/// The member "send".
AWEWorthSendType _initSendType(const Items& items);

/// Takes what was sent out of a worth key.
class AWEWorthUpdate {
public:
    explicit AWEWorthUpdate(const Items& items);

    int getKey() const { return _key; }
    /// In dollars; `configured` is the platform's own "value".
    float getBeSentWorth(AWEWorthSendType send, float configured) const;
    void updateData() const;

private:
    enum class AWEWorthUpdateType { minusInterval, zero, none };

    int _key;
    std::optional<AWEWorthUpdateType> _type;
    float _value;
};

/// Moves the stamp of a time key.
class AWETimeUpdate {
public:
    explicit AWETimeUpdate(const Items& items);

    void updateData() const;

private:
    enum class AWETimeUpdateType { addInterval, totalPlayTime };

    int _key;
    std::optional<AWETimeUpdateType> _type;
    int _minutes;
};

} // namespace ad::event
