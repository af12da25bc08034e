/*
 * Holds what uploads and downloads share: the switch that enables them, the guarded call of
 * callbacks, the watchdog and the notices to delegates. A sync starts only if `mayStart` agrees,
 * and its platform call then races against a watch through a shared flag. Outcomes reach the
 * delegates on the main thread, whichever thread has found them.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/BaseDataSaver.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace GorvanSDK {
namespace {

// Counted for each call to the platform, so an upload that is sent twice gets it twice.
constexpr double kPatienceSeconds = 30;

} // namespace

void ProgressSyncManager::setEnable(bool enable) {
    _enabled = enable;
    // Has to come before the commit below: the constructor registers the commit callbacks, and
    // without any a commit would succeed having done nothing.
    BaseDataSaver::getInstance();
    if (Settings::getInstance()->lostValues())
        SyncHistory::getInstance()->doubtProgress();
    if (getWaitCommitMode() == SyncDownloadCommitType::AtNextStart || stagedSave::isHalfCommitted())
        _handleDownloadCommit();
}

void ProgressSyncManager::registerProgressSyncDelegate(const std::string& key,
                                                       std::unique_ptr<ProgressSyncDelegate>&& delegate) {
    if (!delegate)
        return QZASSERT(false, "【进度同步】Delegate不能为空");
    // If the key is taken, `try_emplace` does not move the delegate, which stays with the caller.
    const bool keyWasFree = _delegates.try_emplace(key, std::move(delegate)).second;
    QZASSERT(keyWasFree, "【进度同步】不能注册相同Key的Delegate");
}

// An exception that got out would leave `_busy` set and block all later syncs. Only those derived
// from std::exception are caught.
bool ProgressSyncManager::succeeds(const std::string& key, const std::function<bool()>& callback) try {
    return callback();
} catch (const std::exception& error) {
    log::error("The cloud save's callback for %s failed: %s", key.c_str(), error.what());
    return false;
}

bool ProgressSyncManager::mayStart() const {
    return _enabled && !_busy && GorvanTool::isMemorySafe();
}

// One thread serves all watches, since each ends after the one before it.
std::shared_ptr<ProgressSyncManager::Completion> ProgressSyncManager::startWatchdog(std::function<void()> onTimeout) {
    const auto completion = std::make_shared<Completion>(false);
    // The deadline is fixed when the watch is posted, not when its turn comes. A watch posted 10
    // seconds after another starts when that one ends, at 30, and sleeps only the 10 that remain.
    _watchdog.post([=, deadline = Clock::monotonicSeconds() + kPatienceSeconds] {
        if (Worker::sleep(deadline - Clock::monotonicSeconds()) && !completion->exchange(true))
            onTimeout();
    });
    return completion;
}

void ProgressSyncManager::tellDelegatesLater(std::function<void(ProgressSyncDelegate&)> notice) {
    postToMainThread([this, notice = std::move(notice)] {
        // By key, because a delegate may remove itself or another.
        for (auto next = _delegates.begin(); next != _delegates.end();) {
            // Copied, since the notice may erase the entry that owns it. With the keys a, b and c,
            // if a's delegate removes a and b, the search for what follows "a" still finds c.
            const std::string key = next->first;
            notice(*next->second);
            next = _delegates.upper_bound(key);
        }
    });
}

} // namespace GorvanSDK
