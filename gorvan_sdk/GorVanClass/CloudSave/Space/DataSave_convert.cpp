#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"

#include <filesystem>
#include <regex>

using namespace engine;
namespace fs = std::filesystem;

namespace {

/// The spaces themselves, and what other libraries keep in the app's folder.
constexpr std::string_view kLeftInPlace[] = {
    "_game_data",
    ".com.google.firebase.crashlytics.files.v2",
    "firebase_activate.json",
    "UnityAdsStorage-private-data",
    "sp_global_file",
    "sp_global_privacy",
    "ttopenadsdk",
    "ia-global.config",
    "tt_sdk_event_",
    "UnityAdsStorage-public-data",
    "tt_ads_",
    "TTCache",
};

struct Move {
    std::string source;
    std::string target;
};

bool containsAny(const std::string& path, const auto& parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return path.find(part) != path.npos; });
}

/// As paths relative to the folder, which ends in "/".
std::vector<std::string> oldFilesIn(const std::string& folder) {
    std::vector<std::string> paths;
    for (fs::recursive_directory_iterator entry(folder), end; entry != end; ++entry) {
        std::string path = entry->path().string().substr(folder.size());
        if (containsAny(path, kLeftInPlace))
            entry.disable_recursion_pending();
        else if (!entry->is_directory())
            paths.push_back(std::move(path));
    }
    return paths;
}

/// After a failure the run goes on in the old folder. It would miss the files that had left and start them afresh, and
/// the next conversion would put those over the real ones.
void moveAllOrNone(const std::vector<Move>& moves) {
    // Folders are what takes room on the disk, so a full one shows before anything has moved.
    for (const Move& move : moves)
        fs::create_directories(fs::path(move.target).parent_path());
    auto next = moves.begin();
    try {
        for (; next != moves.end(); ++next)
            safeRename(next->source, next->target);
    } catch (const fs::filesystem_error&) {
        std::for_each(moves.begin(), next, [](const Move& move) { safeRename(move.target, move.source); });
        throw;
    }
}

} // namespace

void DataSave::tryConvertOldData(const DataSyncConfig& config, bool force) {
    if (force || (config.enableOldDataConvert && !_oldDataConverted))
        _convertOldData(config);
}

void DataSave::_convertOldData(const DataSyncConfig& config) {
    if (_convertingOldData.exchange(true))
        return;
    try {
        _convertOldFileData(config);
    } catch (const fs::filesystem_error& error) {
        log::warn("The saves stay where they are until the next start, without cloud save: %s", error.what());
        _convertingOldData = false;
        return;
    }
    InsyncSpace()->setBoolForKey(kConvertedKey, true);
    _oldDataConverted = true;
}

void DataSave::_convertOldFileData(const DataSyncConfig& config) {
    const std::string oldFolder = FileUtils::getInstance()->getNativeWritablePath();
    std::vector<Move> moves;
    for (const std::string& path : oldFilesIn(oldFolder)) {
        const bool staysLocal = config.insyncExactFiles.contains(path) || containsAny(path, config.insyncContainsFiles);
        moves.push_back({oldFolder + path, (staysLocal ? InsyncSpace() : SyncSpace())->getFilesFolder() + path});
    }
    moveAllOrNone(moves);
}

bool DataSave::_checkOldKVNoNeedSync(const std::string& key) const {
    const auto matches = [&](const std::string& pattern) { return std::regex_search(key, std::regex(pattern)); };
    return _noSyncKeys.contains(key) || std::ranges::any_of(_noSyncKeyPatterns, matches);
}

DataSaveSpace* DataSave::spaceFor(const std::string& oldKey) {
    return _checkOldKVNoNeedSync(oldKey) ? InsyncSpace() : SyncSpace();
}
