#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "runtimes/ObserverList.h"

#include <algorithm>
#include <string>
#include <vector>

namespace QZHotUpdate {

struct AskForUpdateConfig {
    bool is_force = false;
    std::string url;
    std::string title;
    std::string msg;
};

/// How a run has ended.
struct DownloadSummary {
    bool success = false;
    int downloadedBytes = 0;
    int downloadedCount = 0;
    /// As the game names them.
    std::vector<std::string> updatedFiles;

    bool hasChanged(const std::string& file) const { return success && std::ranges::count(updatedFiles, file) > 0; }
};

/// Fetches and applies patches. Switched off: it never checks for one.
class HotUpdateController : public gorvan::Singleton<HotUpdateController> {
public:
    void onResume() {}
    /// Told, on any thread, when the server asks for a newer app.
    runtimes::ObserverList<AskForUpdateConfig> askUpgradeObservers;
    /// Told, on any thread, at the end of every run.
    runtimes::ObserverList<DownloadSummary> hotUpdateEndObservers;
};

} // namespace QZHotUpdate
