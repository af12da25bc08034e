#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

#include <sstream>

using namespace engine;

namespace QZHotUpdate {
namespace {

/// In the order of their age: the files of a later one hide those of an earlier one.
std::vector<std::string> contentFoldersOf(const LocalPatchInfo& patch) {
    if (patch.mainpath().empty())
        return {};
    std::vector folders{patch.mainpath()};
    folders.insert(folders.end(), patch.temppaths().begin(), patch.temppaths().end());
    return folders;
}

/// Tries every folder, also after a failure.
bool mergeDownloadFolders(const LocalPatchInfo& patch) {
    const auto fails = [&](const std::string& folder) { return !moveTempFilesToPatch(folder, patch.mainpath()); };
    return std::ranges::count_if(patch.temppaths(), fails) == 0;
}

bool removeFolders(const auto& folders) {
    const auto fails = [](const std::string& folder) { return !FileUtils::getInstance()->removeFolder(folder); };
    return std::ranges::count_if(folders, fails) == 0;
}

void addFileSearchPath(const std::string& path) {
    auto* files = FileUtils::getInstance();
    if (std::ranges::count(files->getSearchPaths(), path + '/') == 0)
        files->addSearchPath(path, true);
}

void removeFileSearchPath(const std::string& path) {
    FileUtils::getInstance()->removeSearchPath(path);
}

/// The number at the start of the text, if there is one that the type can hold.
template <class Number>
std::optional<Number> leadingNumber(const std::string& text) {
    Number number{};
    return (std::istringstream(text) >> number) ? std::optional(number) : std::nullopt;
}

/// An unknown type, or a value that does not suit its type, writes nothing.
void write(const LocalKeyValuePairs& pair) {
    auto* settings = Settings::getInstance();
    const std::string& value = pair.value();
    if (pair.type() == "int") {
        if (const auto number = leadingNumber<int>(value))
            settings->setInt(pair.key(), *number);
    } else if (pair.type() == "float") {
        if (const auto number = leadingNumber<float>(value))
            settings->setFloat(pair.key(), *number);
    } else if (pair.type() == "bool") {
        if (value == "true" || value == "false")
            settings->setBool(pair.key(), value == "true");
    } else if (pair.type() == "string") {
        settings->setString(pair.key(), value);
    }
}

} // namespace

void HotUpdateController::_syncHotUpdatePatchs() {
    const auto held = DataSave::holdSyncedFiles();
    _organizeLocalPatch();
    if (_run->stage() == Error)
        return;
    _cleanPatch();
    _run->set_stage(SyncComplete);
}

void HotUpdateController::_organizeLocalPatch() {
    for (LocalPatchInfo& patch : *_local->mutable_patches()) {
        if (patch.version() == 0)
            continue;
        if (!mergeDownloadFolders(patch) || !removeFolders(patch.needdeletetemppaths()))
            return _setErrorState("整理本地补丁失败: " + patch.mainpath());
        patch.clear_temppaths();
        patch.clear_needdeletetemppaths();
        _storeState();
    }
}

void HotUpdateController::_cleanPatch() {
    _run->set_stage(Syncing);
    for (const LocalPatchInfo& patch : _local->patches()) {
        if (patch.version() == 0) {
            removeFolders(contentFoldersOf(patch));
            removeFolders(patch.needdeletetemppaths());
        }
    }
}

// Half a download waits for the next run, until a reply no longer names its version.
void HotUpdateController::removeAbandoned() const {
    const auto held = DataSave::holdSyncedFiles();
    std::set<std::string> kept{_folder + kDataStateFile, _folder + kLocalStateFile};
    for (const LocalPatchInfo& patch : _local->patches())
        std::ranges::copy(contentFoldersOf(patch), std::inserter(kept, kept.end()));
    for (const PatchUpdateInfo& patch : _run->patches())
        kept.insert(patch.patchfoldername());
    keepOnly(_folder, kept);
}

bool HotUpdateController::_applyLocalPatchSync() {
    applyLocalPatch(*_local);
    return markApplied();
}

bool HotUpdateController::_applyLocalPatch() {
    postToMainThread([state = *_local] { applyLocalPatch(state); });
    return markApplied();
}

bool HotUpdateController::markApplied() {
    const bool anyIsNew = !std::ranges::all_of(_local->kvinfos(), &KVInfo::applied);
    for (KVInfo& set : *_local->mutable_kvinfos())
        set.set_applied(true);
    _run->set_stage(anyIsNew ? ApplyLocalPatchComplete : HotUpdateComplete);
    _onStateChanged();
    return anyIsNew;
}

void HotUpdateController::applyLocalPatch(const LocalState& state) {
    updateSearchPaths(state);
    applyKVInfos(state);
}

void HotUpdateController::updateSearchPaths(const LocalState& state) {
    for (const LocalPatchInfo& patch : state.patches()) {
        std::ranges::for_each(contentFoldersOf(patch), patch.version() != 0 ? addFileSearchPath : removeFileSearchPath);
        std::ranges::for_each(patch.needdeletetemppaths(), removeFileSearchPath);
    }
}

void HotUpdateController::applyKVInfos(const LocalState& state) {
    for (const KVInfo& set : state.kvinfos()) {
        if (!set.applied())
            std::ranges::for_each(set.kvpairs(), write);
    }
}

} // namespace QZHotUpdate
