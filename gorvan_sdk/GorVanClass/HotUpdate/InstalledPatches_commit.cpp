#include "engine/base/Worker.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/InstalledPatches.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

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

/// Whether the names are at fault, and not the disk: a file has the name of a folder, or one is too long.
bool isForGood(const std::error_code& error) {
    using enum std::errc;
    constexpr std::errc kFaultsOfNames[] = {not_a_directory,     is_a_directory,    file_exists,
                                            directory_not_empty, filename_too_long, illegal_byte_sequence};
    return std::ranges::any_of(kFaultsOfNames, [&](std::errc fault) { return error == fault; });
}

} // namespace

void InstalledPatches::_commitPatch(PatchUpdateInfo& patch) {
    LocalPatchInfo* localPatch = _createLocalPatchWithDownloadPatch(patch);
    if (!localPatch) {
        patch.set_commitstage(PATCH_COMMIT_ERROR);
        return _owner.fail("创建本地补丁失败: " + patch.patchname());
    }

    std::map<std::string, int> uses;
    for (const AssetCommitState& asset : patch.assets())
        ++uses[asset.assetid()];
    for (AssetCommitState& asset : *patch.mutable_assets()) {
        if (Worker::isEnding())
            return;
        const bool isDone = _commitAsset(asset, patch.patchfoldername(), *localPatch, --uses[asset.assetid()]);
        tellOfChange();
        if (!isDone) {
            patch.set_commitstage(PATCH_COMMIT_ERROR);
            undoCutCommit(*localPatch);
            return;
        }
    }
    removeAllBut(placesOf(patch), patch.patchfoldername());
    const bool replacesItself = localPatch->version() == patch.toversion();
    patch.set_commitstage(PATCH_COMMITED);
    localPatch->add_temppaths(patch.patchfoldername());
    localPatch->set_version(patch.toversion());
    tellOfChange();
    // Its delete folder would pass for that of a commit that did not end.
    if (replacesItself)
        FileUtils::getInstance()->removeFolder(deleteFolderOf(*localPatch));
}

// The folder may be missing: it goes with a patch that is taken back, and an earlier failure has made none.
LocalPatchInfo* InstalledPatches::_createLocalPatchWithDownloadPatch(const PatchUpdateInfo& patch) {
    LocalPatchInfo* localPatch = findLocalPatch(patch.patchname());
    if (!localPatch) {
        localPatch = _state.add_patches();
        localPatch->set_patchname(patch.patchname());
    }
    const std::string mainPath = _folder + '/' + patch.patchname();
    if (!FileUtils::getInstance()->createFolder(mainPath))
        return nullptr;
    localPatch->set_mainpath(mainPath);
    return localPatch;
}

bool InstalledPatches::_commitAsset(AssetCommitState& asset, const std::string& folder, LocalPatchInfo& localPatch,
                                    int remaining) {
    if (asset.stage() == ASSET_COMITED)
        return true;
    if (!hasSafeNames(asset))
        failAsset(asset, kCommitFailed);
    else if (asset.operation() == Add)
        return _commitAddOperation(asset, folder, remaining);
    else if (asset.operation() == Remove)
        return _commitRemoveOperation(asset, localPatch);
    return true;
}

bool InstalledPatches::_commitAddOperation(AssetCommitState& asset, const std::string& folder, int remaining) {
    const auto* files = FileUtils::getInstance();
    const std::string source = folder + '/' + asset.assetid();
    const std::string destination = folder + asset.assetrelativepath();
    if (files->fileExists(destination))
        return true;
    if (!files->fileExists(source)) {
        failAsset(asset, "Commit错误:下载资源不存在: ");
        return true;
    }
    return conclude(asset, remaining > 0 ? copyWhole(source, destination) : moveFile(source, destination));
}

bool InstalledPatches::_commitRemoveOperation(AssetCommitState& asset, LocalPatchInfo& localPatch) {
    const auto* files = FileUtils::getInstance();
    const std::string path = localPatch.mainpath() + asset.assetrelativepath();
    if (!files->fileExists(path))
        return true;
    const std::string deleteFolder = deleteFolderOf(localPatch);
    if (!files->createFolder(deleteFolder)) {
        failAsset(asset, "创建删除文件夹失败: ");
        return false;
    }
    localPatch.add_needdeletetemppaths(deleteFolder);
    tellOfChange();
    return conclude(asset, moveFile(path, deleteFolder + asset.assetrelativepath()));
}

bool InstalledPatches::conclude(AssetCommitState& asset, const std::error_code& error) {
    if (error)
        failAsset(asset, kCommitFailed);
    else
        asset.set_stage(ASSET_COMITED);
    return !error || isForGood(error);
}

void InstalledPatches::failAsset(AssetCommitState& asset, const std::string& reason) {
    asset.set_stage(ASSET_COMMIT_ERROR);
    _owner.fail(reason + asset.assetrelativepath());
}

void InstalledPatches::tellOfChange() const {
    _owner.store();
    _owner.tellObservers();
}

} // namespace QZHotUpdate
