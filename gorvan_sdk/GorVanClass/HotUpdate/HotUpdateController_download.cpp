#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

using namespace engine;

namespace QZHotUpdate {
namespace {

/// Goes on where an earlier run has left the file. What has come stays, unless the whole turns out wrong.
bool downloadFile(AssetDownloadState& download, const std::string& folder) {
    const auto* files = FileUtils::getInstance();
    const auto fail = [&] {
        download.set_stage(ASSET_DOWNLOAD_ERROR);
        return false;
    };
    if (!isSafeName(download.fileid()))
        return fail();

    download.set_stage(ASSET_DOWNLOADING);
    const std::string path = folder + '/' + download.fileid();
    const std::string range = files->fileExists(path) ? "bytes=" + std::to_string(files->fileSize(path)) + '-' : "";
    if (!downloadFileUsingHttpLib(download.downloadurl(), path, range))
        return fail();
    if (!_checkMD5(path, download.md5())) {
        files->removeFile(path);
        return fail();
    }
    download.set_stage(ASSET_DOWNLOADED);
    download.set_downloadedsize(files->fileSize(path));
    return true;
}

bool _extractZipedFile(AssetDownloadState& download, const std::string& folder) {
    const std::string path = folder + '/' + download.fileid();
    const bool extracted = unzipFile(path, folder);
    if (extracted)
        FileUtils::getInstance()->removeFile(path);
    download.set_stage(extracted ? ASSET_UNZIPED : ASSET_DOWNLOAD_ERROR);
    return extracted;
}

} // namespace

void HotUpdateController::_downloadResources() {
    if (_run->patches().empty() && _run->kvinfos().empty())
        return _run->set_stage(HotUpdateComplete);
    for (PatchUpdateInfo& patch : *_run->mutable_patches()) {
        if (patch.toversion() == 0)
            patch.set_downloadstage(PATCH_DOWNLOADED);
        else if (!_downloadPatch(patch))
            return;
    }
    _run->set_stage(DownloadResourcesComplete);
}

bool HotUpdateController::_downloadPatch(PatchUpdateInfo& patch) {
    if (patch.downloadstage() == PATCH_DOWNLOADED)
        return true;
    const std::string& folder = patch.patchfoldername();
    if (!FileUtils::getInstance()->createFolder(folder)) {
        patch.set_downloadstage(PATCH_DOWNLOAD_ERROR);
        _setErrorState("创建补丁目录失败: " + folder);
        return false;
    }
    patch.set_downloadstage(PATCH_DOWNLOADING);
    bool isWhole = true;
    for (AssetDownloadState& download : *patch.mutable_downloads())
        isWhole &= !Worker::isEnding() && _downloadAndExtractProcess(download, folder);
    patch.set_downloadstage(isWhole ? PATCH_DOWNLOADED : PATCH_DOWNLOAD_ERROR);
    if (!isWhole)
        _setErrorState("下载资源失败: " + patch.patchname());
    return isWhole;
}

bool HotUpdateController::_downloadAndExtractProcess(AssetDownloadState& download, const std::string& folder) {
    if (download.stage() == (download.iszip() ? ASSET_UNZIPED : ASSET_DOWNLOADED))
        return true;
    bool succeeded = true;
    if (download.stage() == ASSET_WAIT_DOWNLOAD || download.stage() == ASSET_DOWNLOADING) {
        succeeded = downloadFile(download, folder);
        _onStateChanged();
    }
    if (download.stage() == ASSET_DOWNLOADED && download.iszip()) {
        succeeded = _extractZipedFile(download, folder);
        _onStateChanged();
    }
    _run->set_downloadedcount(_run->downloadedcount() + 1);
    _run->set_downloadedbytes(_run->downloadedbytes() + download.filesize());
    _notifyObserversOnChange();
    return succeeded;
}

} // namespace QZHotUpdate
