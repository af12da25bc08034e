/*
 * Starts the save system and opens spaces on demand, keeping one map for synced spaces and one for
 * local ones. A space is created on its first request and then handed out from its map, while its
 * name is noted in the default space of its group.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"

#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"

namespace {

/// In a group's default space: the names of all its spaces that were ever opened.
constexpr const char* kSpaceNamesKey = "__vexeldata__all_space__";

} // namespace

void DataSave::_init() {
    MMKV::initializeMMKV(Utils::getRootDir());
    // Must come before any space opens: opening creates folders inside the sync folder, and a cut
    // commit is recognised by that folder being missing.
    undoCutCommit();
    _initializeDefaultSpaces();
    _startCleanDropedData();
    _oldDataConverted = InsyncSpace()->getBoolForKey(kConvertedKey);
    syncConfig = DataSyncConfig::read();
    tryConvertOldData(syncConfig, false);
    engine::FileUtils::getInstance()->setWritablePathHooks([this] { return redirectedPath(true); },
                                                           [this] { return redirectedPath(false); });
}

void DataSave::_initializeDefaultSpaces() {
    InsyncSpace()->addSearchPath(true);
    SyncSpace()->addSearchPath(true);
}

DataSaveSpace* DataSave::SyncSpace(const std::string& name, const std::string& cryptKey) {
    return name.empty() ? _tryInitSpace(kDefaultName, true, {}) : _tryInitSpace(name, true, cryptKey);
}

DataSaveSpace* DataSave::InsyncSpace(const std::string& name, const std::string& cryptKey) {
    return name.empty() ? _tryInitSpace(kDefaultName, false, {}) : _tryInitSpace(name, false, cryptKey);
}

DataSaveSpace* DataSave::_tryInitSpace(const std::string& name, bool sync, const std::string& cryptKey) {
    // The mutex has to be recursive, since `commitSyncData` holds it while it opens the default
    // spaces again through here.
    const std::lock_guard lock(_mutex);
    Spaces& spaces = sync ? _syncSpaces : _localSpaces;
    // A space that is already open keeps the key it was opened with; `cryptKey` counts only on
    // creation.
    if (const auto open = spaces.find(name); open != spaces.end())
        return open->second.get();

    DataSaveSpace* space =
        spaces.emplace(name, std::make_unique<DataSaveSpace>(name, cryptKey, sync)).first->second.get();
    // The default space must be opened first in its group, or `at` throws. When it is the one
    // being opened, it is in the map by now and registers itself.
    DataSaveSpace& registry = *spaces.at(kDefaultName);
    if (auto names = registry.getVectorForKey(kSpaceNamesKey); std::ranges::count(names, name) == 0) {
        names.push_back(name);
        registry.setVectorForKey(kSpaceNamesKey, names);
    }
    return space;
}

std::string DataSave::getSyncDir() {
    return Utils::getSyncDir();
}

std::string DataSave::redirectedPath(bool sync) const {
    return _oldDataConverted ? generateDocumentFilePath(sync, kDefaultName) : std::string();
}
