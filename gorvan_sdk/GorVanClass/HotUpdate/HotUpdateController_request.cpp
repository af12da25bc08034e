#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/Instructions.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

#include <fmt/core.h>

using namespace engine;

namespace QZHotUpdate {
namespace {

constexpr int kOk = 200;

std::string nameOf(HotUpdateTiming timing) {
    return timing == HotUpdateTiming::OnStart ? "OnStart" : "Normal";
}

void addAsset(PatchUpdateInfo& patch, const Json& element, AssetOperations operation) {
    AssetCommitState* asset = patch.add_assets();
    asset->set_assetid(element["file_assetId"].asString());
    asset->set_assetrelativepath(element["config_path"].asString());
    asset->set_md5(element["md5"].asString());
    asset->set_operation(operation);
}

void removeAsset(PatchUpdateInfo& patch, const Json& element) {
    AssetCommitState* asset = patch.add_assets();
    asset->set_assetrelativepath(element["config_path"].asString());
    asset->set_operation(Remove);
}

void addDownloadInfo(PatchUpdateInfo& patch, const Json& element, bool isZip) {
    AssetDownloadState* download = patch.add_downloads();
    download->set_md5(element["md5"].asString());
    download->set_downloadurl(element["url"].asString());
    download->set_expiretime(element["expiretime"].asInt());
    download->set_fileid(element["file_id"].asString());
    download->set_iszip(isZip);
}

void _processKeyValueUpdate(DownloadState& state, const Json& set) {
    KVInfo* info = state.add_kvinfos();
    info->set_id(set["id"].asString());
    for (const Json& entry : set["key_value"].asArray()) {
        LocalKeyValuePairs* pair = info->add_kvpairs();
        pair->set_key(entry["key"].asString());
        pair->set_value(entry["value"].asString());
        pair->set_type(entry["type"].asString());
    }
}

} // namespace

void HotUpdateController::_fetchHotUpdateInstructions(HotUpdateTiming timing) {
    QZUtils::HttpRequestConfig config("/hot-update/" + nameOf(timing));
    config.body = _run->requestbody();
    _run->set_stage(FetchingList);
    const HttpResponse response = requestWithRetry(_host, config);
    if (!response.succeeded)
        return _setErrorState(response.error);
    if (response.status != kOk)
        return _setErrorState(fmt::format("请求失败: {} body: {}", response.status, response.body));
    _processInstructions(response.body);
    if (_run->stage() == Error)
        return;
    std::set<std::string> downloads;
    for (const PatchUpdateInfo& patch : _run->patches())
        downloads.insert(patch.patchfoldername());
    const auto held = DataSave::holdSyncedFiles();
    _patches.removeAbandoned(downloads);
    _run->set_stage(FetchListComplete);
}

void HotUpdateController::_processInstructions(const std::string& text) {
    std::string error;
    const Json reply = Json::parse(text, &error);
    if (!error.empty())
        return _setErrorState(error);
    for (const Json& patch : reply["patch"].asArray())
        _processPatch(patch);
    for (const Json& set : reply["key_value"].asArray())
        _processKeyValueUpdate(*_run, set);
    if (const Json& ask = reply["ask_upgrade_config"]; !ask.asObject().empty())
        _notifyObserversOnAskUpgradeTrigger(
            {ask["is_force"].asBool(), ask["url"].asString(), ask["title"].asString(), ask["msg"].asString()});
}

void HotUpdateController::_processPatch(const Json& patch) {
    const std::string name = isPatchName(patch["patch_name"].asString()) ? patch["patch_name"].asString() : "";
    const int version = patch["to_version"].asInt();
    const std::string folder = fmt::format("{}/{}{}{}", _folder, name, kVersionMark, version);
    // Two entries for one version share its folder, so they become one.
    auto& patches = *_run->mutable_patches();
    const auto known = std::ranges::find(patches, folder, &PatchUpdateInfo::patchfoldername);
    PatchUpdateInfo& info = known == patches.end() ? *patches.Add() : *known;
    info.set_fromversion(patch["from_version"].asInt());
    info.set_toversion(version);
    info.set_patchname(name);
    info.set_patchfoldername(folder);
    if (name.empty())
        return _setErrorState("补丁名为空");

    for (const Json& element : patch["add"].asArray())
        addAsset(info, element, Add);
    for (const Json& element : patch["delete"].asArray())
        removeAsset(info, element);
    for (const Json& element : patch["file_download_list"].asArray())
        addDownloadInfo(info, element, false);
    for (const Json& element : patch["zip_download_list"].asArray())
        addDownloadInfo(info, element, true);
}

} // namespace QZHotUpdate
