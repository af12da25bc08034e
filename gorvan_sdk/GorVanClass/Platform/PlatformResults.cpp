/*
 * Flattens the outcome of saving a snapshot into text pairs for the event log; flags become "0" or
 * "1", and `onConflictData` and `onConflictValue` are left out.
 */
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

namespace GorvanSDK {

std::map<std::string, std::string> SaveSnapshotResult::toLogData() const {
    return {
        {"success", std::to_string(success)},
        {"message", message},
        {"savedTime", std::to_string(savedTime)},
        {"onConflict", std::to_string(onConflict)},
        {"onConflictDescription", onConflictDescription},
        {"onConflictLastModified", std::to_string(onConflictLastModified)},
        {"onConflictPlayedTime", std::to_string(onConflictPlayedTime)},
    };
}

} // namespace GorvanSDK
