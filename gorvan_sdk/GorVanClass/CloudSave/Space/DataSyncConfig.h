#pragma once

#include <string>
#include <unordered_set>
#include <vector>

/// The content of "data_sync_config.json". "Insync" is what stays on this device.
struct DataSyncConfig {
    bool enableOldDataConvert = false;
    /// The old files that go to the local space: by their whole relative path, or by a part of it.
    std::unordered_set<std::string> insyncExactFiles;
    std::vector<std::string> insyncContainsFiles;
    /// The settings that are deleted once another device's have been restored.
    std::unordered_set<std::string> insyncKVList;

    /// What is missing or of another type keeps its default.
    static DataSyncConfig read();
};
