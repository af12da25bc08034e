#pragma once

#include "engine/base/Worker.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSaveSpace.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSyncConfig.h"

#include <unordered_map>

/// Keeps the save spaces: the synced ones, whose folder travels to the cloud as one archive, and the local ones.
///
/// Its first use moves the files of earlier versions into the spaces, and from then on the engine's writable path is
/// the folder of the default synced space. So it must be the first to touch a save.
class DataSave : public gorvan::Singleton<DataSave> {
public:
    /// Opened on first use; without a name, the default one. Ask anew each time: a commit ends the synced spaces.
    DataSaveSpace* SyncSpace(const std::string& name = {}, const std::string& cryptKey = {});
    DataSaveSpace* InsyncSpace(const std::string& name = {}, const std::string& cryptKey = {});
    /// For moving synced files that only make sense together: no archive is packed while somebody holds this.
    static std::unique_lock<std::recursive_mutex> holdSyncedFiles();

    /// Success, and the archive of the sync folder. It fails until the old data have been converted. Where there is not
    /// room for so many bytes, patches stay out, which come again, and then the oldest of the histories.
    std::pair<bool, std::string> getSyncData(std::size_t room = SIZE_MAX);
    /// Unpacks such an archive beside the sync folder, where it waits.
    bool loadSyncData(const std::string& archive);
    /// Makes what waits the sync folder. After a failure, everything is as it was.
    bool commitSyncData();

    /// Does nothing once a conversion has succeeded in this run, even when forced.
    void tryConvertOldData(const DataSyncConfig& config, bool force);

    DataSyncConfig syncConfig;

    // For callers outside this repository.
    static std::string getSyncDir();
    // An old value goes to the default space of the group that it belongs to.
    bool convertKVInt(const std::string& key, int value) { return spaceFor(key)->setIntegerForKey(key, value); }
    bool convertKVBool(const std::string& key, bool value) { return spaceFor(key)->setBoolForKey(key, value); }
    bool convertKVFloat(const std::string& key, float value) { return spaceFor(key)->setFloatForKey(key, value); }
    bool convertKVDouble(const std::string& key, double value) { return spaceFor(key)->setDoubleForKey(key, value); }
    bool convertKVString(const std::string& key, const std::string& value) {
        return spaceFor(key)->setStringForKey(key, value);
    }

private:
    using Spaces = std::unordered_map<std::string, std::unique_ptr<DataSaveSpace>>;

    static constexpr const char* kDefaultName = "vexel_data_default";
    static constexpr const char* kConvertedKey = "old_data_converted";

    void _init() override;
    void _initializeDefaultSpaces();
    DataSaveSpace* _tryInitSpace(const std::string& name, bool sync, const std::string& cryptKey);
    /// Empty, which the engine takes for its native folder, until the conversion.
    std::string redirectedPath(bool sync) const;

    static void undoCutCommit();
    void _startCleanDropedData();
    void removeDropedData();

    void _convertOldData(const DataSyncConfig& config);
    void _convertOldFileData(const DataSyncConfig& config);
    bool _checkOldKVNoNeedSync(const std::string& key) const;
    DataSaveSpace* spaceFor(const std::string& oldKey);

    std::recursive_mutex _mutex; ///< Of the two maps, which uploads and downloads use on their own threads.
    Spaces _syncSpaces;
    Spaces _localSpaces;
    engine::Worker _cleaner;

    std::atomic<bool> _oldDataConverted = false;
    std::atomic<bool> _convertingOldData = false;
    /// The old keys that stay local, by name and by regular expression.
    std::unordered_set<std::string> _noSyncKeys;
    std::vector<std::string> _noSyncKeyPatterns;
};
