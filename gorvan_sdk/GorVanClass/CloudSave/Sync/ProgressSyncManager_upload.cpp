/*
 * Collects the registered data into one compressed snapshot and sends it to the platform's cloud.
 * The caller's thread fixes the description, level and play time; a worker then runs the save
 * callbacks, packs their bytes and sends them. A conflict either ends the upload or, if the
 * cloud's snapshot may be replaced, sends the same bytes once more. `_busy` stays set across that
 * repeat until `endUpload`. `getSyncDataSize` takes the same way as far as the packed bytes, but
 * on the caller's thread.
 */
#include "engine/base/Codecs.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/Compression.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/schema/data_message.pb.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"

using namespace engine;

namespace GorvanSDK {
namespace {

constexpr const char* kCannotCollect = "数据收集失败";
// `getSyncDataSize` tells the two failures apart by their text, so they have to differ.
constexpr const char* kCannotCompress = "数据压缩失败";

/// Of a file, or of the files directly inside a folder.
std::int64_t shallowSize(const std::string& path) {
    const auto* files = FileUtils::getInstance();
    // A negative size counts as 0, so that it does not reduce the sum.
    std::int64_t bytes = 0;
    for (const std::string& file : path.ends_with('/') ? files->listFolder(path) : std::vector{path})
        bytes += std::max<std::int64_t>(files->fileSize(file), 0);
    return bytes;
}

} // namespace

std::string getAllFileWithSize() {
    constexpr std::size_t kMostEntries = 10;
    const std::string folder = FileUtils::getInstance()->getNativeWritablePath();
    std::vector<std::pair<std::int64_t, std::string>> entries;
    for (const std::string& path : FileUtils::getInstance()->listFolder(folder)) {
        const std::string name = path.substr(folder.size());
        // A folder "a/" with 2048900 bytes becomes 2048 and "a"; a file has no slash and keeps its
        // whole name. Whatever is below 1000 bytes shows as 0.
        entries.emplace_back(shallowSize(path) / 1000, name.substr(0, name.find('/')));
    }
    std::ranges::sort(entries, std::greater());
    // Without the minimum, a shorter list would be filled up with empty entries.
    entries.resize(std::min(entries.size(), kMostEntries));

    std::string list;
    for (const auto& [kilobytes, name] : entries)
        list += name + ':' + std::to_string(kilobytes) + '_';
    return list;
}

bool ProgressSyncManager::startSyncUploading(bool force, const std::string& description, std::int64_t maxLevel,
                                             std::int64_t judgedSnapshot) {
    if (!mayStart())
        return false;
    _busy = true;
    // Called directly and not posted, so what a delegate saves in it is there before the worker
    // collects.
    _notifyUploadStart();
    const auto* user = GorvanUserData::getInstance();
    // Multiplied in 64 bits: 3000000 seconds are 3000000000 milliseconds, more than a 32-bit int
    // can hold.
    Upload upload{force, description, maxLevel != 0 ? maxLevel : user->getMaxLevel(),
                  user->getGameTotalTimeSec() * std::int64_t{1000}, judgedSnapshot};
    _pool.push(0, [this, upload]() mutable {
        std::string failure;
        if (auto snapshot = makeSnapshot(failure)) {
            // Shared, because the upload is copied into the answer's callback and into a repeat,
            // and the bytes should not be.
            upload.data = std::make_shared<const std::string>(std::move(*snapshot));
            _uploadToPlatform(upload);
        } else {
            endUpload({.message = failure});
        }
    });
    return true;
}

std::int64_t ProgressSyncManager::getSyncDataSize() {
    // Takes the flag in one step, so no sync can start while the callbacks run. Whether the
    // manager is enabled is not asked.
    if (_busy.exchange(true))
        return 0;
    std::string failure;
    const auto snapshot = makeSnapshot(failure);
    _busy = false;
    // A failure to collect has already been reported by `_collectSyncData`, with the key that
    // caused it.
    if (failure == kCannotCompress)
        _handleUploadFinish({.message = failure});
    return snapshot ? std::ssize(*snapshot) : 0;
}

// Unlike `tellDelegatesLater`, this loop keeps its iterator during the call, so `onUploadStart`
// must not remove its own delegate.
void ProgressSyncManager::_notifyUploadStart() {
    for (const auto& [key, delegate] : _delegates)
        delegate->onUploadStart();
}

std::optional<std::string> ProgressSyncManager::makeSnapshot(std::string& failure) {
    DataMessage message;
    if (!_collectSyncData(message)) {
        failure = kCannotCollect;
        return std::nullopt;
    }
    if (std::string data; message.SerializeToString(&data) && QZUtils::compressStringInplace(data))
        return data;
    failure = kCannotCompress;
    return std::nullopt;
}

bool ProgressSyncManager::_collectSyncData(DataMessage& message) {
    for (const auto& [key, save] : _saveCallbacks) {
        SyncData saved;
        // The first failure ends the collection, as a snapshot without one of its keys could not
        // be loaded completely.
        if (!succeeds(key, [&] { return (saved = save()).success; })) {
            _handleUploadFinish({.message = format("【%s】数据同步保存失败", key.c_str())});
            return false;
        }
        (*message.mutable_datamap())[key] = std::move(saved.data);
    }
    return true;
}

void ProgressSyncManager::_uploadToPlatform(const Upload& upload) {
    // Exactly 3145728 bytes are still sent.
    if (upload.data->size() > kMostBytes) {
        endUpload({.message = "数据过大，上传失败"});
        kivlog::sendEvent("GSYNC_KSyncDataTooLarge",
                          {{"size", format("%zu.000000", upload.data->size())}, {"top20", getAllFileWithSize()}});
        return;
    }
    // Recorded before sending, so the checksum is known even if the answer comes too late or
    // never.
    SyncHistory::getInstance()->rememberSent(md5Hex(*upload.data));
    send(upload);
}

void ProgressSyncManager::send(const Upload& upload) {
    const auto completion = startWatchdog([this] { endUpload({.message = "上传超时"}); });
    const auto cloud = SyncHistory::getInstance()->cloud();
    // The copy of the upload in this callback keeps the bytes alive until the platform has
    // answered. After a timeout the answer is ignored, for the upload has already ended.
    const auto onResult = [=, this](const SaveSnapshotResult& result) {
        if (!completion->exchange(true))
            onSaveResult(result, upload, cloud);
    };
    // An overwrite that was judged for one snapshot loses its force once the cloud cannot hold
    // that one any more, and goes on as an ordinary upload that may meet a conflict.
    const bool force = upload.force && (upload.judgedSnapshot == 0 || cloud->mayStillHold(upload.judgedSnapshot));
    // As a device that has never synced, lost progress meets a conflict, and the player decides.
    const bool mustAsk = !force && SyncHistory::getInstance()->isProgressLost(upload.description);
    GorvanPlatform::getInstance()->saveSnapshot(force, kSnapshotName, upload.description, upload.maxLevel, *upload.data,
                                                mustAsk ? 0 : cloud->replaceable.load(), upload.playedMilliseconds,
                                                onResult);
}

void ProgressSyncManager::onSaveResult(const SaveSnapshotResult& result, Upload upload,
                                       const std::shared_ptr<SyncHistory::Cloud>& cloud) {
    auto* history = SyncHistory::getInstance();
    if (result.success && result.savedTime != 0) {
        // What this device has just written may be replaced by its next upload without a conflict.
        cloud->latest = cloud->replaceable = result.savedTime;
        history->rememberSync(result.savedTime, upload.description, md5Hex(*upload.data));
    }
    bool isRepeated = false;
    if (result.onConflict) {
        const std::int64_t kept = cloud->latest = result.onConflictLastModified;
        const bool isJudged = upload.force && kept == upload.judgedSnapshot;
        // The exchange marks this cloud as asked and is reached only if replacing is allowed. At
        // the first conflict the old value is null, so the upload is repeated; at a second one it
        // is the same cloud, and the conflict goes to the delegates. Without the mark, a cloud
        // that keeps refusing would be asked forever. If snapshot 700 was judged, a conflict with
        // 700 passes at once, while one with 900 depends on `mayReplace`.
        isRepeated = (isJudged || history->mayReplace(result, upload.description)) &&
                     std::exchange(upload.askedAgain, cloud) != cloud;
        if (isRepeated)
            cloud->replaceable = kept;
    }
    // The copy is taken after the mark was set and carries it along. The repeat runs on a worker
    // with a watch of its own.
    if (isRepeated)
        _pool.push(0, [this, upload] { send(upload); });
    else
        endUpload(result);
    kivlog::sendEvent("GSYNC_KSaveSnapShot", result.toLogData());
}

void ProgressSyncManager::endUpload(const SaveSnapshotResult& result) {
    // Cleared before the notice is posted, so that a delegate can start the next sync from it.
    _busy = false;
    _handleUploadFinish(result);
}

void ProgressSyncManager::_handleUploadFinish(const SaveSnapshotResult& result) {
    tellDelegatesLater([result](ProgressSyncDelegate& delegate) { delegate.onUploadFinish(result); });
}

} // namespace GorvanSDK
