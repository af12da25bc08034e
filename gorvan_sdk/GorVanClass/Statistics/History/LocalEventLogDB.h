#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <cstdint>

namespace db {

enum class LOG_EVENT_TYPE { GTLogin = 101 };

/// When the app was used, in the table "event_log". A run that starts after 90 days or 2000 rows adds nothing.
class LocalEventLogDB : public gorvan::Singleton<LocalEventLogDB> {
public:
    void recordEventLog(LOG_EVENT_TYPE type) const;
    /// The uses up to and including that second; 0 when the database fails.
    int countGTLogin(std::int64_t second) const;

private:
    void _init() override;
    void _checkIsFull();

    bool _isFull = false;
};

} // namespace db
