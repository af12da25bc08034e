#pragma once

#include "Classes/CloudSave/SaveProgressDelegate.h"
#include "engine/scene/Node.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

#include <optional>

class JhTrovikLayer;

/// The game's front for the cloud save: it signs the player in and, when the cloud is ahead of this device, lets them
/// choose between the two saves.
class SaveProgressModule : public gorvan::Singleton<SaveProgressModule> {
public:
    /// A cloud save that the last run has downloaded takes effect here, so nothing may have read a save yet.
    void init(std::unique_ptr<SaveProgressDelegate> delegate);

    void checkLoginStatus();
    /// Signs in, and uploads.
    void loginGoogle();
    /// As last heard.
    bool isLoginGoogle() const { return _loggedIn; }
    void upload();
    /// The last level has been won, and something since the last upload: no new level will take that along.
    bool hasLateResults();

    /// The cloud has kept its save in place of an upload. Where it is ahead of this device, or this device has lost
    /// progress, `checkConflict` asks the player.
    void onProgressDataConflict(const GorvanSDK::SaveSnapshotResult& result);
    /// Opens the choice between the saves; when there is nothing to choose by now, runs `next`, which may be empty.
    void checkConflict(const std::function<void()>& next);
    void openRestartPanel();

    // Of the syncs that others have started, too.
    void onUploadStart();
    void onUploadEnd(const GorvanSDK::SaveSnapshotResult& result);
    void onDownloadEnd(const GorvanSDK::LoadSnapshotResult& result);

    // For callers outside this repository.
    void openLoginPanel(const std::function<void(bool)>& callback);

private:
    /// The snapshot that the cloud has kept in place of an upload.
    struct Conflict {
        std::string uploadDate;
        std::string cloudMaxLevel;
        std::int64_t savedMilliseconds; ///< Tells it from every later one.
    };

    bool isQuestion(const Conflict& conflict) const;
    std::string results() const;
    bool isAnswering() const;
    void openChoice();
    void takeCloudSave(const Conflict& shown);
    void keepLocalSave(const std::string& localMaxLevel, const Conflict& shown);
    void putChoiceOff();
    void forgetCloudSave();
    void askAnew();
    void sayDownloadFailed(const char* reasonFunction);
    void closeDownloadingPanel();
    void doWhenIdle(std::function<void()> choice);
    void doChoiceIfIdle();

    std::unique_ptr<SaveProgressDelegate> _delegate;
    bool _loggedIn = false;
    std::optional<Conflict> _conflict; ///< The latest.
    std::string _sentResults;
    bool _asksNoMore = false;      ///< In this run: the player has put the choice off.
    std::function<void()> _choice; ///< What the player has chosen, while another sync runs.
    engine::WeakPtr<JhTrovikLayer> _choicePanel;
    engine::RefPtr<engine::Node> _downloadingPanel; ///< Until the download has ended, even if its scene is gone.
    engine::WeakPtr<JhTrovikLayer> _restartPanel;
};
