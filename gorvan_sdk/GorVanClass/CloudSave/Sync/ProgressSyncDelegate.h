#pragma once

#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

namespace GorvanSDK {

struct CommitSnapshotResult {
    bool success = false;
};

/// Hears of every sync, on the main thread: of an upload's start before anything is collected, of the rest a frame
/// later.
class ProgressSyncDelegate {
public:
    virtual ~ProgressSyncDelegate() = default;

    virtual void onUploadStart() {}
    virtual void onUploadFinish(const SaveSnapshotResult&) {}
    virtual void onDownloadStart() {}
    virtual void onDownloadFinish(const LoadSnapshotResult&) {}
    virtual void onCommitFinish(const CommitSnapshotResult&) {}
};

} // namespace GorvanSDK
