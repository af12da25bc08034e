#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

#include <fmt/core.h>

using namespace engine;

namespace QZHotUpdate {
namespace {

constexpr char kCommitFailed[] = "资源提交失败: ";

bool hasSafeNames(const AssetCommitState& asset) {
    const std::string& path = asset.assetrelativepath();
    return path.starts_with('/') && isSafeName(path.substr(1)) &&
           (asset.operation() != Add || isSafeName(asset.assetid()));
}

/// The full paths of the new files. What else was fetched would join the patch under the name of its download.
std::set<std::string> placesOf(const PatchUpdateInfo& patch) {
    std::set<std::string> places;
    for (const AssetCommitState& asset : patch.assets()) {
        if (asset.operation() == Add)
            places.insert(patch.patchfoldername() + asset.assetrelativepath());
    }
    return places;
}

} // namespace

void HotUpdateController::_commitResources() {
    const auto held = DataSave::holdSyncedFiles();
    for (PatchUpdateInfo& patch : *_run->mutable_patches()) {
        if (patch.commitstage() != PATCH_COMMITED)
            _commitPatch(patch);
    }
    // A patch that the end of the process has cut short is repeated by the next start, and its values with it.
    if (Worker::isEnding())
        return;
    for (const KVInfo& set : _run->kvinfos()) {
        if (!set.applied())
            _commitKVUpdate(set);
    }
    // Also after a failed operation, whose message stays.
    _run->set_stage(CommitComplete);
    _onStateChanged();
}

void HotUpdateController::_commitPatch(PatchUpdateInfo& patch) {
    LocalPatchInfo* localPatch = findLocalPatch(patch.patchname());
    if (!localPatch || localPatch->mainpath().empty())
        localPatch = _createLocalPatchWithDownloadPatch(patch);
    if (!localPatch) {
        patch.set_commitstage(PATCH_COMMIT_ERROR);
        return _setErrorState("创建本地补丁失败: " + patch.patchname());
    }

    std::map<std::string, int> uses;
    for (const AssetCommitState& asset : patch.assets())
        ++uses[asset.assetid()];
    for (AssetCommitState& asset : *patch.mutable_assets()) {
        if (Worker::isEnding())
            return;
        _commitAsset(asset, patch.patchfoldername(), *localPatch, --uses[asset.assetid()]);
        _onStateChanged();
    }
    keepOnly(patch.patchfoldername(), placesOf(patch));
    patch.set_commitstage(PATCH_COMMITED);
    localPatch->add_temppaths(patch.patchfoldername());
    localPatch->set_version(patch.toversion());
    _onStateChanged();
}

LocalPatchInfo* HotUpdateController::findLocalPatch(const std::string& patchName) {
    for (LocalPatchInfo& patch : *_local->mutable_patches()) {
        if (patch.patchname() == patchName)
            return &patch;
    }
    return nullptr;
}

// An earlier failure has left an entry without a folder; that one is completed.
LocalPatchInfo* HotUpdateController::_createLocalPatchWithDownloadPatch(const PatchUpdateInfo& patch) {
    LocalPatchInfo* localPatch = findLocalPatch(patch.patchname());
    if (!localPatch) {
        localPatch = _local->add_patches();
        localPatch->set_patchname(patch.patchname());
    }
    const std::string mainPath = _folder + '/' + patch.patchname();
    if (!FileUtils::getInstance()->createFolder(mainPath))
        return nullptr;
    localPatch->set_mainpath(mainPath);
    return localPatch;
}

void HotUpdateController::_commitAsset(AssetCommitState& asset, const std::string& folder, LocalPatchInfo& localPatch,
                                       int remaining) {
    if (asset.stage() == ASSET_COMITED)
        return;
    if (!hasSafeNames(asset))
        failAsset(asset, kCommitFailed);
    else if (asset.operation() == Add)
        _commitAddOperation(asset, folder, remaining);
    else if (asset.operation() == Remove)
        _commitRemoveOperation(asset, localPatch);
}

void HotUpdateController::_commitAddOperation(AssetCommitState& asset, const std::string& folder, int remaining) {
    const auto* files = FileUtils::getInstance();
    const std::string source = folder + '/' + asset.assetid();
    const std::string destination = folder + asset.assetrelativepath();
    if (files->fileExists(destination))
        return;
    if (!files->fileExists(source))
        return failAsset(asset, "Commit错误:下载资源不存在: ");
    if (asset.stage() != ASSET_WAIT_COMMIT)
        return;
    ensureDirectoryExists(destination);
    if (remaining > 0 ? copyFile(source, destination) : files->rename(source, destination))
        asset.set_stage(ASSET_COMITED);
    else
        failAsset(asset, kCommitFailed);
}

void HotUpdateController::_commitRemoveOperation(AssetCommitState& asset, LocalPatchInfo& localPatch) {
    const auto* files = FileUtils::getInstance();
    const std::string path = localPatch.mainpath() + asset.assetrelativepath();
    if (!files->fileExists(path))
        return;
    std::string deleteFolder;
    if (!_createDeleteFolder(localPatch.patchname(), static_cast<int>(localPatch.version()), deleteFolder))
        return failAsset(asset, "创建删除文件夹失败: ");
    // Stored first, so that no file can end up in a folder that nobody knows of.
    localPatch.add_needdeletetemppaths(deleteFolder);
    _onStateChanged();

    const std::string target = deleteFolder + asset.assetrelativepath();
    ensureDirectoryExists(target);
    if (files->rename(path, target))
        asset.set_stage(ASSET_COMITED);
    else
        failAsset(asset, kCommitFailed);
}

bool HotUpdateController::_createDeleteFolder(const std::string& patchName, int version, std::string& folder) const {
    folder = fmt::format("{}/{}{}{}_delete", _folder, patchName, kVersionMark, version);
    if (!FileUtils::getInstance()->createFolder(folder))
        folder.clear();
    return !folder.empty();
}

void HotUpdateController::failAsset(AssetCommitState& asset, const std::string& reason) {
    asset.set_stage(ASSET_COMMIT_ERROR);
    _setErrorState(reason + asset.assetrelativepath());
}

void HotUpdateController::_commitKVUpdate(const KVInfo& set) {
    if (std::ranges::count(_local->kvinfos(), set.id(), &KVInfo::id) == 0)
        *_local->add_kvinfos() = set;
}

} // namespace QZHotUpdate
