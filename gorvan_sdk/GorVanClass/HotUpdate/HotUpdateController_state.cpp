#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

#include <fmt/format.h>

#include <fstream>
#include <iostream>

using namespace engine;

namespace QZHotUpdate {
namespace {

// Both states are stored twice for each file of a patch, and each write replaces its file in one step.

/// No start relies on the last run, so this does not wait for the disk.
bool write(const DownloadState& state, const std::string& path) {
    const std::string draft = path + ".draft";
    std::ofstream file(draft, std::ios::binary);
    file << state.SerializeAsString();
    file.close();
    return file && FileUtils::getInstance()->rename(draft, path);
}

/// This waits for the disk, but only when there is news.
bool write(const LocalState& state, const std::string& path) {
    const std::string bytes = state.SerializeAsString();
    return FileUtils::getInstance()->readText(path) == bytes || FileUtils::getInstance()->writeFile(path, bytes);
}

bool serializeHotUpdateState(const auto& state, const std::string& path) {
    const bool succeeded = write(state, path);
    if (!succeeded)
        std::cerr << "Failed to write hot update state.\n";
    return succeeded;
}

/// Of a damaged file, the state keeps what stands before the damage.
bool deserializeHotUpdateState(google::protobuf::MessageLite& state, const std::string& path) {
    const auto bytes = FileUtils::getInstance()->tryRead(path);
    if (bytes && state.ParseFromString(std::string(asText(*bytes))))
        return true;
    std::cerr << "Failed to parse hot update state.\n";
    return false;
}

Json describe(const LocalPatchInfo& patch) {
    const auto listOf = [](const auto& paths) { return Json::Array(paths.begin(), paths.end()); };
    return Json::Object{
        {"patch_name", patch.patchname()},
        {"version", static_cast<int>(patch.version())},
        {"main_path", patch.mainpath()},
        {"temp_paths", listOf(patch.temppaths())},
        {"need_delete_temp_paths", listOf(patch.needdeletetemppaths())},
    };
}

Json describe(const KVInfo& set) {
    Json::Array pairs;
    for (const LocalKeyValuePairs& pair : set.kvpairs())
        pairs.push_back(Json::Object{{"key", pair.key()}, {"value", pair.value()}, {"type", pair.type()}});
    return Json::Object{{"id", set.id()}, {"applied", set.applied()}, {"kv_pairs", pairs}};
}

Json describeAll(const auto& items) {
    Json::Array descriptions;
    for (const auto& item : items)
        descriptions.push_back(describe(item));
    return descriptions;
}

} // namespace

void HotUpdateController::_restoreState() {
    const auto* files = FileUtils::getInstance();
    if (files->fileExists(_folder + kDataStateFile))
        deserializeHotUpdateState(*_run, _folder + kDataStateFile);
    if (files->fileExists(_folder + kLocalStateFile))
        deserializeHotUpdateState(*_local, _folder + kLocalStateFile);
    _patches.setFolder(_folder);
}

bool HotUpdateController::_storeState() const {
    const auto held = DataSave::holdSyncedFiles();
    serializeHotUpdateState(*_run, _folder + kDataStateFile);
    return serializeHotUpdateState(*_local, _folder + kLocalStateFile);
}

LocalState HotUpdateController::getCurrentLocalState() const {
    const std::lock_guard lock(_stateMutex);
    return *_local;
}

Json HotUpdateController::getCurrentLocalStateDebugInfo() const {
    const LocalState state = getCurrentLocalState();
    return Json::Object{
        {"last_local_request_time", static_cast<int>(state.lastlocalrequesttime())},
        {"patches", describeAll(state.patches())},
        {"kv_infos", describeAll(state.kvinfos())},
    };
}

std::string HotUpdateController::getCurrentHotUpdatePatchInfo() const {
    std::vector<std::string> patches;
    if (const std::unique_lock lock(_stateMutex, std::try_to_lock); lock) {
        for (const LocalPatchInfo& patch : _local->patches())
            patches.push_back(fmt::format("{}:{}", patch.patchname(), static_cast<std::uint64_t>(patch.version())));
    }
    return fmt::to_string(fmt::join(patches, "_"));
}

std::string HotUpdateController::getCurrentHotUpdateKVInfo() const {
    std::vector<std::string> ids;
    if (const std::unique_lock lock(_stateMutex, std::try_to_lock); lock) {
        for (const KVInfo& set : _local->kvinfos())
            ids.push_back(set.id());
    }
    return fmt::to_string(fmt::join(ids, "_"));
}

} // namespace QZHotUpdate
