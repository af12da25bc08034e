#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// What this device knows of the snapshot in the cloud. It is kept apart from the settings, which hold the player's
/// progress, and so can tell when that was lost.
namespace GorvanSDK::syncHistory {

/// A snapshot's description begins with a decimal number, unless another program has written it.
std::optional<std::int64_t> progressIn(const std::string& description);

/// This device's progress is now that of the cloud's snapshot. Without a time, nothing is known.
void remember(std::int64_t savedTime, const std::string& description);
/// When that snapshot was saved; 0 without one.
std::int64_t lastSyncTime();
/// The settings were damaged since.
void doubtProgress();
/// Whether this progress lacks something that the cloud's snapshot had.
bool isProgressLost(const std::string& description);

/// Comes before the upload, since its answer may be lost. The cloud then holds a snapshot that only looks foreign.
void rememberSent(const std::string& snapshot);
bool hasSent(const std::string& snapshot);

} // namespace GorvanSDK::syncHistory
