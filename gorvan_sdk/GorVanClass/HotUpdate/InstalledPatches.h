#pragma once

#include <functional>
#include <set>
#include <string>
#include <system_error>
#include <vector>

namespace QZHotUpdate {

// The messages of schema/hot_update.proto.
class AssetCommitState;
class LocalPatchInfo;
class LocalState;
class PatchUpdateInfo;

/// The folders of the patches as they are searched: the last patch first, and of each the newest files first.
std::vector<std::string> searchPathsOf(const LocalState& state);

/// The patches that this device has: what the local state says of them, and their folders. In the folder of the hot
/// update a patch has
///
/// - NAME___VERSION: its downloads; from the commit on, only its new files, and it is searched first
/// - NAME___VERSION_delete: the files that a commit takes out of that version
/// - NAME: all else; the next run's tidying merges the first into it, and deletes the second
///
/// So a process may end at any moment: no step destroys what its repetition would need, and a commit that does not come
/// to its end leaves the version that was there.
class InstalledPatches {
public:
    /// Keeps the state, and hears of it.
    struct Owner {
        /// False when the disk does not take the state.
        std::function<bool()> store;
        std::function<void()> tellObservers;
        std::function<void(const std::string& message)> fail;
    };

    InstalledPatches(LocalState& state, Owner owner) : _state(state), _owner(std::move(owner)) {}

    /// Full paths in the state follow; they may have come from another place or device. A commit that the end of the
    /// last process has cut is undone.
    void setFolder(const std::string& folder);

    /// Puts the downloads of a patch in their places. An operation that can never succeed is passed over; but when the
    /// disk refuses, the patch keeps its old version, and may come again.
    void _commitPatch(PatchUpdateInfo& patch);
    /// Merges and deletes what commits have left; false when that fails.
    bool _organizeLocalPatch();
    /// Deletes the patches that were taken back.
    void _cleanPatch();
    /// Deletes all but the patches and these downloads.
    void removeAbandoned(const std::set<std::string>& downloadFolders) const;

private:
    LocalPatchInfo* findLocalPatch(const std::string& patchName);
    LocalPatchInfo* _createLocalPatchWithDownloadPatch(const PatchUpdateInfo& patch);

    // These answer false when the disk refuses. `remaining` later operations need the same download.
    bool _commitAsset(AssetCommitState& asset, const std::string& folder, LocalPatchInfo& localPatch, int remaining);
    bool _commitAddOperation(AssetCommitState& asset, const std::string& folder, int remaining);
    bool _commitRemoveOperation(AssetCommitState& asset, LocalPatchInfo& localPatch);
    bool conclude(AssetCommitState& asset, const std::error_code& error);
    void failAsset(AssetCommitState& asset, const std::string& reason);
    void tellOfChange() const;

    std::string deleteFolderOf(const LocalPatchInfo& patch) const;
    std::set<std::string> foldersInUse() const;
    bool isTidy(const LocalPatchInfo& patch) const;
    bool tidy(const LocalPatchInfo& patch) const;
    bool undoCutCommit(const LocalPatchInfo& patch) const;
    bool merge(const std::string& folder, const LocalPatchInfo& patch) const;

    LocalState& _state;
    const Owner _owner;
    std::string _folder;
};

} // namespace QZHotUpdate
