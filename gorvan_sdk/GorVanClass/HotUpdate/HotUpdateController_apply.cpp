#include "engine/base/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/schema/hot_update.pb.h"

#include <sstream>

using namespace engine;

namespace QZHotUpdate {
namespace {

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
    if (!_patches._organizeLocalPatch())
        return;
    _patches._cleanPatch();
    _run->set_stage(SyncComplete);
}

void HotUpdateController::_commitResources() {
    const auto held = DataSave::holdSyncedFiles();
    for (PatchUpdateInfo& patch : *_run->mutable_patches()) {
        if (patch.commitstage() != PATCH_COMMITED)
            _patches._commitPatch(patch);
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

void HotUpdateController::_commitKVUpdate(const KVInfo& set) {
    if (std::ranges::count(_local->kvinfos(), set.id(), &KVInfo::id) == 0)
        *_local->add_kvinfos() = set;
}

bool HotUpdateController::_applyLocalPatchSync() {
    applyLocalPatch(*_local);
    const bool anyIsNew = markApplied();
    _onStateChanged();
    return anyIsNew;
}

void HotUpdateController::_applyLocalPatch() {
    postToMainThread([this, state = *_local] { applyLocalPatch(state); });
    markApplied();
    // What could be committed holds all the same. The rest is the next run's work.
    if (std::ranges::count(_run->patches(), PATCH_COMMIT_ERROR, &PatchUpdateInfo::commitstage) > 0)
        _setErrorState(_run->lasterrormsg());
}

bool HotUpdateController::markApplied() {
    const bool anyIsNew = !std::ranges::all_of(_local->kvinfos(), &KVInfo::applied);
    for (KVInfo& set : *_local->mutable_kvinfos())
        set.set_applied(true);
    _run->set_stage(anyIsNew ? ApplyLocalPatchComplete : HotUpdateComplete);
    return anyIsNew;
}

void HotUpdateController::applyLocalPatch(const LocalState& state) const {
    updateSearchPaths(state);
    applyKVInfos(state);
}

void HotUpdateController::updateSearchPaths(const LocalState& state) const {
    auto* files = FileUtils::getInstance();
    std::vector<std::string> paths = files->getSearchPaths();
    const auto isPatch = [&](const std::string& path) { return path.starts_with(_folder + '/'); };
    const auto first = std::ranges::find_if(paths, isPatch);
    // What has come in front of them since stays there.
    const auto place = first == paths.end() ? 0 : first - paths.begin();
    std::erase_if(paths, isPatch);
    const std::vector<std::string> patches = searchPathsOf(state);
    paths.insert(paths.begin() + place, patches.begin(), patches.end());
    files->setSearchPaths(paths);
}

void HotUpdateController::applyKVInfos(const LocalState& state) {
    for (const KVInfo& set : state.kvinfos()) {
        if (!set.applied())
            std::ranges::for_each(set.kvpairs(), write);
    }
}

} // namespace QZHotUpdate
