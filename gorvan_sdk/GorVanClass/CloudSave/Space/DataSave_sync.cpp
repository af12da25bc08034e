/*
 * Packs the sync folder into an archive and puts a downloaded one in its place. A download is
 * first unpacked into a temporary folder; a commit then renames the sync folder to the dropped one
 * and the temporary folder to the sync one. The dropped folder is the way back until the second
 * rename has succeeded, after which a background worker deletes it.
 */
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/PackedDatabase.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

#include <cstring>

using namespace engine;
using namespace Utils;

namespace {

const FileUtils& files() {
    return *FileUtils::getInstance();
}

bool moveFolder(const std::string& from, const std::string& to) {
    if (files().rename(from, to))
        return true;
    log::error("Cannot rename %s to %s: %s", from.c_str(), to.c_str(), std::strerror(errno));
    return false;
}

void takeDropedBack() {
    constexpr int kAttempts = 3;
    for (int attempt = 0; attempt < kAttempts; ++attempt)
        if (moveFolder(getDropedDir(), getSyncDir()))
            return;
}

bool swapFolders() {
    if (!moveFolder(getSyncDir(), getDropedDir()))
        return false;
    if (moveFolder(getSyncTempDir(), getSyncDir()))
        return true;
    takeDropedBack();
    return false;
}

/// One that cannot be read goes as its files stand.
void putDatabase(gorvan::archive::Entries& entries, const std::string& name, std::string bytes) {
    if (bytes.empty())
        return;
    entries[name] = std::move(bytes);
    // These are SQLite's side files. They belong to the database file as it lay in the folder, not
    // to the bytes that have just replaced it.
    for (const char* ending : {"-wal", "-shm"})
        entries.erase(name + ending);
}

} // namespace

std::unique_lock<std::recursive_mutex> DataSave::holdSyncedFiles() {
    static std::recursive_mutex mutex;
    return std::unique_lock(mutex);
}

std::pair<bool, std::string> DataSave::getSyncData(std::size_t room) {
    auto held = holdSyncedFiles();
    {
        const std::lock_guard lock(_mutex);
        // Flushes the stores, so that the files read below hold the latest values.
        for (const auto& [name, space] : _syncSpaces)
            space->getMMKV()->sync();
    }
    if (!_oldDataConverted)
        return {};
    auto entries = gorvan::archive::readFolder(getSyncDir());
    PackedDatabase database(generateDocumentFilePath(true, kDefaultName) + "/database.db");
    // The folder's contents are in memory now, so others need not wait while the packing repeats.
    held.unlock();

    std::optional<std::string> archive;
    const std::string documents = "document/" + std::string(kDefaultName) + '/';
    const auto isPatch = [&](const auto& entry) { return entry.first.starts_with(documents + "qz_hot_update/"); };
    // Each round packs again after giving something up: first all patches at once, then one
    // history at a time. With room for 1000 bytes, 1500 may shrink to 1200 without patches and to
    // 950 without the oldest history. When nothing is left to give up, the archive is returned
    // even if it is still too large.
    do {
        if (entries)
            putDatabase(*entries, documents + "database.db", database.bytes());
        archive = entries ? gorvan::archive::pack(*entries) : std::nullopt;
    } while (archive && archive->size() > room && (std::erase_if(*entries, isPatch) > 0 || database.forgetOldest()));
    return {archive.has_value(), std::move(archive).value_or("")};
}

bool DataSave::loadSyncData(const std::string& archive) {
    removeDropedData();
    return stageArchive(archive, getSyncTempDir());
}

bool DataSave::commitSyncData() {
    if (!files().folderExists(getSyncTempDir()))
        return false;
    // Frees the name for the first rename, and waits for the cleaner before any lock is taken.
    removeDropedData();

    // Taken before `_mutex`, as in `getSyncData`; the opposite order in one of them could deadlock
    // the two.
    const auto held = holdSyncedFiles();
    const std::lock_guard lock(_mutex);
    // The stores keep their files mapped, so they must let go before the folder moves.
    for (const auto& [name, space] : _syncSpaces)
        space->getMMKV()->close();
    if (!swapFolders()) {
        for (const auto& [name, space] : _syncSpaces)
            space->openStore();
        return false;
    }
    // Destroys the space objects, so pointers from `SyncSpace` end here. The default space opens
    // again at once because the others register in it.
    _syncSpaces.clear();
    _initializeDefaultSpaces();
    _startCleanDropedData();
    return true;
}

/// The last run ended between a commit's two renames. The commit is still waiting, and runs again.
void DataSave::undoCutCommit() {
    // If both folders exist, the commit had finished, and the dropped one is only left for the
    // cleaner.
    if (!files().folderExists(getSyncDir()) && files().folderExists(getDropedDir()))
        takeDropedBack();
}

void DataSave::_startCleanDropedData() {
    if (files().folderExists(getDropedDir()))
        _cleaner.post([folder = getDropedDir()] { files().removeFolder(folder); });
}

/// A cleaner that came late would delete what the next commit puts aside, and may have to take back.
void DataSave::removeDropedData() {
    _cleaner.waitUntilIdle();
    files().removeFolder(getDropedDir());
}
