#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace GorvanSDK {

struct SaveSnapshotResult {
    bool success = false;
    std::string message;
    std::int64_t savedTime = 0;
    bool onConflict = false; ///< The cloud holds another snapshot, which the fields below describe.
    std::string onConflictData;
    std::string onConflictDescription;
    std::int64_t onConflictValue = 0;
    std::int64_t onConflictLastModified = 0; ///< Milliseconds since the epoch.
    std::int64_t onConflictPlayedTime = 0;

    /// For the event log.
    std::map<std::string, std::string> toLogData() const;
};

struct LoadSnapshotResult {
    bool success = false;
    std::string message;
    std::string snapshotName;
    std::string detail;
    std::int64_t progress = 0;
    std::int64_t savedTime = 0;
    std::string data;
};

struct ThirdPartyLogInResult {
    bool success = false;
    std::string message;
};

} // namespace GorvanSDK
