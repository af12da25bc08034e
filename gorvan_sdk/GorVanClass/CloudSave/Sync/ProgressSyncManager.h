#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

namespace GorvanSDK {

/// Carries the saved progress to and from the cloud. Switched off: it refuses every upload.
class ProgressSyncManager : public gorvan::Singleton<ProgressSyncManager> {
public:
    /// Whether the upload was started.
    bool startSyncUploading(bool /*force*/, const std::string& /*description*/, int /*maxLevel*/) { return false; }
};

} // namespace GorvanSDK
