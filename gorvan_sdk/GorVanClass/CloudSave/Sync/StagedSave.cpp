#include "gorvan_sdk/GorVanClass/CloudSave/Sync/StagedSave.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/KeyValueFile.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"

#include <filesystem>
#include <sstream>
#include <utility>

using namespace engine;
namespace fs = std::filesystem;

namespace GorvanSDK {
namespace {

constexpr const char* kModeSpace = "progress_sync";
constexpr const char* kModeKey = "AutoSaveSnapshot";
constexpr const char* kSealedKey = "SyncSealed";
/// Set by versions that did not seal, when the commit of the latest download began.
constexpr const char* kCommitBegunKey = "SyncCommitBegun";

DataSaveSpace& notes(const std::string& name = {}) {
    return *DataSave::getInstance()->InsyncSpace(name);
}

const FileUtils& files() {
    return *FileUtils::getInstance();
}

/// Empty when there is no preference folder.
fs::path preferenceStaging() {
    const std::string folder = GorvanPlatform::getUserDefaultFilePath();
    return files().folderExists(folder) ? fs::path(folder) / "temp" : "";
}

// A sound archive may still hold something else, and a power cut may have emptied files since they were unpacked. So
// these two are asked after the download and again before the commit.

bool areSpacesStaged() {
    return files().folderExists(Utils::getSyncTempDir() + "/mmkv");
}

bool arePreferencesStaged() {
    const fs::path staging = preferenceStaging();
    return !staging.empty() && keyValueFile::isWhole(staging / Settings::kFileName);
}

bool isSealed() {
    bool isMarked = false;
    const bool sealed = notes().getBoolForKey(kSealedKey, false, &isMarked);
    return isMarked ? sealed : notes().getBoolForKey(kCommitBegunKey) || (areSpacesStaged() && arePreferencesStaged());
}

/// The Java side has let the commit of the spaces replace the preference files too.
bool preferencesAreReleased = false;

void tellPreferences(bool written) {
    if (written)
        GorvanPlatform::wroteToUserDefaultFileSuccess();
    else
        GorvanPlatform::wroteToUserDefaultFileFailed();
}

bool failToMove(const char* what, const fs::path& path, const std::error_code& error) {
    std::ostringstream line;
    line << "【BaseDataSaver】" << what << ": " << path << " - " << error.message();
    log::error("%s", line.str().c_str());
    tellPreferences(false);
    return false;
}

bool movePreferences() {
    const fs::path staging = preferenceStaging();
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

} // namespace

bool setCommitMode(SyncDownloadCommitType mode) {
    return notes(kModeSpace).setIntegerForKey(kModeKey, static_cast<int>(mode));
}

SyncDownloadCommitType getWaitCommitMode() {
    return static_cast<SyncDownloadCommitType>(notes(kModeSpace).getIntegerForKey(kModeKey));
}

bool processAndroidSP() {
    return files().folderExists(preferenceStaging()) && GorvanPlatform::prepareReloadUserDefault() && movePreferences();
}

bool stagedSave::drop() {
    // Without the preferences nothing is committed, even where the notes cannot be written.
    files().removeFolder(preferenceStaging());
    files().removeFolder(Utils::getSyncTempDir());
    return notes().setBoolForKey(kSealedKey, false) && setCommitMode(SyncDownloadCommitType::None);
}

bool stagedSave::stageSpaces(const std::string& archive) {
    return DataSave::getInstance()->loadSyncData(archive) && areSpacesStaged();
}

bool stagedSave::stagePreferences(const std::string& archive) {
    const fs::path staging = preferenceStaging();
    if (staging.empty())
        return false;
    const bool staged = Utils::stageArchive(archive, staging) && arePreferencesStaged();
    tellPreferences(staged);
    return staged;
}

bool stagedSave::seal(SyncDownloadCommitType type) {
    return notes().setBoolForKey(kSealedKey, areSpacesStaged() && arePreferencesStaged()) &&
           (type == SyncDownloadCommitType::AtOnce || setCommitMode(type));
}

bool stagedSave::isHalfCommitted() {
    return isSealed() && !fs::exists(Utils::getSyncTempDir()) && arePreferencesStaged();
}

bool stagedSave::commitSpaces() {
    if (!isSealed())
        return false;
    // A run that was killed after the swap has left the preferences to this one.
    if (!fs::exists(Utils::getSyncTempDir()))
        return true;
    if (!areSpacesStaged() || !arePreferencesStaged() || !GorvanPlatform::prepareReloadUserDefault())
        return false;

    SQLiteManager::getInstance()->_closeDB();
    const bool swapped = DataSave::getInstance()->commitSyncData();
    SQLiteManager::getInstance()->initDefaultDB();
    if (!swapped)
        tellPreferences(false);
    return preferencesAreReleased = swapped;
}

bool stagedSave::commitPreferences() {
    if (!(std::exchange(preferencesAreReleased, false) ? movePreferences() : processAndroidSP()))
        return false;
    tellPreferences(true);
    for (const std::string& key : DataSave::getInstance()->syncConfig.insyncKVList)
        Settings::getInstance()->remove(key);
    return true;
}

} // namespace GorvanSDK
