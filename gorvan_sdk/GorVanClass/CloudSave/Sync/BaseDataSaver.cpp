#include "gorvan_sdk/GorVanClass/CloudSave/Sync/BaseDataSaver.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/files/KeyValueFile.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

namespace GorvanSDK {
namespace {

// Commits run in the order of these keys.
constexpr const char* kSpacesKey = "__gorvan_data_sync";
constexpr const char* kPreferencesKey = "__user_default_sync";

/// In the local space: the commit of the latest download has begun.
constexpr const char* kCommitBegunKey = "SyncCommitBegun";

const std::set<std::string> kPreferenceFiles = {Settings::kFileName, "VexelPrefsFiles.xml"};

/// Empty when there is none.
fs::path preferenceFolder() {
    const std::string folder = GorvanPlatform::getUserDefaultFilePath();
    return FileUtils::getInstance()->folderExists(folder) ? folder : "";
}

fs::path stagingFolder() {
    const fs::path folder = preferenceFolder();
    return folder.empty() ? folder : folder / "temp";
}

/// Empties the database's log into its file. That file then rests for a thousand pages of changes, and the log only
/// grows, so a worker may copy the two while the game goes on writing.
void settleDatabase() {
    SQLiteManager::getInstance()->execute("PRAGMA wal_checkpoint(TRUNCATE)");
}

struct Preparations : ProgressSyncDelegate {
    void onUploadStart() override { settleDatabase(); }
    void onDownloadStart() override { DataSave::getInstance()->InsyncSpace()->setBoolForKey(kCommitBegunKey, false); }
};

SyncData saveSpaces() {
    if (isMainThread()) // Only the size is asked for, so no upload has started.
        settleDatabase();
    auto [success, archive] = DataSave::getInstance()->getSyncData();
    return {success, std::move(archive)};
}

// A sound archive may still hold something else, and a power cut may have emptied files since they were unpacked. So
// these two are asked after the download and again before the commit.

bool areSpacesStaged() {
    return FileUtils::getInstance()->folderExists(Utils::getSyncTempDir() + "/mmkv");
}

bool arePreferencesStaged() {
    const fs::path staging = stagingFolder();
    return !staging.empty() && keyValueFile::isWhole(staging / Settings::kFileName);
}

bool loadSpaces(const std::string& archive) {
    return DataSave::getInstance()->loadSyncData(archive) && areSpacesStaged();
}

bool commitSpaces() {
    DataSaveSpace* notes = DataSave::getInstance()->InsyncSpace();
    // A run that was killed after the swap has left the preferences to this one.
    if (!fs::exists(Utils::getSyncTempDir()))
        return notes->getBoolForKey(kCommitBegunKey);
    if (!areSpacesStaged() || !arePreferencesStaged() || !notes->setBoolForKey(kCommitBegunKey, true))
        return false;

    SQLiteManager::getInstance()->_closeDB();
    const bool swapped = DataSave::getInstance()->commitSyncData();
    SQLiteManager::getInstance()->initDefaultDB();
    return swapped;
}

SyncData savePreferences() {
    const fs::path folder = preferenceFolder();
    if (folder.empty() || !Settings::getInstance()->flushAndWait())
        return {};
    std::string archive = Utils::compress_folder_to_string(folder, kPreferenceFiles);
    return {!archive.empty(), std::move(archive)};
}

bool loadPreferences(const std::string& archive) {
    const fs::path staging = stagingFolder();
    if (staging.empty())
        return false;
    const bool staged = Utils::stageArchive(archive, staging) && arePreferencesStaged();
    if (staged)
        GorvanPlatform::wroteToUserDefaultFileSuccess();
    else
        GorvanPlatform::wroteToUserDefaultFileFailed();
    return staged;
}

bool commitPreferences() {
    if (!processAndroidSP())
        return false;
    GorvanPlatform::wroteToUserDefaultFileSuccess();
    for (const std::string& key : DataSave::getInstance()->syncConfig.insyncKVList)
        Settings::getInstance()->remove(key);
    return true;
}

bool failToMove(const char* what, const fs::path& path, const std::error_code& error) {
    std::ostringstream line;
    line << "【BaseDataSaver】" << what << ": " << path << " - " << error.message();
    log::error("%s", line.str().c_str());
    GorvanPlatform::wroteToUserDefaultFileFailed();
    return false;
}

} // namespace

BaseDataSaver::BaseDataSaver() {
    auto* manager = ProgressSyncManager::getInstance();
    manager->registerSaveCallback(kSpacesKey, saveSpaces);
    manager->registerLoadCallback(kSpacesKey, loadSpaces);
    manager->registerDownloadCommitCallback(kSpacesKey, commitSpaces);
    manager->registerSaveCallback(kPreferencesKey, savePreferences);
    manager->registerLoadCallback(kPreferencesKey, loadPreferences);
    manager->registerDownloadCommitCallback(kPreferencesKey, commitPreferences);
    manager->registerProgressSyncDelegate(kSpacesKey, std::make_unique<Preparations>());
}

bool processAndroidSP() {
    const fs::path staging = stagingFolder();
    if (!FileUtils::getInstance()->folderExists(staging) || !GorvanPlatform::prepareReloadUserDefault())
        return false;
    try {
        for (const fs::directory_entry& entry : fs::directory_iterator(staging)) {
            std::error_code error;
            // Over the live file in one step, so that there is one at every moment.
            if (entry.is_regular_file())
                fs::rename(entry, staging.parent_path() / entry.path().filename(), error);
            if (error)
                return failToMove("移动文件失败", entry, error);
        }
    } catch (const fs::filesystem_error& error) {
        return failToMove("迭代目录失败", staging, error.code());
    }
    return true;
}

} // namespace GorvanSDK
