#pragma once

#include <string>

namespace GorvanSDK {

/// When a downloaded snapshot takes the place of the saves. A commit at once reopens the spaces, the settings and the
/// database, but the hot update and the event log go on with what they have read: it is for the time before the SDK
/// starts.
enum class SyncDownloadCommitType { None = 0, AtOnce = 1, AtNextStart = 2 };

/// The commit that waits, which is remembered across starts. False when it cannot be stored.
bool setCommitMode(SyncDownloadCommitType mode);
SyncDownloadCommitType getWaitCommitMode();

/// Moves the downloaded preference files over the live ones; true when all have moved.
bool processAndroidSP();

/// A save on its way from the cloud into the place of this device's. Its two archives are unpacked beside the live
/// files, sealed, and committed together or not at all, also over a kill. All of it belongs to one download.
namespace stagedSave {

/// Begins a download, or gives one up: whatever happens next, nothing of it is ever committed. False when the disk
/// takes no notes, so that another download could not be told from it.
bool drop();

bool stageSpaces(const std::string& archive);
bool stagePreferences(const std::string& archive);
/// All of the download has been staged.
bool seal(SyncDownloadCommitType type);

// In this order.
bool commitSpaces();
bool commitPreferences();
/// The spaces are the cloud's already, the preferences still this device's. The next start finishes that.
bool isHalfCommitted();

} // namespace stagedSave
} // namespace GorvanSDK
