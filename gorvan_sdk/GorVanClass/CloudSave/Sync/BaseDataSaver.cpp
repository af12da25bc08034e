#include "gorvan_sdk/GorVanClass/CloudSave/Sync/BaseDataSaver.h"

#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

using namespace engine;

namespace GorvanSDK {
namespace {

// Commits run in the order of these keys.
constexpr const char* kSpacesKey = "__gorvan_data_sync";
constexpr const char* kPreferencesKey = "__user_default_sync";

const std::set<std::string> kPreferenceFiles = {Settings::kFileName, "VexelPrefsFiles.xml"};

/// Empties the database's log into its file. That file then rests for a thousand pages of changes, and the log only
/// grows, so a worker may copy the two while the game goes on writing.
void settleDatabase() {
    SQLiteManager::getInstance()->execute("PRAGMA wal_checkpoint(TRUNCATE)");
}

struct DatabaseSettler : ProgressSyncDelegate {
    void onUploadStart() override { settleDatabase(); }
};

SyncData saveSpaces() {
    if (isMainThread()) // Only the size is asked for, so no upload has started.
        settleDatabase();
    constexpr std::size_t kRoomForPreferences = 512 << 10;
    auto [success, archive] =
        DataSave::getInstance()->getSyncData(ProgressSyncManager::kMostBytes - kRoomForPreferences);
    return {success, std::move(archive)};
}

SyncData savePreferences() {
    const std::string folder = GorvanPlatform::getUserDefaultFilePath();
    if (!FileUtils::getInstance()->folderExists(folder) || !Settings::getInstance()->flushAndWait())
        return {};
    std::string archive = Utils::compress_folder_to_string(folder, kPreferenceFiles);
    return {!archive.empty(), std::move(archive)};
}

} // namespace

BaseDataSaver::BaseDataSaver() {
    auto* manager = ProgressSyncManager::getInstance();
    manager->registerSaveCallback(kSpacesKey, saveSpaces);
    manager->registerLoadCallback(kSpacesKey, stagedSave::stageSpaces);
    manager->registerDownloadCommitCallback(kSpacesKey, stagedSave::commitSpaces);
    manager->registerSaveCallback(kPreferencesKey, savePreferences);
    manager->registerLoadCallback(kPreferencesKey, stagedSave::stagePreferences);
    manager->registerDownloadCommitCallback(kPreferencesKey, stagedSave::commitPreferences);
    manager->registerProgressSyncDelegate(kSpacesKey, std::make_unique<DatabaseSettler>());
}

} // namespace GorvanSDK
