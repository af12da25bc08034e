#include "gorvan_sdk/GorVanClass/HotUpdate/InstalledPatches.h"

#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

#include <fmt/core.h>

using namespace engine;

namespace QZHotUpdate {
namespace {

using Paths = google::protobuf::RepeatedPtrField<std::string>;

/// Keeps only the endings, such as "___7_delete".
void placeBeside(const std::string& mainPath, Paths& paths) {
    Paths placed;
    for (const std::string& path : paths) {
        const std::string ending = path.substr(std::min(path.rfind(kVersionMark), path.size()));
        if (!mainPath.empty() && isSafeName(ending))
            placed.Add(mainPath + ending);
    }
    paths = std::move(placed);
}

void relocate(LocalPatchInfo& patch, const std::string& folder) {
    const bool hasFolder = !patch.mainpath().empty() && isPatchName(patch.patchname());
    patch.set_mainpath(hasFolder ? folder + '/' + patch.patchname() : "");
    if (!hasFolder)
        patch.set_version(0);
    placeBeside(patch.mainpath(), *patch.mutable_temppaths());
    placeBeside(patch.mainpath(), *patch.mutable_needdeletetemppaths());
}

/// In the order of their age: the files of a later one hide those of an earlier one.
std::vector<std::string> contentFoldersOf(const LocalPatchInfo& patch) {
    if (patch.mainpath().empty())
        return {};
    std::vector folders{patch.mainpath()};
    folders.insert(folders.end(), patch.temppaths().begin(), patch.temppaths().end());
    return folders;
}

} // namespace

void InstalledPatches::setFolder(const std::string& folder) {
    _folder = folder;
    for (LocalPatchInfo& patch : *_state.mutable_patches())
        relocate(patch, folder);
    for (const LocalPatchInfo& patch : _state.patches())
        undoCutCommit(patch);
}

LocalPatchInfo* InstalledPatches::findLocalPatch(const std::string& patchName) {
    auto& patches = *_state.mutable_patches();
    const auto found = std::ranges::find(patches, patchName, &LocalPatchInfo::patchname);
    return found == patches.end() ? nullptr : &*found;
}

std::vector<std::string> searchPathsOf(const LocalState& state) {
    std::vector<std::string> paths;
    for (const LocalPatchInfo& patch : state.patches()) {
        if (patch.version() != 0)
            std::ranges::copy(contentFoldersOf(patch), std::back_inserter(paths));
    }
    std::ranges::reverse(paths);
    return paths;
}

/// What was taken out of the version that still holds returns: that commit did not come to its end.
bool InstalledPatches::undoCutCommit(const LocalPatchInfo& patch) const {
    return patch.version() == 0 || merge(deleteFolderOf(patch), patch);
}

std::set<std::string> InstalledPatches::foldersInUse() const {
    const auto paths = searchPathsOf(_state);
    return {paths.begin(), paths.end()};
}

std::string InstalledPatches::deleteFolderOf(const LocalPatchInfo& patch) const {
    return fmt::format("{}/{}{}{}_delete", _folder, patch.patchname(), kVersionMark, static_cast<int>(patch.version()));
}

// One patch may have its folder within that of another: "ui/skin" in "ui".
bool InstalledPatches::merge(const std::string& folder, const LocalPatchInfo& patch) const {
    return moveTempFilesToPatch(folder, patch.mainpath(), foldersInUse());
}

bool InstalledPatches::_organizeLocalPatch() {
    const auto untidy = [this](const LocalPatchInfo& patch) { return !isTidy(patch); };
    if (std::ranges::none_of(_state.patches(), untidy))
        return true;
    // First of all, since the next start must not find an older state than its folders are in.
    if (!_owner.store()) {
        _owner.fail("整理本地补丁失败: " + _folder);
        return false;
    }
    for (LocalPatchInfo& patch : *_state.mutable_patches()) {
        if (patch.version() == 0 || isTidy(patch))
            continue;
        if (!tidy(patch)) {
            _owner.fail("整理本地补丁失败: " + patch.mainpath());
            return false;
        }
        patch.clear_temppaths();
        patch.clear_needdeletetemppaths();
        _owner.store();
    }
    return true;
}

bool InstalledPatches::isTidy(const LocalPatchInfo& patch) const {
    return patch.temppaths().empty() && patch.needdeletetemppaths().empty() &&
           !FileUtils::getInstance()->folderExists(deleteFolderOf(patch));
}

/// Goes through all folders, also after a failure.
bool InstalledPatches::tidy(const LocalPatchInfo& patch) const {
    bool succeeded = undoCutCommit(patch);
    for (const std::string& folder : patch.temppaths())
        succeeded &= merge(folder, patch);
    for (const std::string& folder : patch.needdeletetemppaths())
        succeeded &= FileUtils::getInstance()->removeFolder(folder);
    return succeeded;
}

void InstalledPatches::_cleanPatch() {
    for (LocalPatchInfo& patch : *_state.mutable_patches()) {
        if (patch.version() != 0)
            continue;
        for (const std::string& folder : contentFoldersOf(patch))
            removeAllBut(foldersInUse(), folder);
        for (const std::string& folder : patch.needdeletetemppaths())
            removeAllBut(foldersInUse(), folder);
        patch.clear_temppaths();
        patch.clear_needdeletetemppaths();
    }
}

// Half a download waits for the next run, until a reply no longer names its version.
void InstalledPatches::removeAbandoned(const std::set<std::string>& downloadFolders) const {
    std::set<std::string> kept = foldersInUse();
    kept.insert({_folder + kDataStateFile, _folder + kLocalStateFile});
    kept.insert(downloadFolders.begin(), downloadFolders.end());
    removeAllBut(kept, _folder);
}

} // namespace QZHotUpdate
