#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

#include <memory>
#include <mutex>
#include <optional>

namespace GorvanSDK {

/// What this device knows of the clouds, and so which snapshot an upload may replace unasked.
///
/// A snapshot's time says something only to the cloud that has told it, and the player can change the account behind
/// the service unseen. Its bytes tell anywhere whether this device's progress has grown out of it.
class SyncHistory : public gorvan::Singleton<SyncHistory> {
public:
    static constexpr std::int64_t kNone = 0;
    static constexpr std::int64_t kAny = -1;

    /// The one that answers now, as far as anybody can tell. Snapshots go by the time of their saving.
    struct Cloud {
        /// What it has last told of: none at the start, and any after the player may have changed the account.
        std::atomic<std::int64_t> latest = kNone;
        /// The latest that an upload may replace.
        std::atomic<std::int64_t> replaceable = kNone;

        bool mayStillHold(std::int64_t snapshot) const { return latest == kNone || latest == snapshot; }
    };

    /// A snapshot's description begins with a decimal number, unless another program has written it.
    static std::optional<std::int64_t> progressIn(const std::string& description);
    /// Of two descriptions; false where one of them tells nothing.
    static bool isBehind(const std::string& description, const std::string& other);

    /// For whoever sends something there, to judge the answer by.
    std::shared_ptr<Cloud> cloud() const;
    /// The player has signed in, or comes back from where they could.
    void meetAnyCloud();
    /// Whether this progress holds what the snapshot does that the cloud has kept, or is ahead of it.
    bool mayReplace(const SaveSnapshotResult& refusal, const std::string& description) const;

    /// Comes before the upload, since its answer may be lost.
    void rememberSent(const std::string& checksum);
    /// The cloud has taken this device's progress.
    void rememberSync(std::int64_t savedTime, const std::string& description, const std::string& checksum);
    /// A cloud's snapshot has taken the place of this device's progress.
    void rememberTaken(std::int64_t savedTime, const std::string& description, const std::string& checksum);

    /// The settings were damaged.
    void doubtProgress();
    /// Whether this progress lacks something that it had at the last sync.
    bool isProgressLost(const std::string& description) const;

private:
    mutable std::mutex _mutex;
    std::shared_ptr<Cloud> _cloud = std::make_shared<Cloud>();
    /// In this run. The settings may be damaged while a full disk takes no notes.
    std::atomic<bool> _isDoubted = false;
};

} // namespace GorvanSDK
