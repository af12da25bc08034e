/*
 * Connects two archives with the `ProgressSyncManager` by registering a save, a load and a commit
 * callback for each. All of that happens in the constructor, so the instance has to exist before a
 * sync or a commit runs. Saving is done here, and `stagedSave` does the rest.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/BaseDataSaver.h"

#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

using namespace engine;

namespace GorvanSDK {
namespace {

// Commits run in the order of these keys.
constexpr const char* kSpacesKey = "__gorvan_data_sync";
// The manager's map sorts by key and 'g' comes before 'u', so the spaces are committed first. The
// keys also name the archives inside a snapshot: under a changed key, the loader would miss those
// of older snapshots.
constexpr const char* kPreferencesKey = "__user_default_sync";

SyncData saveSpaces() {
    constexpr std::size_t kRoomForPreferences = 512 << 10;
    // 3145728 - 524288 leaves 2621440 bytes for the spaces.
    auto [success, archive] =
        DataSave::getInstance()->getSyncData(ProgressSyncManager::kMostBytes - kRoomForPreferences);
    return {success, std::move(archive)};
}

SyncData savePreferences() {
    const std::string folder = GorvanPlatform::getUserDefaultFilePath();
    if (!FileUtils::getInstance()->folderExists(folder) || !Settings::getInstance()->flushAndWait())
        return {};
    // Packed after the flush, to hold the latest settings. An empty archive fails the whole
    // upload.
    std::string archive = Utils::compress_folder_to_string(folder, {Settings::kFileName, "VexelPrefsFiles.xml"});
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
}

} // namespace GorvanSDK
